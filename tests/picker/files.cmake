vantrel_test(picker_test
  LIBRARIES app_for_tests
  SOURCES picker/picker_scenes_test.cpp picker/temperature_pins_test.cpp)
target_include_directories(picker_test PRIVATE wheel)

vantrel_benchmark(picker_benchmark
  LIBRARIES app_for_tests Qt6::Test
  SOURCES picker/picker_benchmark.cpp)
if(TARGET picker_benchmark)
  qt_add_resources(picker_benchmark empty_page PREFIX /benchmark BASE picker
    FILES picker/EmptyPage.qml)
endif()
