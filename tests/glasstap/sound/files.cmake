vantrel_test(glasstap_sound_test LIBRARIES glasstap_core SOURCES
  ${CMAKE_CURRENT_LIST_DIR}/graphics_audio_meter_test.cpp
  ${CMAKE_CURRENT_LIST_DIR}/rhythm_analyser_test.cpp
  ${CMAKE_CURRENT_LIST_DIR}/segment_colors_test.cpp
  ${CMAKE_CURRENT_LIST_DIR}/sound_feed_test.cpp
  ${CMAKE_CURRENT_LIST_DIR}/sound_samples_test.cpp)
