vantrel_test(ble_test
  LIBRARIES app_for_tests
  SOURCES ble/ble_permissions_test.cpp ble/reactive_ble_facade_test.cpp ble/recording_plugin.h
          ble/windows_ble_adapter_test.cpp)
