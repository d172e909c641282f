vantrel_test(programs_test
  LIBRARIES app_for_tests
  SOURCES features/programs/program_slots_test.cpp features/programs/programs_page_test.cpp
          features/programs/time_zone.h)
