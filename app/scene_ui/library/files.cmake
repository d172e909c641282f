list(APPEND APP_CPP
  scene_ui/library/library_tile.h
  scene_ui/library/scene_library_view.cpp scene_ui/library/scene_library_view.h
  scene_ui/library/scene_pod_controller.cpp scene_ui/library/scene_pod_controller.h)

list(APPEND APP_QML
  scene_ui/library/SceneLibraryPage.qml
  scene_ui/library/ScenePreviewCard.qml
  scene_ui/library/ScenePreviewDialog.qml)
