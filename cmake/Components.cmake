# One static library for each folder of src/, one test executable for each folder of tests/.

# Their order: a folder uses those that it names here and what these use, and no others.
set_property(GLOBAL PROPERTY GLOBAL_DEPENDS_NO_CYCLES ON)

# A folder's headers are found through a link of its own, so that the compiler sees to the order, too.
set(HEADERS ${CMAKE_BINARY_DIR}/headers)

# What every unit is compiled and linked with. All have the same settings, or they couldn't share the header.
add_library(surroundings INTERFACE)
target_include_directories(surroundings INTERFACE ${HEADERS}/foundation ${GENERATED_DIRECTORY})
target_link_libraries(surroundings INTERFACE Boost::thread Boost::filesystem Boost::regex Boost::date_time
                      Boost::chrono Threads::Threads ${CMAKE_DL_LIBS})

function(add_precompiled_header target)
    add_library(${target} OBJECT ${CMAKE_SOURCE_DIR}/cmake/precompiled.cpp)
    target_link_libraries(${target} PRIVATE surroundings)
    target_precompile_headers(${target} PRIVATE <foundation/Precompiled.h> ${ARGN})
    # Whatever is compiled waits for this header, and so for the generated ones.
    add_dependencies(${target} data_files)
endfunction()

# The functions that the shared library exports; only it contains them.
set(ENTRY_POINTS ${CMAKE_SOURCE_DIR}/src/tc/CorvaneTC_EntryPoints.cpp)

# add_folder(name [folders that it uses])
function(add_folder name)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${name}/*.cpp ${CMAKE_SOURCE_DIR}/src/${name}/*.S)
    list(REMOVE_ITEM sources ${ENTRY_POINTS})
    add_library(${name} STATIC ${sources})
    file(MAKE_DIRECTORY ${HEADERS}/${name})
    file(CREATE_LINK ${CMAKE_SOURCE_DIR}/src/${name} ${HEADERS}/${name}/${name} SYMBOLIC)
    target_include_directories(${name} PUBLIC ${HEADERS}/${name})
    target_link_libraries(${name} PUBLIC ${ARGN} surroundings)
    target_precompile_headers(${name} REUSE_FROM precompiled)
endfunction()

function(add_components)
    add_precompiled_header(precompiled)

    add_folder(foundation)
    add_folder(events foundation)
    add_folder(files events)
    add_folder(model events)
    add_folder(xml files)
    add_folder(smbios files)
    add_folder(datafiles xml model)
    add_folder(descriptors datafiles)
    add_folder(os datafiles smbios)
    add_folder(mgmt os)
    add_folder(hwaccess mgmt)
    add_folder(tc hwaccess descriptors)
    target_link_libraries(mgmt PRIVATE embedded_python)
endfunction()

function(add_component_tests)
    include(GoogleTest)
    add_precompiled_header(precompiled_tests <gmock/gmock.h> <gtest/gtest.h>)
    target_link_libraries(precompiled_tests PRIVATE GTest::gmock)

    file(GLOB_RECURSE support CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/support/*.cpp
         ${CMAKE_SOURCE_DIR}/simulator/server/SMBIOS_*.cpp
         ${CMAKE_SOURCE_DIR}/simulator/management_processor/State.cpp)
    add_library(test_support STATIC ${support} ${CMAKE_SOURCE_DIR}/cmake/precompiled.cpp)
    target_include_directories(test_support PUBLIC ${CMAKE_SOURCE_DIR}/tests ${CMAKE_SOURCE_DIR}
                               PRIVATE $<TARGET_PROPERTY:tc,INTERFACE_INCLUDE_DIRECTORIES>)
    target_link_libraries(test_support PUBLIC surroundings GTest::gmock)
    target_precompile_headers(test_support REUSE_FROM precompiled_tests)

    file(GLOB folders RELATIVE ${CMAKE_SOURCE_DIR}/tests CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/*)
    list(REMOVE_ITEM folders support system)
    foreach(folder IN LISTS folders)
        file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${folder}/*Test.cpp)
        if(sources)
            add_executable(${folder}_tests ${sources})
            target_link_libraries(${folder}_tests PRIVATE test_support ${folder} GTest::gtest_main)
            target_precompile_headers(${folder}_tests REUSE_FROM precompiled_tests)
            gtest_discover_tests(${folder}_tests TEST_PREFIX ${folder}/ DISCOVERY_MODE PRE_TEST NO_PRETTY_VALUES
                                 PROPERTIES TIMEOUT 120)
        endif()
    endforeach()
    add_dependencies(mgmt_tests simulated_server)
    add_dependencies(hwaccess_tests simulated_server)
    target_link_libraries(mgmt_tests PRIVATE embedded_python)
    # With the interpreter that the component embeds.
    add_test(NAME mgmt/LumraTest COMMAND ${EMBEDDED_PYTHON_PREFIX}/bin/python3
             ${CMAKE_SOURCE_DIR}/tests/mgmt/RIS/LumraTest.py ${CMAKE_BINARY_DIR})
endfunction()

# Measurements, built only when asked for: scripts/benchmark does.
function(add_benchmarks)
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/benchmark/*.cpp)
    foreach(source IN LISTS sources)
        get_filename_component(name ${source} NAME_WE)
        add_executable(${name} EXCLUDE_FROM_ALL ${source})
        target_link_libraries(${name} PRIVATE test_support tc host_side)
        target_precompile_headers(${name} REUSE_FROM precompiled_tests)
        list(APPEND names ${name})
    endforeach()
    target_link_libraries(XML_Parsing PRIVATE tinyxml2)
    add_custom_target(benchmarks DEPENDS ${names} cpu)
endfunction()
