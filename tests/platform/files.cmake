vantrel_test(platform_test
  LIBRARIES platform qt_test_main
  SOURCES platform/tasks_test.cpp platform/turns_test.cpp)
