list(APPEND APP_CPP
  scene_ui/editor/photo_scene.cpp scene_ui/editor/photo_scene.h
  scene_ui/editor/scene_creation_controller.cpp scene_ui/editor/scene_creation_controller.h
  scene_ui/editor/scene_draft.cpp scene_ui/editor/scene_draft.h)

list(APPEND APP_QML
  scene_ui/editor/PhotoPaletteDialog.qml
  scene_ui/editor/PlaybackSpeedSheet.qml
  scene_ui/editor/SceneBrightnessCard.qml
  scene_ui/editor/SceneEditor.qml
  scene_ui/editor/SceneEditorPage.qml
  scene_ui/editor/SceneLightList.qml
  scene_ui/editor/SceneSettingsCard.qml
  scene_ui/editor/StaticDeviceWidget.qml)
