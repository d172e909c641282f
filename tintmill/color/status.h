#pragma once

namespace hue_recovered {

// What an operation returns that can fail. Messages are literals; nobody frees them.
struct Status {
  bool failed = false;
  const char* message = "";

  static Status Ok() { return {}; }
  static Status Failed(const char* message) { return {true, message}; }
  bool ok() const { return !failed; }
};

}  // namespace hue_recovered
