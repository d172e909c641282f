vantrel_test(room_test
  LIBRARIES app_for_tests
  SOURCES sync_ui/rooms/room_test.cpp)
vantrel_test(sync_page_test
  LIBRARIES app_for_tests
  SOURCES sync_ui/sync_page_test.cpp)
