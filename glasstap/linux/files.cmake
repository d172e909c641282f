find_package(PkgConfig REQUIRED)
pkg_check_modules(XCB REQUIRED IMPORTED_TARGET xcb xcb-composite xcb-randr xcb-render xcb-shm)
pkg_check_modules(PULSE REQUIRED IMPORTED_TARGET libpulse)
add_library(glasstap_system STATIC
  linux/late_sound_input.cpp
  linux/posted_calls.cpp
  linux/x_canvas.cpp
  linux/x_connection.cpp
  linux/x_frame_grabber.cpp
  linux/x_monitors.cpp
  linux/x_picture.cpp
  linux/x_source_list.cpp)
target_include_directories(glasstap_system PUBLIC linux)
target_link_libraries(glasstap_system PUBLIC glasstap_core PkgConfig::XCB ${CMAKE_DL_LIBS})

add_library(glasstap_pulse STATIC linux/pulse_sound_input.cpp)
target_include_directories(glasstap_pulse PUBLIC linux)
target_link_libraries(glasstap_pulse PUBLIC glasstap_core PkgConfig::PULSE)
add_library(glasstap_sound MODULE linux/sound_library.cpp)
target_link_libraries(glasstap_sound PRIVATE glasstap_pulse)

add_library(glasstap SHARED linux/registration.cpp)
target_include_directories(glasstap INTERFACE ${CMAKE_CURRENT_SOURCE_DIR})
target_link_libraries(glasstap PRIVATE glasstap_system PUBLIC channel)
add_dependencies(glasstap glasstap_sound)  # Opened at run time.
# The program finds them beside itself.
set_target_properties(glasstap glasstap_sound PROPERTIES
  PREFIX "" LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
