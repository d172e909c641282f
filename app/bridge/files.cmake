list(APPEND APP_CPP
  bridge/color_bridge.cpp bridge/color_bridge.h bridge/color_bridge_in_qml.cpp
  bridge/color_library.cpp bridge/color_library.h
  bridge/color_maths.cpp bridge/color_maths.h
  bridge/hue_cpp_picker_mapper.cpp bridge/hue_cpp_picker_mapper.h
  bridge/hue_spatial_native_ffi.cpp bridge/hue_spatial_native_ffi.h
  bridge/oklab.cpp bridge/oklab.h
  bridge/palette_reduction.cpp bridge/palette_reduction.h
  bridge/palette_resampling.cpp bridge/palette_resampling.h
  bridge/photo_palette_extractor.cpp bridge/photo_palette_extractor.h
  bridge/picker_gradient.cpp bridge/picker_gradient.h
  bridge/picker_path.cpp bridge/picker_path.h
  bridge/picker_path_fallback.cpp
  bridge/pulsewell_native_ffi.cpp bridge/pulsewell_native_ffi.h
  bridge/smooth_gradient.cpp bridge/smooth_gradient.h
  bridge/special_sessions.cpp bridge/special_sessions.h
  bridge/standard_palette_joint_inverse.cpp bridge/standard_palette_joint_inverse.h
  bridge/temperature_colors.cpp bridge/temperature_colors.h)
