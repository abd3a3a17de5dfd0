# One static library for each folder of src/, one test executable for each folder of tests/.

# What every unit is compiled and linked with. All have the same settings, or they couldn't share the header.
add_library(surroundings INTERFACE)
target_include_directories(surroundings INTERFACE ${CMAKE_SOURCE_DIR}/src ${GENERATED_DIRECTORY})
target_link_libraries(surroundings INTERFACE Boost::thread Boost::filesystem Boost::regex Boost::date_time
                      Boost::chrono Threads::Threads ${CMAKE_DL_LIBS})

# Everything that uses the component's code links `component`: its folders refer to each other both ways.
add_library(component INTERFACE)

function(add_precompiled_header target)
    add_library(${target} OBJECT ${CMAKE_SOURCE_DIR}/cmake/precompiled.cpp)
    target_link_libraries(${target} PRIVATE surroundings)
    target_precompile_headers(${target} PRIVATE <foundation/Precompiled.h> ${ARGN})
    # Whatever is compiled waits for this header, and so for the generated ones.
    add_dependencies(${target} data_files)
endfunction()

# The functions that the shared library exports; only it contains them.
set(ENTRY_POINTS ${CMAKE_SOURCE_DIR}/src/tc/CorvaneTC_EntryPoints.cpp)

function(add_components)
    add_precompiled_header(precompiled)

    file(GLOB folders RELATIVE ${CMAKE_SOURCE_DIR}/src CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/*)
    foreach(folder IN LISTS folders)
        file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${folder}/*.cpp
             ${CMAKE_SOURCE_DIR}/src/${folder}/*.S)
        list(REMOVE_ITEM sources ${ENTRY_POINTS})
        if(sources)
            add_library(${folder} STATIC ${sources})
            target_link_libraries(${folder} PUBLIC surroundings)
            target_precompile_headers(${folder} REUSE_FROM precompiled)
            list(APPEND libraries ${folder})
        endif()
    endforeach()
    target_link_libraries(mgmt PRIVATE embedded_python)
    list(JOIN libraries "," group)
    target_link_libraries(component INTERFACE "$<LINK_GROUP:RESCAN,${group}>" surroundings)
endfunction()

function(add_component_tests)
    include(GoogleTest)
    add_precompiled_header(precompiled_tests <gmock/gmock.h> <gtest/gtest.h>)
    target_link_libraries(precompiled_tests PRIVATE GTest::gmock)

    file(GLOB_RECURSE support CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/support/*.cpp
         ${CMAKE_SOURCE_DIR}/simulator/server/SMBIOS_*.cpp
         ${CMAKE_SOURCE_DIR}/simulator/management_processor/State.cpp)
    add_library(test_support STATIC ${support} ${CMAKE_SOURCE_DIR}/cmake/precompiled.cpp)
    target_include_directories(test_support PUBLIC ${CMAKE_SOURCE_DIR}/tests ${CMAKE_SOURCE_DIR})
    target_link_libraries(test_support PUBLIC surroundings GTest::gmock)
    target_precompile_headers(test_support REUSE_FROM precompiled_tests)

    file(GLOB folders RELATIVE ${CMAKE_SOURCE_DIR}/tests CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/*)
    list(REMOVE_ITEM folders support system)
    foreach(folder IN LISTS folders)
        file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${folder}/*Test.cpp)
        if(sources)
            add_executable(${folder}_tests ${sources})
            target_link_libraries(${folder}_tests PRIVATE test_support component GTest::gtest_main)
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

    # Measurements, run by hand in the release build.
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/benchmark/*.cpp)
    foreach(source IN LISTS sources)
        get_filename_component(name ${source} NAME_WE)
        add_executable(${name} ${source})
        target_link_libraries(${name} PRIVATE test_support component host_side)
        add_dependencies(${name} cpu)
        target_precompile_headers(${name} REUSE_FROM precompiled_tests)
    endforeach()
endfunction()

# Needs a package that nothing else does: built only when asked for, by scripts/benchmark.
function(add_xml_benchmark)
    add_executable(xml_benchmark EXCLUDE_FROM_ALL ${CMAKE_SOURCE_DIR}/tests/tools/XML_Benchmark.cpp)
    target_link_libraries(xml_benchmark PRIVATE "$<LINK_GROUP:RESCAN,xml,datafiles,events,foundation>"
                          surroundings tinyxml2)
endfunction()
