vantrel_test(effect_editor_test
  LIBRARIES app_for_tests
  SOURCES features/effects/effect_editor_test.cpp)
target_include_directories(effect_editor_test PRIVATE wheel)

vantrel_benchmark(feature_pages_benchmark
  LIBRARIES app_for_tests Qt6::Test
  SOURCES features/page_benchmark.cpp)
