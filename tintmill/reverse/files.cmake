# The palette of a picture for callers outside the program, with all its tuning.
target_sources(tintmill_objects PRIVATE
  ${CMAKE_CURRENT_LIST_DIR}/bin_values.cpp
  ${CMAKE_CURRENT_LIST_DIR}/bridge_refinement.cpp
  ${CMAKE_CURRENT_LIST_DIR}/candidate_pool.cpp
  ${CMAKE_CURRENT_LIST_DIR}/clustering.cpp
  ${CMAKE_CURRENT_LIST_DIR}/corridor.cpp
  ${CMAKE_CURRENT_LIST_DIR}/corridor_completion.cpp
  ${CMAKE_CURRENT_LIST_DIR}/dominant_family.cpp
  ${CMAKE_CURRENT_LIST_DIR}/environment.cpp
  ${CMAKE_CURRENT_LIST_DIR}/greedy_pick.cpp
  ${CMAKE_CURRENT_LIST_DIR}/hue_classes.cpp
  ${CMAKE_CURRENT_LIST_DIR}/light_remap.cpp
  ${CMAKE_CURRENT_LIST_DIR}/luv.cpp
  ${CMAKE_CURRENT_LIST_DIR}/palette_order.cpp
  ${CMAKE_CURRENT_LIST_DIR}/palette_roles.cpp
  ${CMAKE_CURRENT_LIST_DIR}/path_selection.cpp
  ${CMAKE_CURRENT_LIST_DIR}/records.cpp
  ${CMAKE_CURRENT_LIST_DIR}/run_configuration.cpp
  ${CMAKE_CURRENT_LIST_DIR}/selection_score.cpp
  ${CMAKE_CURRENT_LIST_DIR}/selection_support.cpp
  ${CMAKE_CURRENT_LIST_DIR}/split_sources.cpp
  ${CMAKE_CURRENT_LIST_DIR}/strong_pixels.cpp
  ${CMAKE_CURRENT_LIST_DIR}/structured_selection.cpp
  ${CMAKE_CURRENT_LIST_DIR}/trace.cpp)
