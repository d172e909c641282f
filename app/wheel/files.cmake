list(APPEND APP_CPP
  wheel/color_picker_coordinator.h
  wheel/palette_anchors.h
  wheel/palette_colors.h
  wheel/picker_element_id.cpp wheel/picker_element_id.h
  wheel/point_merge_grouping.cpp wheel/point_merge_grouping.h
  wheel/wheel_canvas_geometry.cpp wheel/wheel_canvas_geometry.h
  wheel/wheel_colors.h
  wheel/wheel_element.cpp wheel/wheel_element.h
  wheel/wheel_palette.h
  wheel/wheel_pin_model.cpp wheel/wheel_pin_model.h)
