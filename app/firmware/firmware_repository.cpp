/*
 * Holds the firmware lists in memory, with a copy on disk for each server environment. Requests to
 * the server go through fetchOtaLists(), which gathers the answers, merges them into lists_, notes
 * the time for each model, writes the file and emits changed(). A change of environment empties
 * this state and raises generation_, by which a fetch still under way sees that its answers are
 * stale. The coroutines look at a QPointer after waiting, since the repository may be gone by
 * then.
 */
#include "firmware_repository.h"

#include <QFile>
#include <QJsonDocument>
#include <QJsonObject>
#include <QPointer>
#include <QUrlQuery>

#include "device_manager.h"
#include "log.h"
#include "server_environment.h"
#include "translation_store.h"
#include "whole_file.h"

using namespace std::chrono_literals;

namespace {

// Serves twice: as the age at which a single model is asked for again in production, and as the
// least time between refreshes when the window comes back.
constexpr auto kRefreshInterval = 15min;

void log(const QString& text) { appLog(QStringLiteral("[FirmwareRepository] ") + text); }

// The system's language and country, whatever language the application speaks.
QByteArray systemLanguage() {
  // Gives the form that Accept-Language expects, such as "en-US" from the language "en" and the
  // country "US".
  const LocaleCode locale = systemLocale().canonical();
  return (locale.language + u'-' + locale.country).toLatin1();
}

}  // namespace

FirmwareRepository::FirmwareRepository(Services services)
    : services_(std::move(services)),
      client_(services_.clock, {},
              {{"User-Agent", "Mozilla/5.0 vantrel App"},
               {"Accept", "*/*"},
               {"Connection", "keep-alive"}}),
      firstRefresh_(services_.clock) {
  connect(&services_.server, &ServerEnvironment::environmentVersionChanged, this,
          &FirmwareRepository::onEnvironmentChanged);
}

// Loading from the file comes before the timer, so lists from an earlier run are on offer before
// the first request goes out.
void FirmwareRepository::start() {
  log(QStringLiteral("_initFirmwareList"));
  deleteLegacyCaches();
  loadCachedFirmwareList();
  firstRefresh_.start(500ms, [this] {
    spawn(refreshUpdateListInfo(QStringLiteral("startup")), "[FirmwareRepository]");
  });
}

// ---- When to ask

QCoro::Task<void> FirmwareRepository::refreshUpdateListInfo(QString reason) {
  const QPointer self(this);
  log(QStringLiteral("refreshUpdateListInfo reason=") + reason);
  const QStringList models = services_.devices.getAllModelNumbers();
  if (models.isEmpty()) {
    log(QStringLiteral("refreshUpdateListInfo: no model numbers"));
    // Leaves lastRefresh_ as it was: nothing was asked, so the next resume may try at once.
    co_return;
  }
  // Forced, so the age of single models does not count here. The result is not looked at:
  // lastRefresh_ tells when a refresh ended, not that every model was answered.
  co_await ensureOtaLists(models, true);
  if (self) lastRefresh_ = services_.clock.elapsed();
}

void FirmwareRepository::onAppResumed() {
  // The 0ms only makes the subtraction possible when there was no refresh yet; the condition below
  // tests for that itself. With a refresh at minute 10, a resume at minute 22 is skipped (12 <
  // 15), and one at minute 25 asks again.
  const auto age = services_.clock.elapsed() - lastRefresh_.value_or(0ms);
  if (lastRefresh_ && age < kRefreshInterval) {
    log(QStringLiteral("skip foreground refresh: last network refresh %1min ago")
            .arg(std::chrono::floor<std::chrono::minutes>(age).count()));
    return;
  }
  spawn(refreshUpdateListInfo(QStringLiteral("foreground-resume")), "[FirmwareRepository]");
}

void FirmwareRepository::onEnvironmentChanged() {
  log(QStringLiteral("environment changed (test=%1), resetting OTA state")
          .arg(QVariant(services_.server.isTest()).toString()));
  // Has to come before the loading, which passes over models that are already known: lists of the
  // former server would otherwise win over those in the file.
  resetState();
  loadCachedFirmwareList();
  spawn(refreshUpdateListInfo(QStringLiteral("env-switch")), "[FirmwareRepository]");
}

void FirmwareRepository::resetState() {
  ++generation_;
  lists_ = {};
  fetchedAt_.clear();
  // Otherwise a request for the same model would join one that was sent to the former server.
  inFlight_.clear();
  lastRefresh_.reset();
  emit changed();
}

