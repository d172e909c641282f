vantrel_test(ble_test
  LIBRARIES app_for_tests
  SOURCES ble/ble_permissions_test.cpp ble/bluetooth_availability_gate_test.cpp ble/passers_by_test.cpp
          ble/reactive_ble_facade_test.cpp ble/recording_plugin.h ble/windows_ble_adapter_test.cpp)

vantrel_test(adding_lights_test
  LIBRARIES app_for_tests
  SOURCES ble/adding/add_light_controller_test.cpp ble/adding/add_light_page_test.cpp
          ble/adding/radio_fuzz_test.cpp ble/adding/scan_controller_test.cpp)

# With a main function of its own: the message bus has to be there before everything else.
vantrel_test(qt_ble_plugin_test
  LIBRARIES app_for_tests Qt6::DBus
  SOURCES ble/fake_bluez.cpp ble/fake_bluez.h ble/qt_ble_plugin_test.cpp)
set_target_properties(qt_ble_plugin_test PROPERTIES AUTOMOC ON)

# For a look at what is in the air: VANTREL_LIGHTS=simulated bin/scan_lights
add_executable(scan_lights ble/scan_lights.cpp)
target_link_libraries(scan_lights PRIVATE app_for_tests)
