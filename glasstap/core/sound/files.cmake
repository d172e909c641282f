# What the machine plays, as levels and rhythm.
target_sources(glasstap_core PRIVATE
  ${CMAKE_CURRENT_LIST_DIR}/sound_feed.cpp)
