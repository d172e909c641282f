vantrel_test(channel_test LIBRARIES channel SOURCES
  ${CMAKE_CURRENT_LIST_DIR}/value_bytes_test.cpp)
