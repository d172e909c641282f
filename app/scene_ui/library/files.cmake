list(APPEND APP_CPP
  scene_ui/library/scene_pod_controller.cpp scene_ui/library/scene_pod_controller.h)
