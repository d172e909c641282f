if(WIN32)
  vantrel_test(glasstap_win32_test LIBRARIES glasstap_system SOURCES
    ${CMAKE_CURRENT_LIST_DIR}/fake_graphics_capture.cpp
    ${CMAKE_CURRENT_LIST_DIR}/frame_reader_test.cpp
    ${CMAKE_CURRENT_LIST_DIR}/graphics_capture_test.cpp)
endif()
