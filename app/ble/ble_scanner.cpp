#include "ble_scanner.h"

#include "log.h"

using namespace std::chrono_literals;

namespace {

constexpr auto kFreshness = 3s;
constexpr auto kLongestWait = 5s;
constexpr auto kMemory = 1min;

void log(const QString& text) { appLog(QStringLiteral("[WindowsBleAdapter]") + text); }

}  // namespace

BleScanner::BleScanner(std::shared_ptr<BlePlugin> plugin, Clock& clock)
    : plugin_(std::move(plugin)), clock_(clock) {
  QObject::connect(plugin_.get(), &BlePlugin::advertisementReceived, &listener_,
                   [this](const BleAdvertisement& heard) { onAdvertisement(heard); });
  QObject::connect(plugin_.get(), &BlePlugin::scanFailed, &listener_, [](const QString& error) {
    log(QStringLiteral(" Scan stream error: ") + error);
  });
}

Stream<AdapterScanResult> BleScanner::start() {
  endScan("replaced");
  scan_ = Scan{++lastScanId_, clock_.elapsed()};
  log(QStringLiteral(" scan=%1 requested services=[] timeoutMs=null").arg(scan_->id));
  heard_.clear();
  // From now on this scan hears for everybody.
  scansForConnections_ = false;
  for (auto& [key, wait] : std::exchange(waits_, {})) wait.complete();
  scanning_ = true;
  spawn(startNatively(scan_->id), "[WindowsBleAdapter]");
  return results_.stream();
}

QCoro::Task<void> BleScanner::startNatively(int id) {
  const auto self = shared_from_this();
  const Milliseconds start = clock_.elapsed();
  const auto startUnlessReplaced = [this, id]() -> QCoro::Task<void> {
    if (id == lastScanId_) co_await plugin_->startScan();
  };
  try {
    co_await native_.run<void>(startUnlessReplaced);
    log(QStringLiteral(" scan=%1 native start completed elapsedMs=%2")
            .arg(id)
            .arg(elapsedSince(start).count()));
  } catch (...) {
    const auto error = std::current_exception();
    log(QStringLiteral(" startScan failed: ") + describe(error));
    if (id != lastScanId_) co_return;
    endScan("startFailed");
    scanning_ = false;
    results_.fail(std::make_exception_ptr(
        AdapterException(AdapterErrorType::ScanFailed,
                         QStringLiteral("Failed to start scan: ") + describe(error), {}, error)));
  }
}

QCoro::Task<void> BleScanner::stop() {
  const auto self = shared_from_this();
  endScan("stopRequested");
  log(QStringLiteral(" Stopping scan"));
  ++lastScanId_;
  scanning_ = false;
  try {
    co_await native_.run<void>([this]() -> QCoro::Task<void> { co_await plugin_->stopScan(); });
  } catch (...) {
    log(QStringLiteral(" Stop scanning error: ") + describe(std::current_exception()));
  }
}

void BleScanner::endScan(const char* reason) {
  if (!scan_) return;
  log(QStringLiteral(" scan=%1 end=%2 elapsedMs=%3 packets=%4 devices=%5")
          .arg(scan_->id)
          .arg(QLatin1String(reason))
          .arg(elapsedSince(scan_->start).count())
          .arg(scan_->packets)
          .arg(scan_->devices.size()));
  scan_.reset();
}

bool BleScanner::wasRecentlyAdvertised(const QString& key) const {
  const auto seen = lastSeen_.find(key);
  return seen != lastSeen_.end() && elapsedSince(seen->second) < kFreshness;
}

QCoro::Task<void> BleScanner::awaitAdvertisement(QString key) {
  if (scanning_ || wasRecentlyAdvertised(key)) co_return;
  const auto self = shared_from_this();
  Deferred<void> heard = waits_[key];
  try {
    if (waitingConnections_++ == 0) co_await startForConnections();
    co_await withTimeout(clock_, kLongestWait, heard.future());
  } catch (const TimeoutError&) {
    // A silent device may still connect.
  } catch (...) {
    log(QStringLiteral(" Pre-connect warmup error for %1: %2")
            .arg(key, describe(std::current_exception())));
  }
  heard.complete();
  std::erase_if(waits_, [](const auto& wait) { return wait.second.isDone(); });
  if (--waitingConnections_ == 0) co_await stopForConnections();
}

void BleScanner::stopWaitingFor(const QString& key) {
  if (auto wait = waits_.extract(key)) wait.mapped().complete();
}

// While a known light is away, we may listen for weeks, and phones have a new address every hour.
void BleScanner::forgetPassersBy() {
  std::erase_if(lastSeen_, [this](const auto& seen) {
    const bool isGone = elapsedSince(seen.second) > kMemory;
    if (isGone) {
      rssi_.remove(seen.first);
      heard_.remove(seen.first);
    }
    return isGone;
  });
}

QCoro::Task<void> BleScanner::startForConnections() {
  co_await native_.run<void>([this]() -> QCoro::Task<void> {
    if (scanning_ || scansForConnections_) co_return;
    forgetPassersBy();
    co_await plugin_->startScan();
    scansForConnections_ = true;
  });
}

QCoro::Task<void> BleScanner::stopForConnections() {
  if (!std::exchange(scansForConnections_, false) || scanning_) co_return;
  try {
    co_await native_.run<void>([this]() -> QCoro::Task<void> {
      if (!scanning_) co_await plugin_->stopScan();
    });
  } catch (...) {
    log(QStringLiteral(" Pre-connect warmup stopScan error: ") +
        describe(std::current_exception()));
  }
}

void BleScanner::onAdvertisement(const BleAdvertisement& advertisement) {
  const QString key = bleDeviceKey(advertisement.deviceId);
  record(key, advertisement);
  if (!scan_) return;
  if (scan_->packets++ == 0) {
    log(QStringLiteral(" scan=%1 first advertisement elapsedMs=%2")
            .arg(scan_->id)
            .arg(elapsedSince(scan_->start).count()));
  }
  scan_->devices.insert(key);
  results_.send(resultOf(key, advertisement));
}

void BleScanner::record(const QString& key, const BleAdvertisement& advertisement) {
  lastSeen_[key] = clock_.elapsed();
  stopWaitingFor(key);
  if (advertisement.rssi) rssi_[key] = *advertisement.rssi;
  Heard& heard = heard_[key];
  // Some advertisements carry a shortened name.
  const QString& name = advertisement.name.isEmpty() ? advertisement.localName : advertisement.name;
  if (!name.isEmpty() && name.size() >= heard.name.size()) heard.name = name;
  heard.serviceData.insert(advertisement.serviceData);
}

AdapterScanResult BleScanner::resultOf(const QString& key,
                                       const BleAdvertisement& advertisement) const {
  const Heard heard = heard_.value(key);
  const auto nameFrom = [&heard](const QString& own) -> std::optional<QString> {
    const QString& name = own.isEmpty() ? heard.name : own;
    return name.isEmpty() ? std::nullopt : std::optional(name);
  };
  return {.id = advertisement.deviceId,
          .name = heard.name,
          .rssi = rssi_.value(key, AdapterScanResult().rssi),
          .serviceData = heard.serviceData,
          .localName = nameFrom(advertisement.localName),
          .advName = nameFrom(advertisement.name),
          .pairable = advertisement.pairable};
}

BleScanner::Milliseconds BleScanner::elapsedSince(Milliseconds start) const {
  return clock_.elapsed() - start;
}
