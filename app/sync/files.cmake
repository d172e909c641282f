list(APPEND APP_CPP
  sync/capture_colors.cpp sync/capture_colors.h
  sync/capture_diagnostics.cpp sync/capture_diagnostics.h
  sync/capture_event_reader.cpp sync/capture_event_reader.h
  sync/capture_sync_state.h
  sync/desktop_capture_client.cpp sync/desktop_capture_client.h
  sync/desktop_permission.cpp sync/desktop_permission.h
  sync/desktop_sync_session.cpp sync/desktop_sync_session.h
  sync/light_channels.cpp sync/light_channels.h
  sync/music_sync_preview_session.cpp sync/music_sync_preview_session.h
  sync/spatial_layout_record.cpp sync/spatial_layout_record.h
  sync/sync_frame_processor.cpp sync/sync_frame_processor.h
  sync/sync_palette.cpp sync/sync_palette.h
  sync/sync_settings_store.cpp sync/sync_settings_store.h
  sync/sync_values.h)
