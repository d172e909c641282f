vantrel_test(l10n_test
  LIBRARIES app_for_tests
  SOURCES l10n/texts_in_qml_test.cpp l10n/translate_test.cpp l10n/translation_store_test.cpp)

find_package(Python3 REQUIRED COMPONENTS Interpreter)
add_test(NAME text_tables
  COMMAND Python3::Interpreter ${CMAKE_CURRENT_SOURCE_DIR}/l10n/text_tables_test.py
  WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})

vantrel_benchmark(l10n_benchmark LIBRARIES app_core SOURCES l10n/translate_benchmark.cpp)
