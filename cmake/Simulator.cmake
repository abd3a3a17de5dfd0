# What a development machine lacks. Never installed, never part of the component.

function(add_simulated_server)
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/simulator/server/*.cpp)
    add_executable(simulated_server ${sources})
    target_include_directories(simulated_server PRIVATE ${CMAKE_SOURCE_DIR})
endfunction()
