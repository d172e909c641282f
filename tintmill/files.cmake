target_sources(tintmill_objects PRIVATE ${CMAKE_CURRENT_LIST_DIR}/tintmill.cpp)
