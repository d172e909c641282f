vantrel_test(tintmill_color_test LIBRARIES tintmill_internal SOURCES
  ${CMAKE_CURRENT_LIST_DIR}/lookup_test.cpp
  ${CMAKE_CURRENT_LIST_DIR}/mapper_test.cpp
  ${CMAKE_CURRENT_LIST_DIR}/png_file_test.cpp
  ${CMAKE_CURRENT_LIST_DIR}/temperature_test.cpp)
