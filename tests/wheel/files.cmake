vantrel_test(write_back_test
  LIBRARIES app_for_tests
  SOURCES wheel/draft_write_back_test.cpp)
