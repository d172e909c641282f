list(APPEND APP_CPP
  ble/ble_adapter.cpp ble/ble_adapter.h
  ble/ble_connector.cpp ble/ble_connector.h
  ble/ble_enums.h
  ble/ble_permissions.cpp ble/ble_permissions.h
  ble/ble_scanner.cpp ble/ble_scanner.h
  ble/bluetooth_availability_gate.cpp ble/bluetooth_availability_gate.h
  ble/reactive_ble_facade.cpp ble/reactive_ble_facade.h
  ble/windows_ble_adapter.cpp ble/windows_ble_adapter.h)

list(APPEND APP_QML
  ble/BluetoothOverlay.qml)