// A model needs both a list and a time. One that came from the file has no time, so it is offered
// but still asked for.
bool FirmwareRepository::wasFetchedLately(const QString& model) const {
  const auto fetchedAt = fetchedAt_.constFind(model);
  if (!lists_.find(model) || fetchedAt == fetchedAt_.constEnd()) return false;
  const std::chrono::seconds interval = services_.server.isTest() ? 5s : kRefreshInterval;
  const auto age = services_.clock.elapsed() - *fetchedAt;
  // An age equal to the interval is already too old: in production 899 s skips the network, 900 s
  // does not.
  if (age >= interval) return false;
  log(QStringLiteral("skip network for %1 (fetched %2s ago, interval=%3s)")
          .arg(model)
          .arg(std::chrono::floor<std::chrono::seconds>(age).count())
          .arg(interval.count()));
  return true;
}

// ---- Asking

QCoro::Task<bool> FirmwareRepository::ensureOtaLists(QStringList models, bool force) {
  // Without a server there is nothing to ask. Only who asks for an answer is told.
  if (services_.server.url({}).isEmpty()) co_return !force;
  // Blank and repeated names are dropped after trimming: " A1", "A1" and "" leave one request, for
  // "A1".
  QStringList wanted;
  for (const QString& each : models) {
    const QString model = each.trimmed();
    const bool isNew = !model.isEmpty() && !wanted.contains(model);
    if (isNew && (force || !wasFetchedLately(model))) wanted << model;
  }
  // With nothing wanted no request is made and the answer is true: lists fetched lately count as
  // success.
  const QStringList failed = co_await fetchOtaLists(wanted);
  co_return failed.isEmpty();
}

QCoro::Task<std::optional<OtaFirmwareList>> FirmwareRepository::getOtaList(QString model,
                                                                           bool refresh) {
  const QPointer self(this);
  if (model.isEmpty()) co_return std::nullopt;
  const QStringList one = {model};
  // Goes past the age check of ensureOtaLists(): any known list will do, however old, unless a
  // refresh is demanded.
  if (refresh || !lists_.find(model)) co_await fetchOtaLists(one);
  // Looked up only after the wait, as the lists may have changed meanwhile. The caller gets a
  // copy, which later changes cannot touch.
  const OtaFirmwareList* const list = self ? lists_.find(model) : nullptr;
  if (!list) co_return std::nullopt;
  co_return *list;
}

// Answers with those that failed.
QCoro::Task<QStringList> FirmwareRepository::fetchOtaLists(QStringList models) {
  const QPointer self(this);
  const int generation = generation_;
  // Gathered apart from lists_, so a batch causes one write and one changed(), and nothing of it
  // is stored if the environment changes halfway.
  FirmwareLists results;
  QStringList failed;
  for (const QString& model : models) {
    const QFuture<FirmwareLists> request = requestOtaList(model);
    // A model that fails is noted and the loop goes on, so the others still get their lists. An
    // answer that no longer fits into the results counts as a failure too.
    try {
      const FirmwareLists lists = co_await request;
      if (!results.put(lists)) throw std::runtime_error("Too many firmware models");
    } catch (...) {
      failed << model;
      log(QStringLiteral("fetch OTA for %1 failed: %2")
              .arg(model, describe(std::current_exception())));
    }
    if (!self) co_return QStringList();
    // Checked after failures as well as answers. What was gathered before is thrown away with the
    // rest, and no model is reported as failed.
    if (generation != generation_) {
      log(QStringLiteral("discard OTA response for %1: environment changed in flight")
              .arg(models.join(QStringLiteral(", "))));
      co_return QStringList();
    }
  }
  if (!results.isEmpty()) {
    if (!lists_.put(results)) lists_ = results;  // With the old ones they would be too many.
    // Only models in the answers get a time. One that failed keeps its old time or none.
    for (const QString& model : results.models()) fetchedAt_[model] = services_.clock.elapsed();
    persistCache();
    emit changed();
  }
  co_return failed;
}

// Several may ask for one model at a time: the server is asked once.
QFuture<FirmwareLists> FirmwareRepository::requestOtaList(const QString& model) {
  const auto pending = inFlight_.constFind(model);
  // Finished requests stay in the hash until the next one for that model replaces them, so being
  // present is not enough: joining one would hand out an old answer.
  if (pending != inFlight_.constEnd() && !pending->isFinished()) {
    log(QStringLiteral("join in-flight OTA request for ") + model);
    return *pending;
  }
  return *inFlight_.insert(model, toFuture(fetchOtaResponse(model)));
}

