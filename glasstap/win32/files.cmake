add_library(glasstap_system STATIC
  win32/com.cpp
  win32/desktop_sources.cpp
  win32/frame_reader.cpp
  win32/gpu_scaler.cpp
  win32/graphics_capture.cpp
  win32/graphics_capture_api.cpp
  win32/loopback_input.cpp
  win32/window_messages.cpp)
target_include_directories(glasstap_system PUBLIC win32)
target_compile_definitions(glasstap_system PUBLIC UNICODE _WIN32_WINNT=0x0A00 NOMINMAX)
target_link_libraries(glasstap_system PUBLIC glasstap_core windows_text
                                             d3d11 d3dcompiler dwmapi ksguid ole32 runtimeobject winmm)

add_library(glasstap SHARED win32/registration.cpp)
target_compile_definitions(glasstap PRIVATE GLASSTAP_BUILDING)
target_include_directories(glasstap INTERFACE ${CMAKE_CURRENT_SOURCE_DIR})
target_link_libraries(glasstap PRIVATE glasstap_system PUBLIC channel)
set_target_properties(glasstap PROPERTIES PREFIX "")
