vantrel_test(scenes_test
  LIBRARIES app_for_tests
  SOURCES scenes/light_command_plan_test.cpp scenes/scene_library_test.cpp scenes/scene_manager_test.cpp
          scenes/scene_runtime_test.cpp scenes/scenes_at_home.h scenes/thumbnail_memory_test.cpp
          scene_ui/library/scene_pod_controller_test.cpp)

# Killed by a test.
add_executable(restless_scenes scenes/restless_scenes.cpp)
target_link_libraries(restless_scenes PRIVATE app_for_tests)
set_target_properties(restless_scenes PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tests)
add_dependencies(scenes_test restless_scenes)
