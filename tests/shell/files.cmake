vantrel_test(shell_test
  LIBRARIES app_for_tests
  SOURCES shell/debug_log_test.cpp shell/flags_test.cpp shell/route_visibility_observer_test.cpp
          shell/storage_test.cpp shell/web_content_test.cpp)
