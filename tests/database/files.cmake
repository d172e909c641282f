vantrel_test(database_test
  LIBRARIES app_for_tests
  SOURCES database/app_database_test.cpp database/daos_test.cpp)
