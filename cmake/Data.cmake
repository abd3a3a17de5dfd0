# The run directory: every data file that the component reads, under the name by which it reads it.
find_package(Python3 REQUIRED COMPONENTS Interpreter)

set(RUN_DIRECTORY ${CMAKE_BINARY_DIR}/run)
set(GENERATED_DIRECTORY ${CMAKE_BINARY_DIR}/generated)

function(add_data_files)
    set(header ${GENERATED_DIRECTORY}/model/ShippedChecksums.h)
    set(staged ${RUN_DIRECTORY}/test_components/cpu_UserMessages.xml ${RUN_DIRECTORY}/test_components/cpu_Events.xml)
    set(maker ${CMAKE_SOURCE_DIR}/cmake/make_data_files.py)
    add_custom_command(
        OUTPUT ${staged} ${header}
        COMMAND Python3::Interpreter ${maker} ${CMAKE_SOURCE_DIR} ${RUN_DIRECTORY} ${header}
        DEPENDS ${maker} ${CMAKE_SOURCE_DIR}/src/events/Msg.def ${CMAKE_SOURCE_DIR}/src/events/Evt.def
                ${CMAKE_SOURCE_DIR}/data/EventMessages.def ${CMAKE_SOURCE_DIR}/data/UserMessages.txt
                ${CMAKE_SOURCE_DIR}/data/Events.txt
        COMMENT "Making the messages and events files"
        VERBATIM)

    file(GLOB_RECURSE files RELATIVE ${CMAKE_SOURCE_DIR}/data/run CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/data/run/*)
    foreach(file IN LISTS files)
        set(mode 644)
        if(file STREQUAL test_components/cpu_ManagementProcessor.xml)
            set(mode 600)  # it holds passwords, and git keeps no modes
        endif()
        add_custom_command(
            OUTPUT ${RUN_DIRECTORY}/${file}
            COMMAND install -D -m ${mode} ${CMAKE_SOURCE_DIR}/data/run/${file} ${RUN_DIRECTORY}/${file}
            DEPENDS ${CMAKE_SOURCE_DIR}/data/run/${file}
            VERBATIM)
        list(APPEND staged ${RUN_DIRECTORY}/${file})
    endforeach()

    add_custom_target(data_files ALL DEPENDS ${staged} ${header})
endfunction()
