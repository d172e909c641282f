target_sources(platform PRIVATE
  clock.cpp clock.h
  container.cpp container.h
  log.cpp log.h
  navigator.cpp navigator.h
  observable.h
  tasks.cpp tasks.h
  turns.cpp turns.h)
