#pragma once

#include <cstdio>
#include <cstdlib>
#include <string>

// A screen of full size for this process alone. It ends when the last program has left it.
class HiddenScreen {
 public:
  explicit HiddenScreen(const std::string& options = "") {
    const std::string command =
        "exec Xvfb -terminate -displayfd 1 -screen 0 1920x1080x24 " + options + " 2>/dev/null";
    server_ = popen(command.c_str(), "r");
    char number[16] = {};
    if (!server_ || !std::fgets(number, sizeof number, server_)) std::abort();
    const std::string display = ":" + std::to_string(std::atoi(number));
    setenv("DISPLAY", display.c_str(), true);
  }
  ~HiddenScreen() { pclose(server_); }
  HiddenScreen(const HiddenScreen&) = delete;
  HiddenScreen& operator=(const HiddenScreen&) = delete;

 private:
  FILE* server_;
};
