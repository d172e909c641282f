# Every component of the kit in every state: `kit_gallery` opens a window, `kit_gallery --help` tells
# how to photograph it.
file(GLOB gallery RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} CONFIGURE_DEPENDS
     ${CMAKE_CURRENT_SOURCE_DIR}/scene_ui/gallery/*.qml
     ${CMAKE_CURRENT_SOURCE_DIR}/scene_ui/gallery/*.svg)
qt_add_executable(kit_gallery scene_ui/gallery/gallery_view.cpp scene_ui/gallery/main.cpp)
target_link_libraries(kit_gallery PRIVATE app_for_tests)
set_target_properties(kit_gallery PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tests)

vantrel_test(scene_ui_test
  LIBRARIES app_for_tests
  SOURCES scene_ui/brightness_scale_test.cpp scene_ui/card_colors_test.cpp scene_ui/card_test.cpp
          scene_ui/gallery_test.cpp scene_ui/remote_pictures_test.cpp scene_ui/shade_test.cpp
          scene_ui/sheet_test.cpp scene_ui/tile_order_test.cpp scene_ui/web_picture_test.cpp
          scene_ui/gallery/gallery_view.cpp support/stored_picture.cpp)
target_include_directories(scene_ui_test PRIVATE scene_ui/gallery)
set_source_files_properties(scene_ui/gallery_test.cpp PROPERTIES COMPILE_DEFINITIONS
  STORED_PICTURES="${CMAKE_CURRENT_SOURCE_DIR}/scene_ui/pictures/")

foreach(program kit_gallery scene_ui_test)
  qt_add_resources(${program} gallery PREFIX / BASE scene_ui FILES ${gallery})
endforeach()

# In a program of its own, since it moves all animations by hand.
vantrel_test(motion_test
  LIBRARIES app_for_tests
  SOURCES scene_ui/motion_test.cpp)

vantrel_test(scene_editor_test
  LIBRARIES app_for_tests
  SOURCES scene_ui/editor/photo_scene_test.cpp scene_ui/library/library_page_test.cpp
          scene_ui/editor/scene_creation_controller_test.cpp)

vantrel_benchmark(photo_scene_benchmark
  LIBRARIES app_for_tests Qt6::Test
  SOURCES scene_ui/editor/photo_scene_benchmark.cpp)

vantrel_benchmark(card_strip_benchmark
  LIBRARIES app_for_tests
  SOURCES scene_ui/card_strip_benchmark.cpp)
if(TARGET card_strip_benchmark)
  qt_add_resources(card_strip_benchmark card_strip PREFIX /benchmark BASE scene_ui
    FILES scene_ui/CardStrip.qml)
endif()
