vantrel_test(devices_test
  LIBRARIES app_for_tests
  SOURCES devices/scene_model_test.cpp)
