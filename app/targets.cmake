# What the program loads: a thin entry over the same library that the tests link.
qt_add_library(app MODULE entry.cpp image_file_picker.cpp image_file_picker.h tray_icon.cpp
                          tray_icon.h)
if(UNIX)
  target_sources(app PRIVATE quit_signals.cpp quit_signals.h)
  target_link_options(app PRIVATE LINKER:-z,pack-relative-relocs)  # A megabyte less to load.
endif()
target_include_directories(app PRIVATE ${PROJECT_SOURCE_DIR})
target_link_libraries(app PRIVATE app_core app_coreplugin simulator Qt6::Widgets)
set_target_properties(app PROPERTIES PREFIX "" SUFFIX .so
                                     LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin/data)
add_dependencies(app tintmill)  # Opened at run time.
