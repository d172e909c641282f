list(APPEND APP_CPP
  devices/area_manager.cpp devices/area_manager.h
  devices/device_manager.cpp devices/device_manager.h
  devices/device_status_service.cpp devices/device_status_service.h
  devices/effect_preset_catalogue.cpp devices/effect_preset_catalogue.h
  devices/light_clocks.cpp devices/light_clocks.h
  devices/light_entry.cpp devices/light_entry.h
  devices/light_loans.cpp devices/light_loans.h
  devices/light_registry.cpp devices/light_registry.h
  devices/light_state_snapshot.cpp devices/light_state_snapshot.h
  devices/lights_watch.cpp devices/lights_watch.h
  devices/night_light.cpp devices/night_light.h
  devices/reconnect_attempt.cpp devices/reconnect_attempt.h
  devices/reconnect_enums.h
  devices/reconnect_scheduler.cpp devices/reconnect_scheduler.h)
