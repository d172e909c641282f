vantrel_test(photo_palette_test
  LIBRARIES tintmill_internal
  SOURCES
    tintmill/recovered/process_image_test.cpp)
vantrel_benchmark(photo_benchmark
  LIBRARIES tintmill_internal
  SOURCES tintmill/recovered/photo_benchmark.cpp)
