vantrel_test(wheel_test
  LIBRARIES app_for_tests
  SOURCES wheel/point_merge_grouping_test.cpp wheel/wheel_canvas_geometry_test.cpp)
