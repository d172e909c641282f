vantrel_test(sync_test
  LIBRARIES app_for_tests
  SOURCES sync/capture_diagnostics_test.cpp sync/capture_event_reader_test.cpp
          sync/desktop_permission_test.cpp
          sync/desktop_sync_session_test.cpp sync/light_channels_test.cpp
          sync/music_sync_device_picker_test.cpp sync/music_sync_preview_session_test.cpp
          sync/palette_choice_test.cpp sync/rhythm_palette_editor_test.cpp
          sync/spatial_layout_controller_test.cpp sync/spatial_layout_repository_test.cpp
          sync/spatial_placement_test.cpp sync/sync_fixture.h sync/sync_settings_store_test.cpp)

# A colour library without a sense of time, for tests that step their clock.
add_library(plain_tintmill MODULE sync/plain_tintmill.cpp)
target_include_directories(plain_tintmill PRIVATE ${PROJECT_SOURCE_DIR}/tintmill)
set_target_properties(plain_tintmill PROPERTIES PREFIX "" OUTPUT_NAME tintmill
  LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tests/plain)
add_dependencies(sync_test plain_tintmill)

if(NOT WIN32)
  # With the real plug-in, on a real screen and a silent sound card.
  vantrel_test(screen_sync_test
    LIBRARIES app_for_tests glasstap filled_window sound_server
    SOURCES sync/screen_sync_test.cpp sync/sync_fixture.h)
  vantrel_benchmark(sync_benchmark
    LIBRARIES app_for_tests glasstap filled_window sound_server Qt6::Test
    SOURCES sync/sync_benchmark.cpp sync/sync_fixture.h)
endif()
