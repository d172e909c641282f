vantrel_test(platform_test
  LIBRARIES platform qt_test_main
  SOURCES platform/navigator_test.cpp platform/tasks_test.cpp platform/turns_test.cpp)
