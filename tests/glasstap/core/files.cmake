vantrel_test(glasstap_core_test LIBRARIES glasstap_core SOURCES
  ${CMAKE_CURRENT_LIST_DIR}/frame_geometry_test.cpp
  ${CMAKE_CURRENT_LIST_DIR}/glasstap_test.cpp
  ${CMAKE_CURRENT_LIST_DIR}/source_maps_test.cpp)
