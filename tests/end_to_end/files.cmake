vantrel_test(end_to_end_test FIRST
  LIBRARIES qt_test_main Qt6::DBus SQLite::SQLite3 filled_window sound_server
  SOURCES end_to_end/screen_reader.cpp end_to_end/screen_reader.h end_to_end/vantrel.cpp
          end_to_end/vantrel.h end_to_end/vantrel_test.cpp)
add_dependencies(end_to_end_test vantrel)

if(WIN32)
  vantrel_test(windows_test ONE_AT_A_TIME
    LIBRARIES runner_win32 Qt6::Test Qt6::Quick Qt6::Widgets
    SOURCES end_to_end/windows_test.cpp support/window_user.h)
  target_include_directories(windows_test PRIVATE support)
  add_dependencies(windows_test vantrel)
endif()

vantrel_benchmark(first_frame_benchmark
  LIBRARIES app_for_tests
  SOURCES end_to_end/first_frame_benchmark.cpp)
if(TARGET first_frame_benchmark)
  foreach(plain empty_window plain_page)
    add_executable(${plain} EXCLUDE_FROM_ALL end_to_end/${plain}.cpp)
    target_link_libraries(${plain} PRIVATE Qt6::Quick)
  endforeach()
  add_dependencies(first_frame_benchmark empty_window plain_page vantrel)
endif()
