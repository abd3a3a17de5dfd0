# cpu.so, and the tests that load it as a host does.

function(add_shared_component)
    set(exports ${CMAKE_SOURCE_DIR}/cmake/exports.map)
    add_library(cpu SHARED ${ENTRY_POINTS})
    target_link_libraries(cpu PRIVATE tc)
    target_link_options(cpu PRIVATE -Wl,--no-undefined -Wl,-Bsymbolic -Wl,--version-script=${exports})
    set_target_properties(cpu PROPERTIES PREFIX "" LIBRARY_OUTPUT_DIRECTORY ${RUN_DIRECTORY} LINK_DEPENDS ${exports})
    add_dependencies(cpu data_files)
endfunction()

function(add_system_tests)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/system/*Test.cpp)
    add_executable(system_tests ${sources})
    target_link_libraries(system_tests PRIVATE host_side test_support GTest::gtest_main)
    target_precompile_headers(system_tests REUSE_FROM precompiled_tests)
    add_library(interrupted_component MODULE ${CMAKE_SOURCE_DIR}/tests/system/InterruptedComponent.cpp)
    target_link_libraries(interrupted_component PRIVATE host_side)
    add_dependencies(system_tests cpu simulated_server test_controller interrupted_component)
    # Those that time the processors, or heat them, get the machine for themselves.
    set(alone *PowerTestsTest*)
    gtest_discover_tests(system_tests TEST_PREFIX system/ DISCOVERY_MODE PRE_TEST TEST_FILTER -${alone}
                         PROPERTIES TIMEOUT 120)
    gtest_discover_tests(system_tests TEST_PREFIX system/ DISCOVERY_MODE PRE_TEST TEST_FILTER ${alone}
                         NO_PRETTY_VALUES PROPERTIES TIMEOUT 120 RUN_SERIAL ON)
endfunction()
