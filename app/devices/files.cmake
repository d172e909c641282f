list(APPEND APP_CPP
  devices/color_values.cpp devices/color_values.h
  devices/enumerations.cpp devices/enumerations.h
  devices/scene_model.cpp devices/scene_model.h)
