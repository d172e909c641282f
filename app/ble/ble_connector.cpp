#include "ble_connector.h"

#include "log.h"

using namespace std::chrono_literals;

namespace {

constexpr auto kShortestConnect = 15s;
constexpr auto kPatienceWithDisconnect = 2s;
constexpr auto kCleanUpLimit = 4s;

void log(const QString& text) { appLog(QStringLiteral("[WindowsBleAdapter]") + text); }

AdapterConnectionStateUpdate update(const QString& deviceId, AdapterConnectionState state,
                                    const QString& error = {}) {
  return {normalizeBleDeviceId(deviceId), state, error};
}

bool isTimeout(const Failure& failure) {
  return failure.as<TimeoutError>() || isTimeoutFailureText(failure.text());
}

}  // namespace

BleConnector::BleConnector(std::shared_ptr<BlePlugin> plugin, std::shared_ptr<BleScanner> scanner,
                           Clock& clock)
    : plugin_(std::move(plugin)), scanner_(std::move(scanner)), clock_(clock) {
  QObject::connect(plugin_.get(), &BlePlugin::connectionChanged, &listener_,
                   [this](const QString& deviceId, bool connected, const QString& error) {
                     onConnectionChanged(deviceId, connected, error);
                   });
}

Stream<AdapterConnectionStateUpdate> BleConnector::connect(const QString& deviceId,
                                                           Milliseconds limit) {
  log(QStringLiteral(" Connecting to device: ") + deviceId);
  if (const auto link = linkOf(deviceId)) {
    log(QStringLiteral(" Reusing connection controller for: ") + deviceId);
    return link->updates.stream();
  }
  const auto link = std::make_shared<Link>();
  links_[bleDeviceKey(deviceId)] = link;
  link->updates.send(update(deviceId, AdapterConnectionState::Connecting));
  spawn(run(link, normalizeBleDeviceId(deviceId), limit), "[WindowsBleAdapter]");
  return link->updates.stream();
}

// Whenever somebody disconnects meanwhile, the link is no longer the device's own, and the rest of
// this is left undone.
QCoro::Task<void> BleConnector::run(std::shared_ptr<Link> link, QString deviceId,
                                    Milliseconds limit) {
  const auto self = shared_from_this();
  const auto disconnect = disconnects_.find(bleDeviceKey(deviceId));
  if (disconnect != disconnects_.end()) {
    co_await failureOf(withTimeout(clock_, kPatienceWithDisconnect, disconnect->second));
  }
  auto failure = co_await tryOnce(link, deviceId, limit);
  const bool retries = failure && isTimeout(failure) && co_await cleanUpTimedOut(link, deviceId);
  if (retries) {
    log(QStringLiteral(" Retrying timed-out connection device=") + deviceId);
    failure = co_await tryOnce(link, deviceId, limit);
  }
  if (failure && isCurrent(deviceId, link)) end(deviceId, failure.text());
}

// Answers what went wrong.
QCoro::Task<Failure> BleConnector::tryOnce(std::shared_ptr<Link> link, QString deviceId,
                                           Milliseconds limit) {
  const QString key = bleDeviceKey(deviceId);
  if (!isCurrent(deviceId, link)) co_return Failure{};
  link->followsPlugin = true;
  const Milliseconds start = clock_.elapsed();
  co_await scanner_->awaitAdvertisement(key);
  if (!isCurrent(deviceId, link)) co_return Failure{};

  const Milliseconds nativeStart = clock_.elapsed();
  const Milliseconds nativeLimit = std::max<Milliseconds>(limit, kShortestConnect);
  log(QStringLiteral(" native connect start device=%1 warmupMs=%2 timeoutMs=%3 scanning=%4 "
                     "targetAdvertised=%5")
          .arg(deviceId)
          .arg((nativeStart - start).count())
          .arg(nativeLimit.count())
          .arg(scanner_->isScanning())
          .arg(scanner_->wasRecentlyAdvertised(key)));
  const auto failure = co_await failureOf(plugin_->connectDevice(deviceId, nativeLimit));
  log(QStringLiteral(" native connect %1 device=%2 elapsedMs=%3%4")
          .arg(failure ? QStringLiteral("failed") : QStringLiteral("completed"), deviceId)
          .arg((clock_.elapsed() - nativeStart).count())
          .arg(failure ? QStringLiteral(": ") + failure.text() : QString()));
  if (failure) scanner_->forgetLastSeen(key);
  co_return failure;
}

// Without this, the system may go on connecting by itself.
QCoro::Task<bool> BleConnector::cleanUpTimedOut(std::shared_ptr<Link> link, QString deviceId) {
  if (!isCurrent(deviceId, link)) co_return false;
  log(QStringLiteral(" Retiring timed-out connection device=") + deviceId);
  link->followsPlugin = false;
  const auto failure = co_await failureOf(withTimeout(
      clock_, kCleanUpLimit, plugin_->disconnectDevice(deviceId, kPatienceWithDisconnect)));
  if (failure) log(QStringLiteral(" Retry cleanup failed: ") + failure.text());
  co_return !failure && isCurrent(deviceId, link);
}

QCoro::Task<void> BleConnector::disconnect(QString deviceId) {
  const auto self = shared_from_this();
  log(QStringLiteral(" Disconnecting device: ") + deviceId);
  const QString key = bleDeviceKey(deviceId);
  scanner_->stopWaitingFor(key);
  end(deviceId, {});
  const QFuture<void> done = toFuture(disconnectNatively(deviceId, disconnects_[key]));
  disconnects_[key] = done;
  co_await done;
}

QCoro::Task<void> BleConnector::disconnectNatively(QString deviceId, QFuture<void> before) {
  const auto self = shared_from_this();
  co_await failureOf(before);
  const QString id = normalizeBleDeviceId(deviceId);
  const auto failure = co_await failureOf(
      withTimeout(clock_, kPatienceWithDisconnect, plugin_->disconnectDevice(id)));
  if (!failure) co_return;
  log(isTimeout(failure) ? QStringLiteral(" Disconnect timed out for ") + id
                         : QStringLiteral(" Disconnect error: ") + failure.text());
}

void BleConnector::onConnectionChanged(const QString& deviceId, bool connected,
                                       const QString& error) {
  const auto link = linkOf(deviceId);
  if (!link || !link->followsPlugin) return;
  if (!connected) return end(deviceId, error);
  // Told twice, it would throw a light that has let us in back to the door.
  if (std::exchange(link->isConnected, true)) return;
  link->updates.send(update(deviceId, AdapterConnectionState::Connected));
}

void BleConnector::end(const QString& deviceId, const QString& error) {
  const QString key = bleDeviceKey(deviceId);
  const auto link = links_.extract(key);
  linkEnded_(key);
  if (!link) return;
  link.mapped()->updates.send(update(deviceId, AdapterConnectionState::Disconnected, error));
  link.mapped()->updates.close();
}

std::shared_ptr<BleConnector::Link> BleConnector::linkOf(const QString& deviceId) const {
  const auto link = links_.find(bleDeviceKey(deviceId));
  return link == links_.end() ? nullptr : link->second;
}

bool BleConnector::isCurrent(const QString& deviceId, const std::shared_ptr<Link>& link) const {
  return linkOf(deviceId) == link;
}
