#include "source_maps.h"

#include <algorithm>

#include "frame_grabber.h"

namespace desktop_capture {
namespace {

using channel::List;
using channel::Map;

Map MapOf(int64_t id, std::string title, std::string app_name, TargetType type,
          const Bounds& bounds) {
  return {{"id", id},
          {"title", std::move(title)},
          {"appName", std::move(app_name)},
          {"targetType", int32_t(type)},
          {"left", bounds.left},
          {"top", bounds.top},
          {"width", bounds.width},
          {"height", bounds.height}};
}

std::string TitleOf(const Display& display, size_t number) {
  const std::string name =
      display.is_primary ? "Primary Display" : "Display " + std::to_string(number);
  return name + " (" + std::to_string(int64_t(display.bounds.width)) + "x" +
         std::to_string(int64_t(display.bounds.height)) + ")";
}

// The file's name without its last extension.
std::string ProgramNameOf(const Window& window) {
  const std::string& file = window.program_file;
  if (file.empty() && !window.program_name.empty()) return window.program_name;
  std::string name = file.substr(file.find_last_of("/\\") + 1);
  name = name.substr(0, name.find(':'));
  const size_t dot = name.rfind('.');
  if (dot != 0) name = name.substr(0, dot);
  return name.empty() ? "Windows Application" : name;
}

}  // namespace

List SourceMaps(SourceList& sources) {
  List maps;
  for (const Display& display : sources.Displays()) {
    maps.push_back(MapOf(display.id, TitleOf(display, maps.size() + 1), display.device_name,
                         TargetType::kDisplay, display.bounds));
  }
  for (const Window& window : sources.Windows()) {
    const bool is_large = std::min(window.bounds.width, window.bounds.height) >= kSmallestWindow;
    if (window.title.empty() || !is_large) continue;
    maps.push_back(
        MapOf(window.id, window.title, ProgramNameOf(window), TargetType::kWindow, window.bounds));
  }
  return maps;
}

}  // namespace desktop_capture
