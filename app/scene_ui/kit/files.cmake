set(kit scene_ui/kit)
set_source_files_properties(${kit}/Theme.qml PROPERTIES QT_QML_SINGLETON_TYPE TRUE)

list(APPEND APP_CPP
  ${kit}/any_change.h
  ${kit}/aurora.cpp ${kit}/aurora.h
  ${kit}/backdrops.cpp ${kit}/backdrops.h
  ${kit}/brightness_drag.cpp ${kit}/brightness_drag.h
  ${kit}/brightness_scale.cpp ${kit}/brightness_scale.h
  ${kit}/card_colors.cpp ${kit}/card_colors.h
  ${kit}/device_icon.cpp ${kit}/device_icon.h
  ${kit}/device_kind.cpp ${kit}/device_kind.h
  ${kit}/icon.cpp ${kit}/icon.h
  ${kit}/glyphs.cpp ${kit}/glyphs.h
  ${kit}/gradient_face.cpp ${kit}/gradient_face.h
  ${kit}/gradient_path.cpp ${kit}/gradient_path.h
  ${kit}/picker_disc.cpp ${kit}/picker_disc.h
  ${kit}/mirror.cpp ${kit}/mirror.h
  ${kit}/pin_board.cpp ${kit}/pin_board.h
  ${kit}/pin_shape.cpp ${kit}/pin_shape.h
  ${kit}/pin_path.cpp ${kit}/pin_path.h
  ${kit}/preview_clock.cpp ${kit}/preview_clock.h
  ${kit}/remote_pictures.cpp ${kit}/remote_pictures.h
  ${kit}/shade.cpp ${kit}/shade.h
  ${kit}/soft_painting.cpp ${kit}/soft_painting.h
  ${kit}/soft_rect.cpp ${kit}/soft_rect.h
  ${kit}/soft_shape.cpp ${kit}/soft_shape.h
  ${kit}/static_picker_raster_cache.cpp ${kit}/static_picker_raster_cache.h
  ${kit}/tile_order.cpp ${kit}/tile_order.h
  ${kit}/ui_prefs_in_qml.cpp ${kit}/ui_prefs_in_qml.h
  ${kit}/web_picture.cpp ${kit}/web_picture.h
  ${kit}/wheel_ring.cpp ${kit}/wheel_ring.h)

list(APPEND APP_QML
  ${kit}/Announcer.qml
  ${kit}/AppText.qml
  ${kit}/BrightnessSlider.qml
  ${kit}/CardName.qml
  ${kit}/Choice.qml
  ${kit}/ConfirmSheet.qml
  ${kit}/DeviceCard.qml
  ${kit}/DiscardSheet.qml
  ${kit}/DividedRow.qml
  ${kit}/Divider.qml
  ${kit}/FadedSides.qml
  ${kit}/FocusInSight.qml
  ${kit}/FocusRing.qml
  ${kit}/GlassPanel.qml
  ${kit}/GridTile.qml
  ${kit}/ImageCreditSheet.qml
  ${kit}/Jiggle.qml
  ${kit}/LevelSlider.qml
  ${kit}/Later.qml
  ${kit}/LaterSheet.qml
  ${kit}/LibrarySceneCard.qml
  ${kit}/LockFrame.qml
  ${kit}/Page.qml
  ${kit}/PairedDeviceCard.qml
  ${kit}/PillButton.qml
  ${kit}/PinLayer.qml
  ${kit}/PinMarker.qml
  ${kit}/PlainButton.qml
  ${kit}/PlainCard.qml
  ${kit}/PressScale.qml
  ${kit}/ProgressLine.qml
  ${kit}/PulledScroller.qml
  ${kit}/RemotePicture.qml
  ${kit}/RenameSheet.qml
  ${kit}/ReorderableTileGrid.qml
  ${kit}/RoundButton.qml
  ${kit}/RoundPicture.qml
  ${kit}/RowGround.qml
  ${kit}/SceneCardFace.qml
  ${kit}/SceneDisc.qml
  ${kit}/SceneDragTile.qml
  ${kit}/ScrollHandle.qml
  ${kit}/Scroller.qml
  ${kit}/SelectTile.qml
  ${kit}/SettingGroup.qml
  ${kit}/SettingRow.qml
  ${kit}/Shake.qml
  ${kit}/Sheen.qml
  ${kit}/Sheet.qml
  ${kit}/SheetRow.qml
  ${kit}/SidewaysStrip.qml
  ${kit}/SidewaysWheel.qml
  ${kit}/Spinner.qml
  ${kit}/SpokenPopup.qml
  ${kit}/SpotlightScrim.qml
  ${kit}/TextBox.qml
  ${kit}/TextButton.qml
  ${kit}/Theme.qml
  ${kit}/Tip.qml
  ${kit}/Toast.qml
  ${kit}/Toggle.qml
  ${kit}/WheelPicker.qml
  ${kit}/WholeWords.qml)

list(APPEND APP_SHADERS
  ${kit}/shaders/blur.frag
  ${kit}/shaders/faded_sides.frag
  ${kit}/shaders/round_picture.frag
  ${kit}/shaders/soft_ground.frag
  ${kit}/shaders/soft_shape.frag
  ${kit}/shaders/soft_shape.vert)

file(GLOB_RECURSE pictures CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR}
     ${CMAKE_CURRENT_SOURCE_DIR}/${kit}/images/*.svg)
list(APPEND APP_RESOURCES ${pictures})
