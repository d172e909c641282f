list(APPEND APP_CPP
  devices/enumerations.cpp devices/enumerations.h)
