vantrel_test(end_to_end_test
  LIBRARIES qt_test_main SQLite::SQLite3
  SOURCES end_to_end/vantrel_test.cpp end_to_end/vantrel.cpp end_to_end/vantrel.h)
add_dependencies(end_to_end_test vantrel)
