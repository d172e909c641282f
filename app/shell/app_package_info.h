#pragma once

#include <QString>

// Which program this is. It comes from the project's version.
struct AppPackageInfo {
  QString version;
  int buildNumber = 0;

  QString toString() const { return QStringLiteral("v%1 (%2)").arg(version).arg(buildNumber); }
};

AppPackageInfo appPackageInfo();
