list(APPEND APP_CPP
  sync/capture_colors.cpp sync/capture_colors.h
  sync/capture_event_reader.cpp sync/capture_event_reader.h
  sync/capture_sync_state.h
  sync/channel_locations_json.cpp sync/channel_locations_json.h
  sync/desktop_capture_client.cpp sync/desktop_capture_client.h
  sync/desktop_permission.cpp sync/desktop_permission.h
  sync/desktop_sync_session.cpp sync/desktop_sync_session.h
  sync/following_lights.cpp sync/following_lights.h
  sync/layout_preview_colors.cpp sync/layout_preview_colors.h
  sync/layout_preview_output.cpp sync/layout_preview_output.h
  sync/light_channels.cpp sync/light_channels.h
  sync/music_sync_preview_session.cpp sync/music_sync_preview_session.h
  sync/palette_choice.cpp sync/palette_choice.h
  sync/rhythm_fixtures.cpp sync/rhythm_fixtures.h
  sync/rhythm_group_cache.cpp sync/rhythm_group_cache.h
  sync/room_projection.cpp sync/room_projection.h
  sync/spatial_layout_controller.cpp sync/spatial_layout_controller.h
  sync/spatial_layout_record.cpp sync/spatial_layout_record.h
  sync/spatial_layout_repository.cpp sync/spatial_layout_repository.h
  sync/spatial_placement.cpp sync/spatial_placement.h
  sync/sync_frame_processor.cpp sync/sync_frame_processor.h
  sync/sync_palette.cpp sync/sync_palette.h
  sync/sync_settings_store.cpp sync/sync_settings_store.h
  sync/sync_values.h)
