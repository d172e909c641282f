list(APPEND APP_CPP
  scenes/scene_device_binding.h
  scenes/scene_manager.h
  scenes/scene_play_control.h
  scenes/scene_runtime_state.h
  scenes/scene_runtime_store.h
  scenes/scene_thumbnail_cache.h
  scenes/scene_view_model_factory.h)
