vantrel_test(home_test
  LIBRARIES app_for_tests
  SOURCES home/home_controller_test.cpp home/home_fixture.h home/home_page_test.cpp home/paired_light_test.cpp home/scene_global_controller_test.cpp)

if(NOT WIN32)  # Also where no graphics card draws.
  gtest_discover_tests(home_test DISCOVERY_MODE PRE_TEST TEST_FILTER *CanBeRead*
    TEST_SUFFIX InSoftware PROPERTIES ENVIRONMENT QT_QUICK_BACKEND=software)
endif()

vantrel_benchmark(home_page_benchmark
  LIBRARIES app_for_tests Qt6::Test
  SOURCES home/home_page_benchmark.cpp)

# All of the application in a home with lights: what it says, and what they show.
vantrel_test(evening_test FIRST
  LIBRARIES app_for_tests
  SOURCES home/evening_at_home.cpp home/evening_at_home.h home/evening_test.cpp
          home/random_evening_test.cpp)
