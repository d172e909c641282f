vantrel_test(energy_test
  LIBRARIES app_for_tests
  SOURCES features/energy/energy_texts_test.cpp features/energy/power_stats_test.cpp)
