list(APPEND APP_CPP
  shell/app_engine.cpp shell/app_engine.h)
