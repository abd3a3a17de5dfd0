# The PCI identifiers by which the management processors are known. They belong to the platform: set them to
# those of the servers that the component is built for. The simulator shows the same ones.
function(set_pci_identifier name default description)
    set(${name} ${default} CACHE STRING "${description}")
    if(NOT ${name} MATCHES "^0x[0-9A-Fa-f]+$" OR ${name} GREATER 0xFFFF)
        message(FATAL_ERROR "${name} must be a 16-bit number such as ${default}")
    endif()
    set_property(GLOBAL APPEND_STRING PROPERTY pci_identifiers "constexpr UINT16 ${name} = ${${name}};  // ${description}\n")
endfunction()

set_pci_identifier(ZORVIK_VENDOR_ID 0xE7A1 "PCI vendor of the management processors' maker")
set_pci_identifier(TAVO_VENDOR_ID 0xE7A2 "the maker's older PCI vendor")
set_pci_identifier(TAVO5_SUB_VENDOR_ID 0xE7A3 "PCI subsystem vendor of the fifth generation")
set_pci_identifier(Pexa100_SUBDEVICE_ID1 0xE701 "PCI subsystem of the Pexa100 board, first form")
set_pci_identifier(Pexa100_SUBDEVICE_ID2 0xE702 "PCI subsystem of the Pexa100 board, second form")

get_property(pci_identifiers GLOBAL PROPERTY pci_identifiers)
file(CONFIGURE OUTPUT ${GENERATED_DIRECTORY}/mgmt/PCI_Identifiers.h @ONLY CONTENT
     "#pragma once\n\n#include \"foundation/Types.h\"\n\n@pci_identifiers@")
