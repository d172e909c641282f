if(NOT WIN32)
  find_package(PkgConfig REQUIRED)
  pkg_check_modules(PULSE REQUIRED IMPORTED_TARGET libpulse)
  add_library(sound_server STATIC support/sound_server.cpp)
  target_include_directories(sound_server PUBLIC support)
  target_link_libraries(sound_server PRIVATE PkgConfig::PULSE)

  vantrel_test(glasstap_linux_sound_test LIBRARIES glasstap_pulse sound_server SOURCES
    ${CMAKE_CURRENT_LIST_DIR}/pulse_sound_input_test.cpp)

  pkg_check_modules(XCB_CORE REQUIRED IMPORTED_TARGET xcb)
  add_library(filled_window STATIC support/filled_window.cpp)
  target_include_directories(filled_window PUBLIC support)
  target_link_libraries(filled_window PUBLIC PkgConfig::XCB_CORE)
  set(main)
  if(TARGET qt_test_main)
    set(main qt_test_main)  # It takes a screen for this test alone.
  endif()
  vantrel_test(glasstap_linux_screen_test ONE_AT_A_TIME LIBRARIES glasstap_system filled_window ${main} SOURCES
    ${CMAKE_CURRENT_LIST_DIR}/x_capture_test.cpp)
  vantrel_benchmark(grab_benchmark LIBRARIES glasstap_system filled_window SOURCES
    ${CMAKE_CURRENT_LIST_DIR}/grab_benchmark.cpp)
endif()
