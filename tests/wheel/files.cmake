vantrel_test(wheel_test
  LIBRARIES app_for_tests
  SOURCES wheel/point_merge_grouping_test.cpp wheel/wheel_canvas_geometry_test.cpp
          wheel/wheel_pin_model_test.cpp)

vantrel_benchmark(pin_drag_benchmark
  LIBRARIES app_for_tests
  SOURCES wheel/pin_drag_benchmark.cpp)
if(TARGET pin_drag_benchmark)
  qt_add_resources(pin_drag_benchmark pin_wheel PREFIX /benchmark BASE wheel
    FILES wheel/PinWheel.qml)
endif()
