list(APPEND APP_CPP
  wheel/color_draft.cpp wheel/color_draft.h
  wheel/color_picker_coordinator.cpp wheel/color_picker_coordinator.h
  wheel/color_wheel_controller.cpp wheel/color_wheel_controller.h
  wheel/color_wheel_fsm.cpp wheel/color_wheel_fsm.h
  wheel/color_wheel_gestures.cpp
  wheel/color_wheel_pins.cpp wheel/color_wheel_pins.h
  wheel/color_write_back_coordinator.cpp wheel/color_write_back_coordinator.h
  wheel/color_write_session.cpp wheel/color_write_session.h
  wheel/draft_write_back.cpp wheel/draft_write_back.h
  wheel/light_on_wheel.cpp wheel/light_on_wheel.h
  wheel/palette_anchors.cpp wheel/palette_anchors.h
  wheel/palette_colors.h
  wheel/palette_context.cpp wheel/palette_context.h
  wheel/palette_source.cpp wheel/palette_source.h
  wheel/picker_element_id.cpp wheel/picker_element_id.h
  wheel/picker_enums.h
  wheel/picker_services.h
  wheel/picker_session.cpp wheel/picker_session.h
  wheel/point_arrangement.cpp wheel/point_arrangement.h
  wheel/point_merge_grouping.cpp wheel/point_merge_grouping.h
  wheel/scene_picks.cpp wheel/scene_picks.h
  wheel/temperature_write_back.cpp wheel/temperature_write_back.h
  wheel/wheel_canvas_geometry.cpp wheel/wheel_canvas_geometry.h
  wheel/wheel_colors.cpp wheel/wheel_colors.h
  wheel/wheel_element.cpp wheel/wheel_element.h
  wheel/wheel_gesture.cpp wheel/wheel_gesture.h
  wheel/wheel_layout.cpp wheel/wheel_layout.h
  wheel/wheel_palette.cpp wheel/wheel_palette.h
  wheel/wheel_pin_model.cpp wheel/wheel_pin_model.h)
