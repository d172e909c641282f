#include "x_monitors.h"

#include <xcb/randr.h>

#include <algorithm>

namespace desktop_capture {

std::vector<Display> MonitorsOf(const XConnection& x) {
  const auto request = xcb_randr_get_monitors(x, x.root(), true);
  const auto reply = Owned(xcb_randr_get_monitors_reply(x, request, nullptr));
  if (!reply) return {};
  std::vector<Display> displays;
  for (auto i = xcb_randr_get_monitors_monitors_iterator(reply.get()); i.rem > 0;
       xcb_randr_monitor_info_next(&i)) {
    const xcb_randr_monitor_info_t& monitor = *i.data;
    displays.push_back({.id = monitor.name,
                        .device_name = x.AtomName(monitor.name),
                        .is_primary = monitor.primary != 0,
                        .bounds = {double(monitor.x), double(monitor.y), double(monitor.width),
                                   double(monitor.height)}});
  }
  // Not every X server marks one.
  const bool has_primary = std::any_of(displays.begin(), displays.end(),
                                       [](auto& display) { return display.is_primary; });
  if (!has_primary && !displays.empty()) displays.front().is_primary = true;
  return displays;
}

}  // namespace desktop_capture
