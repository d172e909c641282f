target_sources(platform PRIVATE
  ble_plugin.h
  clock.cpp clock.h
  container.cpp container.h
  log.cpp log.h
  navigator.cpp navigator.h
  observable.h
  preferences.cpp preferences.h
  settings.cpp settings.h
  stream.h
  tasks.cpp tasks.h
  turns.cpp turns.h
  ui_prefs.cpp ui_prefs.h)
