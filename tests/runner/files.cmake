vantrel_test(runner_test
  LIBRARIES runner_core
  SOURCES runner/window_placement_test.cpp)

# The program beside an engine without an application, which can fail and hang as told.
set(fake_program ${CMAKE_BINARY_DIR}/tests/with_fake_engine)
add_library(fake_engine MODULE runner/fake_engine.cpp)
target_link_libraries(fake_engine PRIVATE runner_core)
set_target_properties(fake_engine PROPERTIES
  PREFIX "" OUTPUT_NAME app SUFFIX .so LIBRARY_OUTPUT_DIRECTORY ${fake_program}/data)
set(beside $<TARGET_FILE:vantrel> $<TARGET_FILE:glasstap>)
if(WIN32)
  # As the application, this engine needs a library that lies beside the program.
  target_link_libraries(fake_engine PRIVATE tintmill)
  list(APPEND beside $<TARGET_FILE:tintmill>)
endif()
add_custom_command(TARGET fake_engine POST_BUILD
  COMMAND ${CMAKE_COMMAND} -E copy ${beside} ${fake_program}/)
# Linked anew with each new program, so that it is copied again.
set_target_properties(fake_engine PROPERTIES LINK_DEPENDS "$<TARGET_FILE:vantrel>")

if(NOT CMAKE_CROSSCOMPILING)
  add_test(NAME whole_folder
    COMMAND ${CMAKE_COMMAND} -D SCRIPT=${PROJECT_SOURCE_DIR}/runner/win32/bring_libraries.cmake
            -D ROOM=${CMAKE_CURRENT_BINARY_DIR}/whole_folder
            -P ${CMAKE_CURRENT_SOURCE_DIR}/runner/whole_folder_test.cmake)
endif()
if(WIN32)
  vantrel_test(program_test ONE_AT_A_TIME
    LIBRARIES runner_win32
    SOURCES runner/win32/program_test.cpp)
else()
  vantrel_test(program_test
    LIBRARIES runner_linux
    SOURCES runner/linux/program_test.cpp runner/linux/single_instance_test.cpp)
endif()
add_dependencies(program_test fake_engine)
