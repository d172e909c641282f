#include "reconnect_scheduler.h"

#include <QPointer>
#include <algorithm>

#include "ble_adapter.h"
#include "log.h"
#include "reconnect_attempt.h"

using namespace std::chrono_literals;

namespace {

constexpr auto kInterval = 2s;

void log(const QString& text) { appLog(QStringLiteral("[ReconnectScheduler] ") + text); }

QCoro::Task<void> allEnded(QList<QFuture<void>> attempts) {
  for (const QFuture<void>& attempt : attempts) co_await attempt;
}

}  // namespace

ReconnectScheduler::ReconnectScheduler(DeviceManager& devices, DeviceStatusService& status,
                                       LightServices& services)
    : devices_(devices),
      status_(status),
      services_(services),
      ticking_(services.clock),
      evaluation_([this] { evaluate(); }) {
  connect(&devices, &DeviceManager::reconnectDemandChanged, this,
          [this] { evaluation_.request(); });
}

void ReconnectScheduler::onFirstFrameDisplayed() {
  hasFirstFrame_ = true;
  appLog(QStringLiteral("[FastReconnectMetrics] scheduler firstFrame displayed"));
  evaluation_.request();
}

void ReconnectScheduler::setVisible(bool isVisible) {
  isVisible_ = isVisible;
  evaluation_.request();
}

void ReconnectScheduler::setNeeded(bool isNeeded) {
  isNeeded_ = isNeeded;
  evaluation_.request();
}

ReconnectPause ReconnectScheduler::pause() {
  ++pauses_;
  appLog(QStringLiteral("[SMOKE_BLE_RECONNECT] event=pause depth=%1").arg(pauses_));
  evaluate();
  QList<QFuture<void>> running;
  for (const auto& [id, attempt] : attempts_) running << attempt.future();
  return {Subscription([self = QPointer(this)] {
            if (self) self->resume();
          }),
          toFuture(allEnded(running))};
}

void ReconnectScheduler::resume() {
  --pauses_;
  appLog(QStringLiteral("[SMOKE_BLE_RECONNECT] event=resume depth=%1").arg(pauses_));
  evaluation_.request();
}

bool ReconnectScheduler::isEligible(BleDevice& light) const {
  const DeviceConnectionPhase phase = status_.watchPresence(light).linkState().phase;
  return light.needsReconnect() && light.isAutoReconnectEnabled() &&
         (phase == DeviceConnectionPhase::Offline || phase == DeviceConnectionPhase::Failed);
}

// Runs exactly while there is something to do and nothing in the way.
void ReconnectScheduler::evaluate() {
  const DeviceList lights = devices_.devices();
  const bool isWanted = std::any_of(lights.begin(), lights.end(),
                                    [this](const auto& light) { return isEligible(*light); }) ||
                        (ticking_.isActive() && !attempts_.empty());
  const bool shouldRun = isActive() && isWanted;
  if (shouldRun == ticking_.isActive()) return;
  log(shouldRun ? QStringLiteral("started") : QStringLiteral("stopped"));
  if (!shouldRun) return ticking_.stop();
  const auto next = [this] { spawn(tick(), "[ReconnectScheduler]"); };
  ticking_.startRepeating(kInterval, next);
  next();
}

QCoro::Task<void> ReconnectScheduler::tick() {
  const QPointer self(this);
  const bool isReady = co_await isAdapterReady();
  if (!self || !isReady || !isActive()) co_return;
  for (const std::shared_ptr<BleDevice>& light : devices_.devices()) {
    const QString id = light->deviceId();
    if (!isEligible(*light) || attempts_.contains(id) || resting_.contains(id)) continue;
    spawn(attempt(light), "[ReconnectScheduler]");
  }
}

QCoro::Task<bool> ReconnectScheduler::isAdapterReady() {
  if (!services_.adapters) co_return false;
  try {
    co_return co_await services_.adapters->create()->bluetoothState() == AdapterBluetoothState::On;
  } catch (...) {
    log(QStringLiteral("adapter readiness check failed: ") + describe(std::current_exception()));
    co_return false;
  }
}

QCoro::Task<void> ReconnectScheduler::attempt(std::shared_ptr<BleDevice> light) {
  const QPointer self(this);
  const QString id = light->deviceId();
  log(QStringLiteral("start reconnect ") + light->label());
  appLog(QStringLiteral("[SMOKE_BLE_RECONNECT] event=attempt_start device_id=%1 timeout_ms=8000 "
                        "timeout_scope=physical")
             .arg(id));
  Deferred<void> ended;
  attempts_.emplace(id, ended);
  const bool isBack = co_await reconnect(light);
  ended.complete();
  if (!self) co_return;
  attempts_.erase(id);
  evaluation_.request();

  appLog(QStringLiteral("[SMOKE_BLE_RECONNECT] event=attempt_done device_id=%1 result=%2")
             .arg(id, isBack ? QStringLiteral("success") : QStringLiteral("failed")));
  if (isBack) {
    log(QStringLiteral("reconnect succeeded ") + light->label());
    co_return;
  }
  log(QStringLiteral("reconnect failed %1 reason=%2")
          .arg(light->label(),
               light->lastConnectionFailureReason().value_or(QStringLiteral("unknown reason"))));
  resting_.insert(id);
  co_await services_.clock.wait(kInterval);
  if (!self) co_return;
  resting_.remove(id);
  if (ticking_.isActive()) co_await tick();
}

#include "moc_reconnect_scheduler.cpp"
