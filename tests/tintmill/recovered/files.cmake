vantrel_test(photo_palette_test
  LIBRARIES tintmill_internal
  SOURCES
    tintmill/recovered/extractor_bins_test.cpp
    tintmill/recovered/extractor_params_test.cpp
    tintmill/recovered/palette_pipeline_test.cpp
    tintmill/recovered/path_ownership_test.cpp
    tintmill/recovered/photo_fuzz_test.cpp
    tintmill/recovered/process_image_test.cpp
    tintmill/recovered/selection_test.cpp
    tintmill/recovered/switches_test.cpp)
vantrel_benchmark(photo_benchmark
  LIBRARIES tintmill_internal
  SOURCES tintmill/recovered/photo_benchmark.cpp)
