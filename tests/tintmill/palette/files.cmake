vantrel_test(palette_test
  LIBRARIES tintmill_internal
  SOURCES
    tintmill/palette/bin_scorer_test.cpp
    tintmill/palette/greedy_picker_test.cpp
    tintmill/palette/histogram_pass_test.cpp
    tintmill/palette/path_sorter_test.cpp
    tintmill/palette/shortest_path_test.cpp)