QCoro::Task<FirmwareLists> FirmwareRepository::fetchOtaResponse(QString model) {
  QUrl url = services_.server.url(QStringLiteral("/api/v1/ota/check"));
  log(QStringLiteral("Request OTA for model: %1. URL: %2").arg(model, url.toString()));
  QUrlQuery query;
  // Encoded beforehand because QUrlQuery leaves a plus sign as it is, which many servers read as a
  // space: "A+1" goes out as "A%2B1".
  query.addQueryItem(QStringLiteral("model"), QString::fromLatin1(QUrl::toPercentEncoding(model)));
  url.setQuery(query);
  HttpRequest request = HttpRequest::get(url);
  request.headers << std::pair("Accept-Language", systemLanguage());
  const HttpAnswer answer = co_await client_.send(request);
  log(QStringLiteral("OTA Response Status: %1").arg(answer.status));
  log(QStringLiteral("OTA Response Data: ") + QString::fromUtf8(answer.body));
  if (answer.status != 200) {
    // Reaches fetchOtaLists() through the future, where the model is counted as failed.
    throw std::runtime_error("OTA check returned " + std::to_string(answer.status));
  }
  co_return parseOtaResponse(answer.json(), model);
}

// ---- The file

QString FirmwareRepository::cacheFileName() const {
  return services_.server.isTest() ? QStringLiteral("ota_lists_cache_v4_test.json")
                                   : QStringLiteral("ota_lists_cache_v4_prod.json");
}

// What the server has said in this run is newer than the file.
void FirmwareRepository::loadCachedFirmwareList() try {
  const QString name = cacheFileName();
  // Before the look at the file, which may only come into being here.
  services_.migrate(name);
  QFile file(services_.dataFolder().filePath(name));
  if (!file.exists()) return log(QStringLiteral("loadCachedFirmwareList: %1 not found").arg(name));
  if (!file.open(QIODevice::ReadOnly)) {
    throw std::runtime_error(file.errorString().toStdString());
  }
  const QJsonDocument document = QJsonDocument::fromJson(file.readAll());
  const QJsonObject entries = document.object();
  // Damaged JSON gives a null document, which is no object. The number of entries is checked
  // before any is parsed.
  if (!document.isObject() || entries.size() > FirmwareLists::kMostModels) {
    return log(QStringLiteral("loadCachedFirmwareList: invalid cache format"));
  }
  for (auto entry = entries.begin(); entry != entries.end(); ++entry) {
    if (!entry.value().isObject() || lists_.find(entry.key())) continue;
    lists_.put(entry.key(), parseFirmwareList(*entry, entry.key()));
  }
  log(QStringLiteral("loadCachedFirmwareList: loaded %1 models").arg(lists_.size()));
  emit changed();
} catch (const std::exception& error) {
  log(QStringLiteral("Failed to load OTA cache: ") + QString::fromUtf8(error.what()));
}

// A failed write is only logged: the lists in memory stay in use, and the next successful fetch
// writes them all again.
void FirmwareRepository::persistCache() try {
  QString problem;
  if (writeWholeFile(services_.dataFolder().filePath(cacheFileName()), lists_.toJson(), &problem)) {
    log(QStringLiteral("_persistCache: saved %1 models").arg(lists_.size()));
  } else {
    log(QStringLiteral("_persistCache failed: ") + problem);
  }
} catch (const std::exception& error) {
  log(QStringLiteral("_persistCache failed: ") + QString::fromUtf8(error.what()));
}

void FirmwareRepository::deleteLegacyCaches() try {
  for (const char* name :
       {"ota_lists_cache_v3.json", "firmware_cache_v3.json", "firmware_cache_v2.json"}) {
    QFile file(services_.dataFolder().filePath(QLatin1String(name)));
    if (!file.exists()) continue;
    // Ends the loop, so the names after it stay until the next start tries again.
    if (!file.remove()) throw std::runtime_error(file.errorString().toStdString());
    log(QStringLiteral("deleted legacy cache ") + QLatin1String(name));
  }
} catch (const std::exception& error) {
  log(QStringLiteral("delete legacy cache failed: ") + QString::fromUtf8(error.what()));
}

#include "moc_firmware_repository.cpp"
