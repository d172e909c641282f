#pragma once

#include <QMenu>
#include <QSystemTrayIcon>
#include <functional>
#include <span>

#include "runner/engine_api.h"

// The application's icon among those of the desktop. A desktop without such a place shows none.
class TrayIcon {
 public:
  // `chosen` gets the command of a menu item, or 0 when the icon itself was clicked.
  TrayIcon(const QString& tip, std::span<const EngineMenuItem> items,
           std::function<void(int)> chosen);

 private:
  QMenu menu_;
  QSystemTrayIcon icon_;
};
