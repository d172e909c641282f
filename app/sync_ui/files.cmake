list(APPEND APP_CPP
  sync_ui/capture_diagnostics.cpp sync_ui/capture_diagnostics.h
  sync_ui/layout_device_list_state.cpp sync_ui/layout_device_list_state.h
  sync_ui/music_sync_device_picker.cpp sync_ui/music_sync_device_picker.h
  sync_ui/rhythm_palette_editor.cpp sync_ui/rhythm_palette_editor.h
  sync_ui/spatial_layout_painter.cpp sync_ui/spatial_layout_painter.h
  sync_ui/sync_card_colors.cpp sync_ui/sync_card_colors.h
  sync_ui/sync_view.cpp sync_ui/sync_view.h)

list(APPEND APP_QML
  sync_ui/CaptureDiagnosticsPage.qml
  sync_ui/DropDown.qml
  sync_ui/MultiLightRecommendationCard.qml
  sync_ui/MusicSyncPickerSheet.qml
  sync_ui/OrientationTile.qml
  sync_ui/PaletteButton.qml
  sync_ui/RelaunchDialog.qml
  sync_ui/RhythmPaletteSheet.qml
  sync_ui/RhythmSensitivitySelector.qml
  sync_ui/RoomCanvas.qml
  sync_ui/SegmentSwitch.qml
  sync_ui/SpatialLayoutPage.qml
  sync_ui/SpatialOrientationSheet.qml
  sync_ui/SyncBluetoothBanner.qml
  sync_ui/SyncChoice.qml
  sync_ui/SyncModeCard.qml
  sync_ui/SyncPage.qml
  sync_ui/SyncPanel.qml
  sync_ui/SyncSourceSheet.qml
  sync_ui/SyncToggleButton.qml)

file(GLOB rooms CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR}
     ${CMAKE_CURRENT_SOURCE_DIR}/sync_ui/images/*.svg)
list(APPEND APP_RESOURCES ${rooms})
