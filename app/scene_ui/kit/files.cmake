set(kit scene_ui/kit)
set_source_files_properties(${kit}/Theme.qml PROPERTIES QT_QML_SINGLETON_TYPE TRUE)

list(APPEND APP_CPP
  ${kit}/brightness_scale.cpp ${kit}/brightness_scale.h
  ${kit}/shade.cpp ${kit}/shade.h
  ${kit}/ui_prefs_in_qml.cpp ${kit}/ui_prefs_in_qml.h)

list(APPEND APP_QML
  ${kit}/Theme.qml
  ${kit}/AppText.qml
  ${kit}/Icon.qml
  ${kit}/FocusRing.qml
  ${kit}/Page.qml
  ${kit}/PillButton.qml
  ${kit}/RoundButton.qml
  ${kit}/Toast.qml
  ${kit}/Sheet.qml
  ${kit}/ConfirmSheet.qml
  ${kit}/SheetRow.qml
  ${kit}/SettingRow.qml
  ${kit}/Divider.qml
  ${kit}/Spinner.qml
  ${kit}/Tip.qml
  ${kit}/Toggle.qml)

file(GLOB pictures CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR}
     ${CMAKE_CURRENT_SOURCE_DIR}/${kit}/images/*)
list(APPEND APP_RESOURCES ${pictures})
