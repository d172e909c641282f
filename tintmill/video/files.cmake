target_sources(tintmill_objects PRIVATE
  ${CMAKE_CURRENT_LIST_DIR}/black_bar_detector.cpp
  ${CMAKE_CURRENT_LIST_DIR}/dark_scene.cpp
  ${CMAKE_CURRENT_LIST_DIR}/exports.cpp
  ${CMAKE_CURRENT_LIST_DIR}/frame_renderer.cpp
  ${CMAKE_CURRENT_LIST_DIR}/graphics_pipeline.cpp
  ${CMAKE_CURRENT_LIST_DIR}/region_sampling.cpp
  ${CMAKE_CURRENT_LIST_DIR}/spatial_mixer.cpp)
