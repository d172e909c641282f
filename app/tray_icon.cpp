/*
 * Puts an icon into the desktop's tray with a context menu, and reports menu choices and clicks
 * through one callback.
 */
#include "tray_icon.h"

#include <QGuiApplication>

TrayIcon::TrayIcon(const QString& tip, std::span<const EngineMenuItem> items,
                   std::function<void(int)> chosen)
    : icon_(QGuiApplication::windowIcon()) {
  for (const EngineMenuItem& item : items) {
    menu_.addAction(QString::fromUtf8(item.text), [chosen, id = item.command] { chosen(id); });
  }
  // Other reasons, such as the opening of the context menu, don't send 0.
  QObject::connect(&icon_, &QSystemTrayIcon::activated,
                   [chosen](QSystemTrayIcon::ActivationReason reason) {
                     if (reason == QSystemTrayIcon::Trigger) chosen(0);
                   });
  icon_.setToolTip(tip);
  icon_.setContextMenu(&menu_);
  icon_.show();
}
