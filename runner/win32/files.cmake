enable_language(RC)
add_library(runner_win32 STATIC
  win32/console.cpp win32/engine_host_window.cpp win32/missing_library.cpp
  win32/process_end.cpp win32/text.cpp win32/top_level_window.cpp win32/tray_icon.cpp)
target_compile_definitions(runner_win32 PUBLIC UNICODE _WIN32_WINNT=0x0A00 NOMINMAX)
target_link_libraries(runner_win32 PUBLIC runner_core windows_text dbghelp dwmapi ole32 shcore)

add_executable(vantrel WIN32 win32/main.cpp win32/vantrel.rc)
target_link_libraries(vantrel PRIVATE runner_win32)
configure_file(win32/version.h.in version.h)
target_include_directories(vantrel PRIVATE ${CMAKE_CURRENT_BINARY_DIR})
if(MSVC)
  target_link_options(vantrel PRIVATE /MANIFEST:NO)  # vantrel.rc brings its own.
else()
  target_link_options(vantrel PRIVATE -municode)
endif()
