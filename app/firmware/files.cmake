list(APPEND APP_CPP
  firmware/firmware_lists.cpp firmware/firmware_lists.h
  firmware/firmware_repository.cpp firmware/firmware_repository.h
  firmware/firmware_update_controller.cpp firmware/firmware_update_controller.h)
