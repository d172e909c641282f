list(APPEND APP_CPP
  ble/adding/add_light_controller.cpp ble/adding/add_light_controller.h
  ble/adding/added_lights.cpp ble/adding/added_lights.h
  ble/adding/adding_enums.h
  ble/adding/pairing_session.cpp ble/adding/pairing_session.h
  ble/adding/scan_candidates.cpp ble/adding/scan_candidates.h
  ble/adding/scan_controller.cpp ble/adding/scan_controller.h
  ble/adding/scan_readiness.cpp ble/adding/scan_readiness.h)

list(APPEND APP_QML
  ble/adding/AddLightPage.qml
  ble/adding/BleReadinessBanner.qml
  ble/adding/Explanation.qml
  ble/adding/LightSearchIndicator.qml
  ble/adding/ScanContent.qml)
