vantrel_test(tintmill_picker_test LIBRARIES tintmill_internal SOURCES
  ${CMAKE_CURRENT_LIST_DIR}/c_caller.c
  ${CMAKE_CURRENT_LIST_DIR}/color_wheel_test.cpp
  ${CMAKE_CURRENT_LIST_DIR}/hostile_input_test.cpp
  ${CMAKE_CURRENT_LIST_DIR}/picker_path_test.cpp
  ${CMAKE_CURRENT_LIST_DIR}/special_wheel_test.cpp
  ${CMAKE_CURRENT_LIST_DIR}/standard_wheel_test.cpp
  ${CMAKE_CURRENT_LIST_DIR}/wheel_image_test.cpp
  ${CMAKE_CURRENT_LIST_DIR}/wheel_picture_test.cpp)
vantrel_benchmark(wheel_benchmark LIBRARIES tintmill SOURCES
  ${CMAKE_CURRENT_LIST_DIR}/wheel_benchmark.cpp)
