target_sources(glasstap_core PRIVATE
  ${CMAKE_CURRENT_LIST_DIR}/frame_geometry.cpp)
include(${CMAKE_CURRENT_LIST_DIR}/sound/files.cmake)
