list(APPEND APP_CPP
  devices/area_manager.cpp devices/area_manager.h
  devices/ble_device.cpp devices/ble_device.h
  devices/ble_device_controls.cpp
  devices/ble_device_scenes.cpp
  devices/ble_device_settings.cpp
  devices/ble_device_timers.cpp
  devices/color_target.cpp devices/color_target.h
  devices/color_values.cpp devices/color_values.h
  devices/device_capabilities.h
  devices/device_category.cpp devices/device_category.h
  devices/device_id.h
  devices/device_manager.cpp devices/device_manager.h
  devices/device_row.cpp devices/device_row.h
  devices/device_status_service.cpp devices/device_status_service.h
  devices/effect_preset.cpp devices/effect_preset.h
  devices/effect_preset_catalogue.cpp devices/effect_preset_catalogue.h
  devices/energy_stats.h
  devices/enumerations.cpp devices/enumerations.h
  devices/library_scene.cpp devices/library_scene.h
  devices/light_entry.cpp devices/light_entry.h
  devices/light_identity.cpp devices/light_identity.h
  devices/light_registry.cpp devices/light_registry.h
  devices/light_services.h
  devices/light_state_snapshot.cpp devices/light_state_snapshot.h
  devices/light_values.cpp devices/light_values.h
  devices/mock_light.cpp devices/mock_light.h
  devices/preset_scenes.cpp devices/preset_scenes.h
  devices/scene_model.cpp devices/scene_model.h
  devices/scene_view_model.h)
