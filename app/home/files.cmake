list(APPEND APP_CPP
  home/editable_device_grid_controller.cpp home/editable_device_grid_controller.h
  home/home_controller.cpp home/home_controller.h
  home/home_scene_controller.cpp home/home_scene_controller.h
  home/paired_light.cpp home/paired_light.h
  home/paired_light_list.cpp home/paired_light_list.h
  home/scene_device_scope.h
  home/scene_global_controller.cpp home/scene_global_controller.h
  home/scene_preview.cpp home/scene_preview.h
  home/scene_tile.h)

list(APPEND APP_QML
  home/BarGround.qml
  home/CreateFromPhotoTile.qml
  home/DeleteBar.qml
  home/EditableDeviceCard.qml
  home/EditableDeviceGrid.qml
  home/HomeHeader.qml
  home/HomePage.qml
  home/LightPlace.qml
  home/MainTabBar.qml
  home/MainTabPage.qml
  home/NoLights.qml
  home/PairedDeviceStrip.qml
  home/RhythmSyncBanner.qml
  home/SceneCard.qml
  home/SceneLibraryEntry.qml
  home/SceneLibraryThumbnail.qml
  home/SceneLibraryThumbnailStack.qml
  home/ScenePlace.qml
  home/SceneSection.qml
  home/SceneSheets.qml
  home/SectionHeading.qml
  home/SelectAllButton.qml
  home/WayToScenes.qml)
