list(APPEND APP_CPP
  ble/ble_adapter.cpp ble/ble_adapter.h
  ble/ble_connector.cpp ble/ble_connector.h
  ble/ble_scanner.cpp ble/ble_scanner.h
  ble/windows_ble_adapter.cpp ble/windows_ble_adapter.h)
