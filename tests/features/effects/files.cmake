vantrel_test(effect_editor_test
  LIBRARIES app_for_tests
  SOURCES features/effects/effect_editor_test.cpp)
target_include_directories(effect_editor_test PRIVATE wheel)
