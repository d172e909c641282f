target_sources(tintmill_color PRIVATE
  ${CMAKE_CURRENT_LIST_DIR}/chromaticity.cpp
  ${CMAKE_CURRENT_LIST_DIR}/hue.cpp
  ${CMAKE_CURRENT_LIST_DIR}/lookup.cpp
  ${CMAKE_CURRENT_LIST_DIR}/mapper.cpp
  ${CMAKE_CURRENT_LIST_DIR}/natural_spline.cpp
  ${CMAKE_CURRENT_LIST_DIR}/oklab.cpp
  ${CMAKE_CURRENT_LIST_DIR}/plane.cpp
  ${CMAKE_CURRENT_LIST_DIR}/png_file.cpp
  ${CMAKE_CURRENT_LIST_DIR}/rgb.cpp
  ${CMAKE_CURRENT_LIST_DIR}/temperature.cpp
  ${CMAKE_CURRENT_LIST_DIR}/wheel_hue.cpp
  ${CMAKE_CURRENT_LIST_DIR}/white_mapping.cpp)
