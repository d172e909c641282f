if(WIN32)
  vantrel_test(glasstap_win32_test ONE_AT_A_TIME LIBRARIES glasstap_system SOURCES
    ${CMAKE_CURRENT_LIST_DIR}/fake_graphics_capture.cpp
    ${CMAKE_CURRENT_LIST_DIR}/frame_reader_test.cpp
    ${CMAKE_CURRENT_LIST_DIR}/graphics_capture_test.cpp
    ${CMAKE_CURRENT_LIST_DIR}/loopback_input_test.cpp
    ${CMAKE_CURRENT_LIST_DIR}/plugin_test.cpp
    ${PROJECT_SOURCE_DIR}/glasstap/win32/registration.cpp)
  target_include_directories(glasstap_win32_test PRIVATE ${PROJECT_SOURCE_DIR}/glasstap)
  target_compile_definitions(glasstap_win32_test PRIVATE GLASSTAP_BUILDING)
endif()
