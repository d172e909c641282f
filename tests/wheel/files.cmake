vantrel_test(wheel_test
  LIBRARIES app_for_tests
  SOURCES wheel/color_picker_coordinator_test.cpp
          wheel/palette_source_test.cpp wheel/point_merge_grouping_test.cpp
          wheel/wheel_canvas_geometry_test.cpp wheel/wheel_colors_test.cpp
          wheel/wheel_palette_test.cpp)
