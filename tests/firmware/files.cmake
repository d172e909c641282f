vantrel_test(firmware_offers_test
  LIBRARIES app_for_tests
  SOURCES firmware/firmware_lists_test.cpp firmware/firmware_offers_test.cpp)
