#include "app_update_controller.h"

#include <QJsonDocument>
#include <QJsonObject>
#include <QPointer>
#include <QUrlQuery>

#include "log.h"
#include "navigator.h"
#include "plugin_channels.h"
#include "preferences.h"
#include "route_parts.h"
#include "server_environment.h"
#include "translate.h"
#include "update_dialog_controller.h"

using namespace std::chrono_literals;

namespace {

const QString kSeenKey = QStringLiteral("app_update_seen_windows_official_v1");
constexpr auto kCacheTime = 24h;

void log(const QString& text) { appLog(QStringLiteral("[AppUpdate] ") + text); }

}  // namespace

AppUpdateController::AppUpdateController(Services services)
    : services_(services),
      client_(services.clock, {.connecting = 10s, .receiving = 15s}),
      firstCheck_(services.clock) {
  services_.plugins.listen(
      QStringLiteral("com.vantrel.desktop/update"), [this](const channel::Value& event) {
        const auto* const method = event.As<std::string>();
        if (!method) return;
        log(QStringLiteral("Received native method call: ") + QString::fromStdString(*method));
        if (*method == "checkForUpdates") spawn(checkForUpdates(true), "[AppUpdate]");
      });
}

QString AppUpdateController::latestVersion() const {
  return latest() ? QStringLiteral("v") + latest()->latestVersion : QString();
}

void AppUpdateController::checkAfterStart() {
  firstCheck_.start(3s, [this] { spawn(checkForUpdates(false), "[AppUpdate]"); });
}

void AppUpdateController::onSettingsTap() {
  if (latest()) {
    spawn(showUpdateDialog(*latest()), "[AppUpdate]");
  } else {
    spawn(checkForUpdates(true), "[AppUpdate]");
  }
}

// ---- Asking

QCoro::Task<void> AppUpdateController::checkForUpdates(bool interactive) {
  if (isChecking_) co_return;
  // Without a server there is nothing to ask. Only who asks for an answer is told.
  if (!interactive && services_.server.url({}).isEmpty()) co_return;
  const QPointer self(this);
  isChecking_ = true;
  if (interactive) services_.notices.toast(translate(QStringLiteral("Checking for updates...")));
  try {
    co_await runCheck(interactive);
  } catch (...) {
    log(QStringLiteral("Error checking for updates: ") + describe(std::current_exception()));
    if (self && interactive) {
      services_.notices.toast(translate(QStringLiteral("Check for updates failed.")));
    }
  }
  if (self) isChecking_ = false;
}

QCoro::Task<void> AppUpdateController::runCheck(bool interactive) {
  const QPointer self(this);
  const QString arch = desktopAbiArch(desktopSystem());
  const QString cacheKey = QStringLiteral("app_update_cache_v1_windows_%1_%2_%3")
                               .arg(arch, installed_.version)
                               .arg(installed_.buildNumber);
  if (!interactive && restoreCachedCheck(cacheKey)) co_return;
  const HttpAnswer answer = co_await requestCheck(arch);
  if (!self) co_return;
  if (answer.status != 200 || answer.body.isEmpty()) {
    if (interactive) {
      services_.notices.toast(translate(QStringLiteral("Check for updates failed.")));
    }
    co_return;
  }
  const AppUpdateCheckResult result = parseAppUpdateResponse(answer.json());
  applyResult(result);
  cacheCheck(cacheKey, answer.json());
  if (interactive && result.hasUpdate) {
    spawn(showUpdateDialog(result), "[AppUpdate]");
  } else if (interactive) {
    services_.notices.toast(translate(QStringLiteral("already_latest_version")));
  }
}

QFuture<HttpAnswer> AppUpdateController::requestCheck(const QString& arch) {
  QUrl url = services_.server.url(QStringLiteral("/api/v1/desktop/check"));
  log(QStringLiteral("Checking updates via %1 (Platform: windows, Ver: %2, Build: %3)")
          .arg(url.toString(), installed_.version)
          .arg(installed_.buildNumber));
  url.setQuery(
      QUrlQuery{{QStringLiteral("platform"), QStringLiteral("windows")},
                {QStringLiteral("arch"), arch},
                {QStringLiteral("version"), installed_.version},
                {QStringLiteral("version_code"), QString::number(installed_.buildNumber)}});
  return client_.send(HttpRequest::get(url));
}

void AppUpdateController::applyResult(const AppUpdateCheckResult& result) {
  storeLatest(result.hasUpdate ? std::optional(result) : std::nullopt);
  storeUnseenUpdate(result.hasUpdate &&
                    services_.preferences.text(kSeenKey) != result.releaseKey());
}

void AppUpdateController::cacheCheck(const QString& key, const QJsonValue& answer) {
  const QJsonObject entry{{QStringLiteral("checkedAt"), services_.clock.now().toMSecsSinceEpoch()},
                          {QStringLiteral("response"), answer}};
  const QByteArray text = QJsonDocument(entry).toJson(QJsonDocument::Compact);
  if (!services_.preferences.set(key, QString::fromUtf8(text))) {
    log(QStringLiteral("Unable to cache successful check: the preferences cannot be written"));
  }
}

// An answer of any age tells what there is; an old one does not spare the question.
bool AppUpdateController::restoreCachedCheck(const QString& key) {
  const QString text = services_.preferences.text(key);
  if (text.isEmpty()) return false;
  const QJsonObject entry = QJsonDocument::fromJson(text.toUtf8()).object();
  try {
    const AppUpdateCheckResult result =
        parseAppUpdateResponse(entry.value(QStringLiteral("response")));
    const QJsonValue checkedAt = entry.value(QStringLiteral("checkedAt"));
    if (!checkedAt.isDouble()) throw std::runtime_error("Invalid time");
    applyResult(result);
    const std::chrono::milliseconds age(services_.clock.now().toMSecsSinceEpoch() -
                                        checkedAt.toInteger());
    return age >= 0ms && age < kCacheTime;
  } catch (const std::exception& error) {
    log(QStringLiteral("Unable to restore cached check: ") + QString::fromUtf8(error.what()));
  }
  return false;
}

// ---- Telling

QCoro::Task<void> AppUpdateController::showUpdateDialog(AppUpdateCheckResult result) {
  if (isDialogShowing_) co_return;
  const QPointer self(this);
  isDialogShowing_ = true;
  const QFuture<QVariant> closed =
      services_.navigator.show({.name = {},
                                .page = pageUrl("shell/UpdateDialog.qml"),
                                .binding =
                                    [this, &result](Container& container, const RouteArguments&) {
                                      container.put(makeController<UpdateDialogController>(
                                          *result.package, services_.notices));
                                    },
                                .properties = controllerOf<UpdateDialogController>,
                                .transition = Navigator::Transition::Fade,
                                .kind = Navigator::Kind::Dialog});
  acknowledge(result);
  co_await closed;
  if (self) isDialogShowing_ = false;
}

void AppUpdateController::acknowledge(const AppUpdateCheckResult& result) {
  if (latest() && latest()->releaseKey() == result.releaseKey()) storeUnseenUpdate(false);
  if (!services_.preferences.set(kSeenKey, result.releaseKey())) {
    log(QStringLiteral(
        "Unable to persist acknowledged release: the preferences cannot be written"));
  }
}

#include "moc_app_update_controller.cpp"
