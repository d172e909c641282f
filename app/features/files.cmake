list(APPEND APP_CPP
  features/add_light_controller.cpp features/add_light_controller.h
  features/added_lights.cpp features/added_lights.h
  features/bluetooth_availability_gate.cpp features/bluetooth_availability_gate.h)

list(APPEND APP_QML
  features/AddLightPage.qml
  features/BleReadinessBanner.qml
  features/BluetoothOverlay.qml
  features/Explanation.qml
  features/LightSearchIndicator.qml
  features/ScanContent.qml)
