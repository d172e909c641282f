list(APPEND APP_CPP
  sync_ui/sync_view.cpp sync_ui/sync_view.h)

list(APPEND APP_QML
  sync_ui/SyncChoice.qml
  sync_ui/SyncOptionsSheet.qml
  sync_ui/SyncPage.qml
  sync_ui/SyncPanel.qml)
