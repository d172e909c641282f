vantrel_test(bridge_test
  LIBRARIES app_for_tests
  SOURCES bridge/colour_maths_test.cpp)
