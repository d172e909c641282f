target_sources(platform PRIVATE
  ble_plugin.h
  bluez_mtu.cpp bluez_mtu.h
  clock.cpp clock.h
  container.cpp container.h
  log.cpp log.h
  navigator.cpp navigator.h
  observable.h
  preferences.cpp preferences.h
  qt_ble_link.cpp qt_ble_link.h
  qt_ble_plugin.cpp qt_ble_plugin.h
  settings.cpp settings.h
  stream.h
  system_settings.cpp system_settings.h
  tasks.cpp tasks.h
  turns.cpp turns.h
  ui_prefs.cpp ui_prefs.h
  wake_lock.cpp wake_lock.h)
