vantrel_test(simulator_test
  LIBRARIES app_for_tests
  SOURCES simulator/dialogue_test.cpp simulator/simulated_light_test.cpp)
