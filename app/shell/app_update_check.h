#pragma once

#include <QJsonValue>
#include <QString>
#include <QUrl>
#include <optional>

// A newer program, as the vendor's server describes it.
struct AppUpdatePackage {
  QString platform;
  QString channel;
  QString version;
  QString fileUrl;
  QString changelog;

  bool operator==(const AppUpdatePackage&) const = default;
};

struct AppUpdateCheckResult {
  bool hasUpdate = false;
  QString latestVersion;
  int latestVersionCode = 0;
  std::optional<AppUpdatePackage> package;

  // Of one release: "3.6.0+39".
  QString releaseKey() const;
  bool operator==(const AppUpdateCheckResult&) const = default;
};

// Throws std::runtime_error for an answer that is not as agreed with the server.
AppUpdateCheckResult parseAppUpdateResponse(const QJsonValue& answer);

// The processor as the server calls it, of a text as "windows_x64". Throws std::runtime_error for
// one that we make no program for.
QString desktopAbiArch(const QString& system);
// That text for this computer. The programs for Windows are all that the server has.
QString desktopSystem();

// Leads a person's browser there. False for what is no web address, and when there is no browser.
bool openDownloadUrl(const QUrl& url);
