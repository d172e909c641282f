vantrel_test(devices_test
  LIBRARIES app_for_tests
  SOURCES devices/ble_device_test.cpp devices/effect_preset_catalogue_test.cpp
          devices/scene_model_test.cpp)
