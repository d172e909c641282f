list(APPEND APP_CPP
  bridge/colour_maths.cpp bridge/colour_maths.h
  bridge/oklab.cpp bridge/oklab.h
  bridge/palette_reduction.cpp bridge/palette_reduction.h
  bridge/palette_resampling.cpp
  bridge/smooth_gradient.cpp bridge/smooth_gradient.h)
