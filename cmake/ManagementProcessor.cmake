# What the platform's management processors are known by and expect. These are placeholders: set them to the values
# of the servers that the component is built for, here or with -DNAME=value. The simulator has the same ones.

function(add_platform_value list declaration description)
    set_property(GLOBAL APPEND_STRING PROPERTY ${list} "${declaration}  // ${description}\n")
endfunction()

function(set_pci_identifier name default description)
    set_default(${name} ${default})
    if(NOT ${name} MATCHES "^0x[0-9A-Fa-f]+$" OR ${name} GREATER 0xFFFF)
        message(FATAL_ERROR "${name} must be a 16-bit number such as ${default}")
    endif()
    add_platform_value(pci_identifiers "constexpr UINT16 ${name} = ${${name}};" "${description}")
endfunction()

set_pci_identifier(ZORVIK_VENDOR_ID 0xE7A1 "PCI vendor of the management processors' maker")
set_pci_identifier(TAVO_VENDOR_ID 0xE7A2 "the maker's older PCI vendor")
set_pci_identifier(TAVO5_SUB_VENDOR_ID 0xE7A3 "PCI subsystem vendor of the fifth generation")
set_pci_identifier(Pexa100_SUBDEVICE_ID1 0xE701 "PCI subsystem of the Pexa100 board, first form")
set_pci_identifier(Pexa100_SUBDEVICE_ID2 0xE702 "PCI subsystem of the Pexa100 board, second form")

# Requests with a wrong word are refused.
function(set_access_word name default description)
    set_default(${name} ${default})
    if(NOT ${name} MATCHES "^[0-9A-Za-z_-]+$")
        message(FATAL_ERROR "${name} must be a word such as ${default}")
    endif()
    string(LENGTH ${${name}} length)
    if(length GREATER 7)
        message(FATAL_ERROR "${name} must have seven characters at most")
    endif()
    add_platform_value(access_words "#define ${name} \"${${name}}\"" "${description}")
endfunction()

set_access_word(I2C_ACCESS_WORD i2c-key "opens the I2C buses")
set_access_word(EEPROM_ACCESS_WORD eep-key "opens the management processor's EEPROM")
set_access_word(LOOPBACK_ACCESS_WORD net-key "opens the network loopback test")
foreach(action RANGE 6)
    set_access_word(RESET_WORD_${action} reset-${action} "reset to factory defaults, action ${action}")
endforeach()
set_access_word(NO_RESET_WORD reset-x "a reset that is always refused")

# Answers of the server's firmware to a translation of addresses.
function(set_error_code name default description)
    set_default(${name} ${default})
    if(NOT ${name} MATCHES "^0x[0-9A-Fa-f]+$" OR ${name} GREATER 0xFFFFFFFD OR ${name} EQUAL 0)
        message(FATAL_ERROR "${name} must be a 32-bit number such as ${default}")
    endif()
    add_platform_value(access_words "constexpr UINT32 ${name} = ${${name}};" "${description}")
endfunction()

set_error_code(ULVEX_NOT_INITIALIZED 0xFFFFFFFD "the firmware's interface isn't ready")
set_error_code(ULVEX_NOT_SUPPORTED 0xFFFFFFFC "the firmware has no such interface")

foreach(header pci_identifiers access_words)
    get_property(${header} GLOBAL PROPERTY ${header})
endforeach()
file(CONFIGURE OUTPUT ${GENERATED_DIRECTORY}/mgmt/PCI_Identifiers.h @ONLY CONTENT
     "#pragma once\n\n#include \"foundation/Types.h\"\n\n@pci_identifiers@")
file(CONFIGURE OUTPUT ${GENERATED_DIRECTORY}/mgmt/AccessWords.h @ONLY CONTENT
     "// Words are literals, so that they can fill an array in a packet.
#pragma once

#include \"foundation/Types.h\"

@access_words@
constexpr const char* RESET_WORDS[] = {RESET_WORD_0, RESET_WORD_1, RESET_WORD_2, RESET_WORD_3,
                                       RESET_WORD_4, RESET_WORD_5, RESET_WORD_6, NO_RESET_WORD};
")
