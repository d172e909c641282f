#include "x_source_list.h"

#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <optional>

#include "capture_error.h"
#include "x_connection.h"
#include "x_monitors.h"

namespace desktop_capture {
namespace {

std::vector<uint32_t> NumbersOf(const std::string& property) {
  std::vector<uint32_t> numbers(property.size() / sizeof(uint32_t));
  for (size_t i = 0; i < numbers.size(); ++i) {
    std::memcpy(&numbers[i], &property[i * sizeof(uint32_t)], sizeof(uint32_t));
  }
  return numbers;
}

// Without a window manager nobody keeps a list.
std::vector<xcb_window_t> TopLevelWindows(const XConnection& x) {
  const auto listed = NumbersOf(x.Property(x.root(), "_NET_CLIENT_LIST"));
  if (!listed.empty()) return listed;
  const auto tree = Owned(xcb_query_tree_reply(x, xcb_query_tree(x, x.root()), nullptr));
  if (!tree) return {};
  const xcb_window_t* const first = xcb_query_tree_children(tree.get());
  return {first, first + xcb_query_tree_children_length(tree.get())};
}

bool IsOpen(const XConnection& x, xcb_window_t window) {
  const auto request = xcb_get_window_attributes(x, window);
  const auto reply = Owned(xcb_get_window_attributes_reply(x, request, nullptr));
  if (!reply || reply->_class != XCB_WINDOW_CLASS_INPUT_OUTPUT) return false;
  if (reply->map_state != XCB_MAP_STATE_VIEWABLE) return false;
  const xcb_atom_t hidden = x.Atom("_NET_WM_STATE_HIDDEN");
  const auto states = NumbersOf(x.Property(window, "_NET_WM_STATE"));
  return std::find(states.begin(), states.end(), hidden) == states.end();
}

std::optional<Bounds> BoundsOf(const XConnection& x, xcb_window_t window) {
  const auto size = Owned(xcb_get_geometry_reply(x, xcb_get_geometry(x, window), nullptr));
  const auto request = xcb_translate_coordinates(x, window, x.root(), 0, 0);
  const auto place = Owned(xcb_translate_coordinates_reply(x, request, nullptr));
  if (!size || !place) return std::nullopt;
  return Bounds{double(place->dst_x), double(place->dst_y), double(size->width),
                double(size->height)};
}

std::string TitleOf(const XConnection& x, xcb_window_t window) {
  const std::string title = x.Property(window, "_NET_WM_NAME");
  return title.empty() ? x.Property(window, "WM_NAME") : title;
}

// Two names, each with a zero behind it: the first may be that of one window, the second is the
// program's.
std::string ClassOf(const XConnection& x, xcb_window_t window) {
  const std::string names = x.Property(window, "WM_CLASS");
  const size_t first = names.find('\0');
  return first == std::string::npos ? names : names.c_str() + first + 1;
}

std::string ProgramOf(uint32_t process) {
  std::error_code refused;
  return std::filesystem::read_symlink("/proc/" + std::to_string(process) + "/exe", refused);
}

}  // namespace

std::vector<Display> XSourceList::Displays() try {
  return MonitorsOf(XConnection());
} catch (const CaptureError&) {
  return {};
}

std::vector<Window> XSourceList::Windows() try {
  const XConnection x;
  std::vector<Window> windows;
  for (const xcb_window_t id : TopLevelWindows(x)) {
    const auto processes = NumbersOf(x.Property(id, "_NET_WM_PID"));
    const uint32_t process = processes.empty() ? 0 : processes.front();
    if (process == uint32_t(getpid()) || !IsOpen(x, id)) continue;
    const auto bounds = BoundsOf(x, id);
    if (!bounds) continue;
    windows.push_back({id, TitleOf(x, id), ProgramOf(process), *bounds, ClassOf(x, id)});
  }
  return windows;
} catch (const CaptureError&) {
  return {};
}

}  // namespace desktop_capture
