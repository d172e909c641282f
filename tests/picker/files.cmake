vantrel_test(picker_test
  LIBRARIES app_for_tests
  SOURCES picker/temperature_pins_test.cpp)
target_include_directories(picker_test PRIVATE wheel)
