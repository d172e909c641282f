vantrel_test(ble_test
  LIBRARIES app_for_tests
  SOURCES ble/recording_plugin.h ble/windows_ble_adapter_test.cpp)
