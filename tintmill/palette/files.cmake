# What both ways from a picture to a palette share.
target_sources(tintmill_objects PRIVATE
  ${CMAKE_CURRENT_LIST_DIR}/bin_scorer.cpp
  ${CMAKE_CURRENT_LIST_DIR}/environment_number.cpp
  ${CMAKE_CURRENT_LIST_DIR}/greedy_picker.cpp
  ${CMAKE_CURRENT_LIST_DIR}/path_sorter.cpp
  ${CMAKE_CURRENT_LIST_DIR}/shortest_path.cpp)
