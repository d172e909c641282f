#include "system_settings.h"

#include <QProcess>
#include <QStandardPaths>

#ifdef Q_OS_WIN
#include <qt_windows.h>
#endif

bool openSystemSettings(SystemSettingsPage page) {
#ifdef Q_OS_WIN
  const QString names[] = {QStringLiteral("bluetooth"), QStringLiteral("privacy-bluetooth"),
                           QStringLiteral("privacy-location")};
  // Its bare name could be that of a file in the folder that this program was started in.
  wchar_t system[MAX_PATH] = {};
  GetSystemWindowsDirectoryW(system, MAX_PATH);
  return QProcess::startDetached(QString::fromWCharArray(system) + QStringLiteral("\\explorer.exe"),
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
