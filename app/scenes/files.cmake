list(APPEND APP_CPP
  scenes/built_in_scenes.cpp scenes/built_in_scenes.h
  scenes/covered_lights.cpp scenes/covered_lights.h
  scenes/device_preview_service.cpp scenes/device_preview_service.h
  scenes/library_covers.cpp scenes/library_covers.h
  scenes/light_command_plan.cpp scenes/light_command_plan.h
  scenes/scene_group.h
  scenes/scene_intent_executor.cpp scenes/scene_intent_executor.h
  scenes/scene_library_api.cpp scenes/scene_library_api.h
  scenes/scene_library_json.cpp scenes/scene_library_json.h
  scenes/scene_library_repository.cpp scenes/scene_library_repository.h
  scenes/scene_manager.cpp scenes/scene_manager.h
  scenes/scene_memory.cpp scenes/scene_memory.h
  scenes/scene_play_control.cpp scenes/scene_play_control.h
  scenes/scene_rows.cpp scenes/scene_rows.h
  scenes/scene_rules.cpp scenes/scene_rules.h
  scenes/scene_runtime_changes.cpp scenes/scene_runtime_changes.h
  scenes/scene_runtime_coordinator.cpp scenes/scene_runtime_coordinator.h
  scenes/scene_runtime_state.cpp scenes/scene_runtime_state.h
  scenes/scene_runtime_store.cpp scenes/scene_runtime_store.h
  scenes/scene_thumbnail_cache.cpp scenes/scene_thumbnail_cache.h
  scenes/scene_view_model_factory.cpp scenes/scene_view_model_factory.h)

list(APPEND APP_RESOURCES scenes/built_in_scenes.json)

list(APPEND APP_BIG_RESOURCES scenes/pictures/scene_pictures.qrc)
