vantrel_test(platform_test
  LIBRARIES platform simulator qt_test_main
  SOURCES platform/after_frame_test.cpp platform/http_client_test.cpp platform/navigator_test.cpp
          platform/preferences_test.cpp platform/route_visibility_observer_test.cpp platform/server_environment_test.cpp
          platform/steady_list_model_test.cpp platform/tasks_test.cpp platform/turns_test.cpp platform/whole_file_test.cpp)

find_package(Python3 REQUIRED COMPONENTS Interpreter)
add_test(NAME await_traps
  COMMAND Python3::Interpreter ${CMAKE_CURRENT_SOURCE_DIR}/platform/await_traps_test.py
  WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
add_test(NAME floors
  COMMAND Python3::Interpreter ${CMAKE_CURRENT_SOURCE_DIR}/platform/floors_test.py
  WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
add_test(NAME command_lengths
  COMMAND Python3::Interpreter ${CMAKE_CURRENT_SOURCE_DIR}/platform/command_lengths_test.py
          ${CMAKE_BINARY_DIR})
