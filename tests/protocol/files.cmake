vantrel_test(protocol_test
  LIBRARIES app_for_tests
  SOURCES protocol/ble_device_test.cpp protocol/ble_packet_test.cpp protocol/light_session_test.cpp protocol/light_operations_test.cpp
          protocol/command_requests_test.cpp protocol/light_abilities_test.cpp
          protocol/light_replies_test.cpp protocol/reply_fuzz_test.cpp
          protocol/rhythm_group_status_test.cpp)
