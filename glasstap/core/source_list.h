#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace desktop_capture {

// In pixels of the virtual screen that all monitors share.
struct Bounds {
  double left = 0;
  double top = 0;
  double width = 0;
  double height = 0;
};

struct Display {
  int64_t id = 0;
  std::string device_name;
  bool is_primary = false;
  Bounds bounds;
};

struct Window {
  int64_t id = 0;
  std::string title;
  std::string program_file;  // With or without its folders; empty when the system won't tell.
  Bounds bounds;
  std::string program_name = {};  // Serves where there is no file.
};

// Port: what may be captured. Called on the main thread.
class SourceList {
 public:
  virtual ~SourceList() = default;

  // In the system's order.
  virtual std::vector<Display> Displays() = 0;

  // Top-level windows of other processes that a person would see as open: visible, neither
  // minimised nor hidden by the desktop. Those without a title or smaller than `kSmallestWindow`
  // are left out by the caller.
  virtual std::vector<Window> Windows() = 0;
};

inline constexpr double kSmallestWindow = 64;

}  // namespace desktop_capture
