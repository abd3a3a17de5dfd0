# What a development machine lacks. Never installed, never part of the component.

function(add_simulated_server)
    find_package(PkgConfig REQUIRED)
    pkg_check_modules(UMOCKDEV REQUIRED IMPORTED_TARGET umockdev-1.0)
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/simulator/server/*.cpp)
    add_executable(simulated_server ${sources} ${CMAKE_SOURCE_DIR}/simulator/management_processor/State.cpp)
    target_include_directories(simulated_server PRIVATE ${CMAKE_SOURCE_DIR} ${CMAKE_SOURCE_DIR}/src ${GENERATED_DIRECTORY})
    target_link_libraries(simulated_server PRIVATE PkgConfig::UMOCKDEV Boost::program_options)
    add_dependencies(simulated_server quilbo zorviksrv-x64-1 server_devices)

    # Loaded into every program that runs on the server, so without sanitizers. It comes with the kernel's tools.
    set(folder ${CMAKE_BINARY_DIR}/simulated_server_files)
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/simulator/server/preload/*.cpp)
    add_library(server_devices SHARED ${sources}
                ${CMAKE_SOURCE_DIR}/simulator/management_processor/IPMI_Commands.cpp
                ${CMAKE_SOURCE_DIR}/simulator/management_processor/Inventory.cpp
                ${CMAKE_SOURCE_DIR}/simulator/management_processor/State.cpp)
    target_include_directories(server_devices PRIVATE ${CMAKE_SOURCE_DIR})
    target_compile_options(server_devices PRIVATE -fno-sanitize=all)
    target_link_options(server_devices PRIVATE -fno-sanitize=all -Wl,--no-undefined)
    set_target_properties(server_devices PROPERTIES LIBRARY_OUTPUT_DIRECTORY ${folder})
    foreach(tool lsmod modprobe rmmod)
        configure_file(${CMAKE_SOURCE_DIR}/simulator/server/tools/${tool} ${folder}/${tool} COPYONLY)
    endforeach()
endfunction()

# Its programs and libraries have a folder of their own, which simulated_server adds to the search paths.
function(add_simulated_management_processor)
    set(folder ${CMAKE_SOURCE_DIR}/simulator/management_processor)
    add_executable(quilbo ${folder}/quilbo.cpp ${folder}/State.cpp)
    target_include_directories(quilbo PRIVATE ${CMAKE_SOURCE_DIR})
    target_link_libraries(quilbo PRIVATE xml)
    set_target_properties(quilbo PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/management_processor)
    add_dependencies(quilbo data_files)

    # Linked to nothing of the component: it is loaded beside it.
    file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp)
    list(REMOVE_ITEM sources ${folder}/quilbo.cpp ${folder}/IPMI_Commands.cpp)
    add_library(zorviksrv-x64-1 SHARED ${sources})
    target_include_directories(zorviksrv-x64-1 PRIVATE ${CMAKE_SOURCE_DIR} ${CMAKE_SOURCE_DIR}/src ${GENERATED_DIRECTORY})
    target_link_options(zorviksrv-x64-1 PRIVATE -Wl,--no-undefined)
    set_target_properties(zorviksrv-x64-1 PROPERTIES LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/management_processor)

    # The Python module lumra.
    file(GLOB modules CONFIGURE_DEPENDS ${folder}/lumra/*.py)
    foreach(file IN LISTS modules ITEMS ${folder}/Values.def)
        get_filename_component(name ${file} NAME)
        configure_file(${file} ${CMAKE_BINARY_DIR}/management_processor/lumra/${name} COPYONLY)
    endforeach()
endfunction()

function(add_test_controller)
    # A host has its own copy of the one type that it shares with the component.
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/simulator/host/*.cpp)
    list(REMOVE_ITEM sources ${CMAKE_SOURCE_DIR}/simulator/host/main.cpp)
    add_library(host_side STATIC ${sources})
    target_include_directories(host_side PUBLIC ${CMAKE_SOURCE_DIR}/simulator/host)
    target_link_libraries(host_side PUBLIC events)

    add_executable(test_controller ${CMAKE_SOURCE_DIR}/simulator/host/main.cpp)
    target_include_directories(test_controller PRIVATE ${CMAKE_SOURCE_DIR})
    target_link_libraries(test_controller PRIVATE host_side Boost::program_options)
    add_dependencies(test_controller cpu)
endfunction()
