#pragma once

#include "app_package_info.h"
#include "app_update_check.h"
#include "http_client.h"
#include "notices.h"
#include "observable.h"
#include "tasks.h"

class Navigator;
class PluginChannels;
class Preferences;
class ServerEnvironment;

// Asks the vendor's server whether there is a newer program, and leads people to it.
class AppUpdateController : public QObject {
  Q_OBJECT
  // The newer program that is known, if any.
  OBSERVABLE(AppUpdateController, std::optional<AppUpdateCheckResult>, latest, storeLatest)
  // The person has not been shown it yet.
  OBSERVABLE(AppUpdateController, bool, hasUnseenUpdate, storeUnseenUpdate, false)
  // "v3.6.0", empty when there is no newer one.
  Q_PROPERTY(QString latestVersion READ latestVersion NOTIFY latestChanged)
  Q_PROPERTY(QString installedVersion READ installedVersion CONSTANT)

 public:
  struct Services {
    Clock& clock;
    Preferences& preferences;
    ServerEnvironment& server;
    Navigator& navigator;
    Notices& notices;
    PluginChannels& plugins;
  };
  explicit AppUpdateController(Services services);

  QString latestVersion() const;
  QString installedVersion() const { return installed_.toString(); }

  // In a moment, and without a word.
  void checkAfterStart();
  // Who asks gets an answer in any case; else one of the last 24 hours will do.
  QCoro::Task<void> checkForUpdates(bool interactive);
  // Shows what is known, or else asks.
  Q_INVOKABLE void onSettingsTap();

 private:
  QCoro::Task<void> runCheck(bool interactive);
  QFuture<HttpAnswer> requestCheck(const QString& arch);
  void applyResult(const AppUpdateCheckResult& result);
  void cacheCheck(const QString& key, const QJsonValue& answer);
  bool restoreCachedCheck(const QString& key);
  QCoro::Task<void> showUpdateDialog(AppUpdateCheckResult result);
  void acknowledge(const AppUpdateCheckResult& result);

  const Services services_;
  const AppPackageInfo installed_ = appPackageInfo();
  HttpClient client_;
  Timer firstCheck_;
  bool isChecking_ = false;
  bool isDialogShowing_ = false;
};
