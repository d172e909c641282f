list(APPEND APP_CPP
  shell/app_engine.cpp shell/app_engine.h
  shell/app_launch.cpp shell/app_launch.h
  shell/debug_log.cpp shell/debug_log.h
  shell/flags.cpp shell/flags.h
  shell/notices.cpp shell/notices.h
  shell/storage.cpp shell/storage.h)
