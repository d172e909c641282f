vantrel_test(devices_test
  LIBRARIES app_for_tests
  SOURCES devices/device_manager_test.cpp devices/effect_preset_catalogue_test.cpp
          devices/light_loans_test.cpp
          devices/light_registry_test.cpp devices/light_state_snapshot_test.cpp
          devices/lights_watch_test.cpp
          devices/model/library_scene_test.cpp
          devices/model/scene_model_test.cpp devices/reconnect_scheduler_test.cpp
          devices/record_texts_test.cpp devices/sudden_end_test.cpp)

# Killed by a test.
add_executable(restless_user devices/restless_user.cpp)
target_link_libraries(restless_user PRIVATE app_for_tests)
set_target_properties(restless_user PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tests)
add_dependencies(devices_test restless_user)

vantrel_benchmark(known_lights_benchmark
  LIBRARIES app_for_tests
  SOURCES devices/known_lights_benchmark.cpp)
