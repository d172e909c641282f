vantrel_test(bridge_test
  LIBRARIES app_for_tests
  SOURCES bridge/color_bridge_in_qml_test.cpp bridge/color_bridge_test.cpp bridge/color_maths_test.cpp bridge/picker_path_test.cpp)

# Another build of the colour library, with a will of its own.
add_library(odd_tintmill MODULE bridge/odd_tintmill.cpp)
target_include_directories(odd_tintmill PRIVATE ${PROJECT_SOURCE_DIR}/tintmill)
set_target_properties(odd_tintmill PROPERTIES PREFIX "" OUTPUT_NAME tintmill
  LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tests/odd)
add_dependencies(bridge_test odd_tintmill)
