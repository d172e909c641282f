list(APPEND APP_CPP
  devices/ble_device.cpp devices/ble_device.h
  devices/ble_device_controls.cpp
  devices/color_values.cpp devices/color_values.h
  devices/device_capabilities.h
  devices/device_id.h
  devices/effect_preset.cpp devices/effect_preset.h
  devices/effect_preset_catalogue.cpp devices/effect_preset_catalogue.h
  devices/energy_stats.h
  devices/enumerations.cpp devices/enumerations.h
  devices/light_values.cpp devices/light_values.h
  devices/light_services.h
  devices/mock_light.cpp devices/mock_light.h
  devices/scene_model.cpp devices/scene_model.h
  devices/scene_view_model.h)
