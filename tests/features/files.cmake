vantrel_test(features_test
  LIBRARIES app_for_tests
  SOURCES features/add_light_controller_test.cpp features/add_light_page_test.cpp
          features/bluetooth_availability_gate_test.cpp)
