list(APPEND APP_CPP
  ble/ble_adapter.cpp ble/ble_adapter.h)
