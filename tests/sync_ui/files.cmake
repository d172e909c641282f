vantrel_test(room_test
  LIBRARIES app_for_tests
  SOURCES sync_ui/room_test.cpp)
