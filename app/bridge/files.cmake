list(APPEND APP_CPP
  bridge/colour_bridge.cpp bridge/colour_bridge.h
  bridge/colour_library.cpp bridge/colour_library.h
  bridge/colour_maths.cpp bridge/colour_maths.h
  bridge/hue_cpp_picker_mapper.cpp bridge/hue_cpp_picker_mapper.h
  bridge/hue_spatial_native_ffi.cpp bridge/hue_spatial_native_ffi.h
  bridge/oklab.cpp bridge/oklab.h
  bridge/palette_reduction.cpp bridge/palette_reduction.h
  bridge/palette_resampling.cpp
  bridge/picker_gradient.cpp bridge/picker_gradient.h
  bridge/picker_path.cpp bridge/picker_path.h
  bridge/pulsewell_native_ffi.cpp bridge/pulsewell_native_ffi.h
  bridge/smooth_gradient.cpp bridge/smooth_gradient.h
  bridge/special_sessions.cpp bridge/special_sessions.h
  bridge/temperature_colours.cpp bridge/temperature_colours.h)
