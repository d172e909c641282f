list(APPEND APP_CPP
  devices/model/firmware_update_target.cpp devices/model/firmware_update_target.h)
