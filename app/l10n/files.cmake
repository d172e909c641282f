list(APPEND APP_CPP
  l10n/color_name.cpp l10n/color_name.h
  l10n/locale_formats.cpp l10n/locale_formats.h
  l10n/locales.cpp
  l10n/qml_texts.cpp l10n/qml_texts.h
  l10n/text_table.cpp l10n/text_table.h
  l10n/translate.cpp l10n/translate.h
  l10n/translation_store.cpp l10n/translation_store.h)

# Looks at all sources, and so stands last among the folders: a key that no text has ends the build.
find_package(Python3 REQUIRED COMPONENTS Interpreter)
file(GLOB_RECURSE texts CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/l10n/texts/*.json)
set(text_tables ${CMAKE_CURRENT_BINARY_DIR}/l10n/text_tables.cpp)
# Windows takes no command as long as the names of all sources.
set(sources_with_texts ${CMAKE_CURRENT_BINARY_DIR}/l10n/sources.txt)
list(JOIN APP_CPP "\n" cpp_lines)
list(JOIN APP_QML "\n" qml_lines)
file(GENERATE OUTPUT ${sources_with_texts} CONTENT "${cpp_lines}\n${qml_lines}\n")
add_custom_command(
  OUTPUT ${text_tables}
  COMMAND Python3::Interpreter l10n/make_text_tables.py l10n/texts ${text_tables} ${sources_with_texts}
  DEPENDS l10n/make_text_tables.py ${sources_with_texts} ${texts} ${APP_CPP} ${APP_QML}
  WORKING_DIRECTORY ${CMAKE_CURRENT_SOURCE_DIR}
  COMMENT "Checking the texts and making their tables"
  VERBATIM)
list(APPEND APP_CPP ${text_tables})
