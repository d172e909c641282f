if(NOT WIN32)
  find_package(PkgConfig REQUIRED)
  pkg_check_modules(PULSE_SIMPLE REQUIRED IMPORTED_TARGET libpulse-simple)
  add_library(sound_server STATIC support/sound_server.cpp)
  target_include_directories(sound_server PUBLIC support)
  target_link_libraries(sound_server PUBLIC PkgConfig::PULSE_SIMPLE)

  vantrel_test(glasstap_linux_sound_test LIBRARIES glasstap_system sound_server SOURCES
    ${CMAKE_CURRENT_LIST_DIR}/pulse_sound_input_test.cpp)
endif()
