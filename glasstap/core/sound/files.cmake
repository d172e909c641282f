# What the machine plays, as levels and rhythm.
target_sources(glasstap_core PRIVATE
  ${CMAKE_CURRENT_LIST_DIR}/band_filters.cpp
  ${CMAKE_CURRENT_LIST_DIR}/band_slots.cpp
  ${CMAKE_CURRENT_LIST_DIR}/base_note.cpp
  ${CMAKE_CURRENT_LIST_DIR}/beat_detector.cpp
  ${CMAKE_CURRENT_LIST_DIR}/gain_tracker.cpp
  ${CMAKE_CURRENT_LIST_DIR}/graphics_audio_meter.cpp
  ${CMAKE_CURRENT_LIST_DIR}/loudness_history.cpp
  ${CMAKE_CURRENT_LIST_DIR}/rhythm_analyser.cpp
  ${CMAKE_CURRENT_LIST_DIR}/segment_colors.cpp
  ${CMAKE_CURRENT_LIST_DIR}/sound_feed.cpp
  ${CMAKE_CURRENT_LIST_DIR}/sound_samples.cpp)
