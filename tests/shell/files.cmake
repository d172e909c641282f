vantrel_test(shell_test
  LIBRARIES app_for_tests
  SOURCES shell/debug_log_test.cpp shell/object_store_signer_test.cpp shell/storage_test.cpp
          shell/sudden_leave_test.cpp shell/web_content_test.cpp)

vantrel_test(settings_test
  LIBRARIES app_for_tests
  SOURCES shell/feedback_test.cpp shell/home_card_editor_test.cpp shell/settings_page_test.cpp)

vantrel_test(every_page_test FIRST
  LIBRARIES app_for_tests
  SOURCES shell/every_page_test.cpp shell/full_home.cpp shell/full_home.h
          shell/hidden_window_test.cpp shell/keyboard_test.cpp shell/small_window_test.cpp
          shell/spoken_test.cpp)

vantrel_benchmark(page_benchmark
  LIBRARIES app_for_tests Qt6::Test
  SOURCES shell/page_benchmark.cpp)
