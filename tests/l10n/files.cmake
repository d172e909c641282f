vantrel_test(l10n_test
  LIBRARIES app_for_tests
  SOURCES l10n/translation_test.cpp)
