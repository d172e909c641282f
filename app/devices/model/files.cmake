list(APPEND APP_CPP
  devices/model/color_target.cpp devices/model/color_target.h
  devices/model/color_values.cpp devices/model/color_values.h
  devices/model/device_capabilities.h
  devices/model/device_category.cpp devices/model/device_category.h
  devices/model/device_id.h
  devices/model/effect_preset.cpp devices/model/effect_preset.h
  devices/model/energy_stats.h
  devices/model/firmware_update_target.cpp devices/model/firmware_update_target.h
  devices/model/library_scene.cpp devices/model/library_scene.h
  devices/model/light_enums.cpp devices/model/light_enums.h
  devices/model/light_identity.cpp devices/model/light_identity.h
  devices/model/light_values.cpp devices/model/light_values.h
  devices/model/preset_scenes.cpp devices/model/preset_scenes.h
  devices/model/scene_enums.h
  devices/model/scene_model.cpp devices/model/scene_model.h
  devices/model/scene_view_model.h
  devices/model/settings.cpp devices/model/settings.h
  devices/model/timer_enums.h)

set_source_files_properties(devices/model/settings.cpp PROPERTIES COMPILE_DEFINITIONS
  "BUILT_FOR_SERVER=\"${VANTREL_SERVER}\";BUILT_FOR_TEST_SERVER=\"${VANTREL_TEST_SERVER}\"")
