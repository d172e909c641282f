#include "system_settings.h"

#include <QProcess>
#include <QStandardPaths>

bool openSystemSettings(SystemSettingsPage page) {
#ifdef Q_OS_WIN
  const QString names[] = {QStringLiteral("bluetooth"), QStringLiteral("privacy-bluetooth"),
                           QStringLiteral("privacy-location")};
  return QProcess::startDetached(QStringLiteral("explorer.exe"),
                                 {QStringLiteral("ms-settings:") + names[int(page)]});
#else
  // Each desktop has its own, and none asks programs before they use Bluetooth.
  Q_UNUSED(page)
  const std::pair<QString, QStringList> programs[] = {
      {QStringLiteral("gnome-control-center"), {QStringLiteral("bluetooth")}},
      {QStringLiteral("systemsettings"), {QStringLiteral("kcm_bluetooth")}},
      {QStringLiteral("systemsettings5"), {QStringLiteral("kcm_bluetooth")}},
      {QStringLiteral("blueman-manager"), {}},
  };
  for (const auto& [program, arguments] : programs) {
    if (!QStandardPaths::findExecutable(program).isEmpty()) {
      return QProcess::startDetached(program, arguments);
    }
  }
  return false;
#endif
}
