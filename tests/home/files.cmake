vantrel_test(home_test
  LIBRARIES app_for_tests
  SOURCES home/home_controller_test.cpp home/home_fixture.h home/home_page_test.cpp home/paired_light_test.cpp home/scene_global_controller_test.cpp)

vantrel_benchmark(home_page_benchmark
  LIBRARIES app_for_tests
  SOURCES home/home_page_benchmark.cpp)
