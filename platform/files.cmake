target_sources(platform PRIVATE
  ble_plugin.h
  clock.cpp clock.h
  log.cpp log.h
  stream.h
  tasks.cpp tasks.h
  turns.cpp turns.h)
