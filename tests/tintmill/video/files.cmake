vantrel_test(video_test
  LIBRARIES tintmill_internal
  SOURCES
    tintmill/video/black_bar_detector_test.cpp
    tintmill/video/dark_scene_test.cpp
    tintmill/video/frame_renderer_test.cpp
    tintmill/video/region_sampling_test.cpp
    tintmill/video/spatial_mixer_test.cpp)
