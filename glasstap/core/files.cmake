target_sources(glasstap_core PRIVATE
  ${CMAKE_CURRENT_LIST_DIR}/capture_event.cpp
  ${CMAKE_CURRENT_LIST_DIR}/capture_session.cpp
  ${CMAKE_CURRENT_LIST_DIR}/frame_geometry.cpp
  ${CMAKE_CURRENT_LIST_DIR}/glasstap.cpp
  ${CMAKE_CURRENT_LIST_DIR}/registration.cpp
  ${CMAKE_CURRENT_LIST_DIR}/source_maps.cpp)
include(${CMAKE_CURRENT_LIST_DIR}/sound/files.cmake)
