/*
 * Decides from the build number in a version text whether the screen can be captured, and composes
 * that text. The pattern relies on the word "Build" and a space before the digits, so both
 * functions must change together.
 */
#include "desktop_permission.h"

#include <QRegularExpression>
#include <QSysInfo>

CapturePermissionStatus capturePermissionOf(const QString& systemVersion) {
  static const QRegularExpression kBuild(QStringLiteral("Build (\\d+)"));
  constexpr int kLastWithout = 18361;
  const auto build = kBuild.match(systemVersion);
  const bool isOld = build.hasMatch() && build.captured(1).toInt() <= kLastWithout;
  return isOld ? CapturePermissionStatus::Denied : CapturePermissionStatus::Granted;
}

QString systemVersionText() {
  const QString name = QSysInfo::prettyProductName();
  if (QSysInfo::productType() != QStringLiteral("windows")) return name;
  // "10.0.19045"; Qt's own texts leave the last part out.
  return name + QStringLiteral(" Build ") +
         QSysInfo::kernelVersion().section(QLatin1Char('.'), 2, 2);
}
