vantrel_test(end_to_end_test
  LIBRARIES qt_test_main Qt6::DBus SQLite::SQLite3
  SOURCES end_to_end/screen_reader.cpp end_to_end/screen_reader.h end_to_end/vantrel.cpp
          end_to_end/vantrel.h end_to_end/vantrel_test.cpp)
add_dependencies(end_to_end_test vantrel)
