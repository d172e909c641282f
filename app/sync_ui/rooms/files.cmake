list(APPEND APP_CPP
  sync_ui/rooms/area_cards.cpp sync_ui/rooms/area_cards.h
  sync_ui/rooms/area_controller.cpp sync_ui/rooms/area_controller.h
  sync_ui/rooms/area_editor.cpp sync_ui/rooms/area_editor.h
  sync_ui/rooms/area_lights.cpp sync_ui/rooms/area_lights.h)

list(APPEND APP_QML
  sync_ui/rooms/AreaBrightness.qml
  sync_ui/rooms/AreaCard.qml
  sync_ui/rooms/AreaEditorSheet.qml
  sync_ui/rooms/AreaPage.qml
  sync_ui/rooms/AreaPane.qml
  sync_ui/rooms/AreaSection.qml)
