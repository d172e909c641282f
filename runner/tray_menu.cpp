#include "tray_menu.h"

std::array<EngineMenuItem, 2> TrayMenu(bool chinese) {
  return {{
      {kOpenWindow, chinese ? "打开 vantrel" : "Open vantrel"},
      {kExit, chinese ? "退出" : "Exit"},
  }};
}
