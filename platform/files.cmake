target_sources(platform PRIVATE
  clock.cpp clock.h
  log.cpp log.h
  tasks.cpp tasks.h
  turns.cpp turns.h
  ui_prefs.cpp ui_prefs.h)
