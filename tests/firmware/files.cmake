vantrel_test(firmware_offers_test
  LIBRARIES app_for_tests
  SOURCES firmware/firmware_lists_test.cpp firmware/firmware_offers_test.cpp
          firmware/qr_code_test.cpp)
vantrel_test(firmware_test
  LIBRARIES app_for_tests
  SOURCES firmware/device_settings_test.cpp firmware/dfu_test.cpp firmware/firmware_home.h)
target_include_directories(firmware_test PRIVATE ble)

vantrel_test(broken_updates_test FIRST
  LIBRARIES app_for_tests
  SOURCES firmware/broken_updates_test.cpp firmware/mortal_program.cpp firmware/mortal_program.h)

vantrel_benchmark(dfu_benchmark
  LIBRARIES app_for_tests
  SOURCES firmware/dfu_benchmark.cpp)
if(TARGET dfu_benchmark)
  target_include_directories(dfu_benchmark PRIVATE ble)
endif()
