/*
 * Sends a firmware package to one light over Bluetooth. startSecureDfuSession() makes a session,
 * registers it under the device key, and lets it connect, look for the DFU service, subscribe to
 * the control characteristic and run a DfuTransfer. The session stays registered until its link
 * has been dealt with, so a second start for the same light is refused meanwhile. Cancelling only
 * sets a flag that the transfer asks for. For a protocol switch without a confirmed end, run()
 * goes back to the light to see whether it still waits.
 */
#include "windows_dfu_service.h"

#include "log.h"

using namespace std::chrono_literals;

namespace {

constexpr auto kStepLimit = 15s;
// Longer than the 15 s given to the adapter, so that the adapter can report its own error before
// this limit cuts in.
constexpr auto kConnectLimit = 25s;
// A system may still know the services that the light had before.
constexpr int kLooks = 3;

// Both characteristics are needed: one that can be written and notifies, and one that can be
// written without response. The same service may be listed twice, so the search goes on after a
// match that lacks them.
bool takesFirmware(const QList<BleService>& services) {
  const auto has = [&services](const QString& uuid, auto can) {
    for (const BleService& service : services) {
      if (service.uuid.compare(dfu_gatt::kService, Qt::CaseInsensitive) != 0) continue;
      for (const BleCharacteristic& found : service.characteristics) {
        if (found.uuid.compare(uuid, Qt::CaseInsensitive) == 0 && can(found)) return true;
      }
    }
    return false;
  };
  return has(dfu_gatt::kControl, [](const auto& found) { return found.write && found.notify; }) &&
         has(dfu_gatt::kPacket, [](const auto& found) { return found.writeWithoutResponse; });
}

}  // namespace

// One update of one light. It stays until its last step has ended.
struct WindowsDfuService::DfuSession {
  const QString deviceId;
  const DfuPackage package;
  const DfuTransferListener listener;
  const bool isProtocolSwitch;
  const std::shared_ptr<BlePlugin> plugin;
  const std::shared_ptr<BleAdapter> adapter;
  Clock& clock;
  bool isCancelled = false;
  // Set once the light is ready for the transfer. From then on the link is closed at the end,
  // whoever opened it.
  bool isStarted = false;

  QCoro::Task<void> run();
  QCoro::Task<bool> transfer();
  QCoro::Task<void> reachBootLoader();
  QCoro::Task<void> connect();
};

QCoro::Task<void> WindowsDfuService::startSecureDfuSession(QString deviceId, DfuPackage package,
                                                           DfuTransferListener listener,
                                                           bool isProtocolSwitch) {
  const auto self = shared_from_this();
  const QString key = bleDeviceKey(deviceId);
  if (sessions_.contains(key)) throw DfuError(QStringLiteral("DFU already active"));
  const std::shared_ptr<BleAdapter> adapter = adapters_.create();
  const std::shared_ptr<DfuSession> session(
      new DfuSession{normalizeBleDeviceId(deviceId), std::move(package), std::move(listener),
                     isProtocolSwitch, adapters_.plugin(), adapter, clock_});
  sessions_[key] = session;

  const bool hadLink = adapter->isConnected(deviceId);
  const Failure failure = co_await failureOf(session->run());
  // A link that was there before is not closed here if the transfer never started.
  if (!hadLink || session->isStarted) co_await adapter->disconnectDevice(deviceId);
  // Comes after the disconnect, so that a new session cannot connect while this one is still
  // closing the link.
  sessions_.erase(key);
  if (!failure) co_return;
  appLog(QStringLiteral("[WindowsDfuService] ") + failure.text());
  // Once cancelled, any failure counts as the cancellation, whatever error the broken-off step
  // gave.
  if (session->isCancelled) throw DfuCancelled();
  std::rethrow_exception(failure.error);
}

void WindowsDfuService::abortSecureDfuSession(const QString& deviceId) {
  const auto session = sessions_.find(bleDeviceKey(deviceId));
  // Nothing is interrupted here: the session ends when its running step does or when the transfer
  // next looks at the flag. An id without a session is ignored.
  if (session != sessions_.end()) session->second->isCancelled = true;
}

QCoro::Task<void> WindowsDfuService::DfuSession::run() {
  listener.onConnecting();
  const bool isConfirmed = co_await transfer();
  if (isConfirmed || !isProtocolSwitch) co_return;
  // Nobody will ask a light of another kind what became of it. If it still waits, then only the
  // last step got lost.
  co_await adapter->disconnectDevice(deviceId);
  // Here a missing DFU service is good news: the light has left its boot loader. Any other failure
  // is passed on.
  const Failure failure = co_await failureOf(transfer());
  if (failure && !failure.as<DfuServiceMissing>()) std::rethrow_exception(failure.error);
}

// Gives whether the end was confirmed; run() needs that for a protocol switch. Notifications are
// switched on before the transfer begins, so that no answer of the light is missed.
QCoro::Task<bool> WindowsDfuService::DfuSession::transfer() {
  co_await reachBootLoader();
  const AdapterQualifiedCharacteristic control{deviceId, dfu_gatt::kService, dfu_gatt::kControl};
  co_await plugin->subscribe(control, BleSubscription::Notifications, kStepLimit);
  const int mtu = co_await adapter->getMtu(deviceId);

  listener.onTransferStarting();
  isStarted = true;
  const DfuTransfer::Options options{.deviceId = deviceId,
                                     .mtu = mtu,
                                     .isProtocolSwitch = isProtocolSwitch,
                                     .onProgress = listener.onProgress,
                                     .isCancelled = [this] { return isCancelled; }};
  DfuTransfer transfer(*plugin, clock, package, options);
  // Awaited here instead of handing the task on, because the transfer is a local object and must
  // outlive its run.
  co_return co_await transfer.run();
}

// Up to three looks, each on a new link after the first, to get past an outdated list of services.
// Only a list without the DFU service leads to another look; an error in connecting or discovering
// ends it at once.
QCoro::Task<void> WindowsDfuService::DfuSession::reachBootLoader() {
  for (int look = 1; look <= kLooks; ++look) {
    if (look > 1) co_await adapter->disconnectDevice(deviceId);
    co_await connect();
    const QList<BleService> services = co_await plugin->discoverServices(deviceId, kStepLimit);
    if (takesFirmware(services)) co_return;
  }
  throw DfuServiceMissing();
}

QCoro::Task<void> WindowsDfuService::DfuSession::connect() {
  using Update = AdapterConnectionStateUpdate;
  Deferred<Update> settled;
  const auto onUpdate = [settled](const Update& update) mutable {
    // Updates on the way, which are not settled yet, are skipped; the first settled one, good or
    // bad, ends the wait.
    if (update.isSettled()) settled.complete(update);
  };
  const Subscription watch = adapter->connectToDevice(deviceId, kStepLimit).listen(onUpdate);
  const Update update =
      co_await withTimeout(clock, kConnectLimit, settled.future(), "DFU connection failed");
  if (update.state == AdapterConnectionState::Connected) co_return;
  throw DfuError(update.errorText.isEmpty() ? QStringLiteral("DFU connection failed")
                                            : update.errorText);
}
