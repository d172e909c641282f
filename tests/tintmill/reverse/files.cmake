vantrel_test(reverse_test
  LIBRARIES tintmill_internal
  SOURCES
    tintmill/reverse/refinements_test.cpp
    tintmill/reverse/run_configuration_test.cpp
    tintmill/reverse/selection_test.cpp)
