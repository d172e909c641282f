vantrel_test(wheel_test
  LIBRARIES app_for_tests
  SOURCES wheel/color_picker_coordinator_test.cpp wheel/color_wheel_controller_test.cpp
          wheel/color_wheel_pins_test.cpp
          wheel/palette_context_test.cpp wheel/palette_source_test.cpp wheel/picker_at_home.h
          wheel/pin_layer_test.cpp wheel/point_merge_grouping_test.cpp wheel/scene_picks_test.cpp
          wheel/wheel_canvas_geometry_test.cpp wheel/wheel_colors_test.cpp
          wheel/wheel_palette_test.cpp wheel/wheel_pin_model_test.cpp)

vantrel_test(write_back_test
  LIBRARIES app_for_tests
  SOURCES wheel/draft_write_back_test.cpp)
