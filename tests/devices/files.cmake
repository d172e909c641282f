vantrel_test(devices_test
  LIBRARIES app_for_tests
  SOURCES devices/ble_device_test.cpp)
