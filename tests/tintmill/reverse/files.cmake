vantrel_test(reverse_test
  LIBRARIES tintmill_internal
  SOURCES
    tintmill/reverse/clustering_test.cpp
    tintmill/reverse/exports_test.cpp
    tintmill/reverse/fuzz_test.cpp
    tintmill/reverse/refinements_test.cpp
    tintmill/reverse/run_configuration_test.cpp
    tintmill/reverse/selection_test.cpp
    tintmill/reverse/stages_test.cpp
    tintmill/reverse/switches_test.cpp
    tintmill/reverse/trace_test.cpp)
