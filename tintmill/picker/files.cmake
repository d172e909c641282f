target_sources(tintmill_objects PRIVATE
  ${CMAKE_CURRENT_LIST_DIR}/color_wheel.cpp
  ${CMAKE_CURRENT_LIST_DIR}/path_exports.cpp
  ${CMAKE_CURRENT_LIST_DIR}/picker_exports.cpp
  ${CMAKE_CURRENT_LIST_DIR}/picker_path.cpp
  ${CMAKE_CURRENT_LIST_DIR}/picker_replay.cpp
  ${CMAKE_CURRENT_LIST_DIR}/render_exports.cpp
  ${CMAKE_CURRENT_LIST_DIR}/scene_inverse.cpp
  ${CMAKE_CURRENT_LIST_DIR}/session_exports.cpp
  ${CMAKE_CURRENT_LIST_DIR}/special_palette.cpp
  ${CMAKE_CURRENT_LIST_DIR}/special_session.cpp
  ${CMAKE_CURRENT_LIST_DIR}/standard_palette.cpp
  ${CMAKE_CURRENT_LIST_DIR}/standard_palette_assets.cpp
  ${CMAKE_CURRENT_LIST_DIR}/temperature_display.cpp
  ${CMAKE_CURRENT_LIST_DIR}/temperature_exports.cpp
  ${CMAKE_CURRENT_LIST_DIR}/wheel_image.cpp
  ${CMAKE_CURRENT_LIST_DIR}/wheel_image_jobs.cpp)
