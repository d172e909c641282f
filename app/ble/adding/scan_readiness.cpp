#include "scan_readiness.h"

#include "ble_permissions.h"
#include "log.h"
#include "tasks.h"

using namespace std::chrono_literals;

namespace {

BleReadiness readinessOf(AdapterBluetoothState state) {
  switch (state) {
    case AdapterBluetoothState::On:
      return BleReadiness::Available;
    case AdapterBluetoothState::Unauthorized:
      return BleReadiness::Unauthorized;
    default:
      return BleReadiness::BluetoothDisabled;
  }
}

bool isSettled(AdapterBluetoothState state) {
  return state != AdapterBluetoothState::Unknown && state != AdapterBluetoothState::TurningOn &&
         state != AdapterBluetoothState::TurningOff;
}

}  // namespace

ScanReadiness::ScanReadiness(std::shared_ptr<BleAdapter> adapter, BlePermissionService& permissions,
                             Clock& clock)
    : adapter_(std::move(adapter)), permissions_(permissions), clock_(clock) {
  adapterStates_ = adapter_->adapterStateStream().listen([this](const AdapterBluetoothState& now) {
    appLog(QStringLiteral("[ScanController] Adapter state changed to: ") + enumText(now));
    storeState(readinessOf(now));
  });
}

QCoro::Task<bool> ScanReadiness::check() {
  const QStringList missing = co_await permissions_.checkPermissions();
  if (!missing.isEmpty()) {
    appLog(QStringLiteral("[ScanController] Bluetooth permissions denied"));
    storeState(BleReadiness::Unauthorized);
    co_return false;
  }
  storeState(readinessOf(co_await adapter_->bluetoothState()));
  if (state() != BleReadiness::Available) {
    co_await adapterSettled();
    storeState(readinessOf(co_await adapter_->bluetoothState()));
  }
  co_return state() == BleReadiness::Available;
}

QCoro::Task<void> ScanReadiness::adapterSettled() {
  Deferred<void> settled;
  const Subscription states =
      adapter_->adapterStateStream().listen([settled](const AdapterBluetoothState& state) mutable {
        if (isSettled(state)) settled.complete();
      });
  co_await failureOf(withTimeout(clock_, 4s, settled.future()));
}

#include "moc_scan_readiness.cpp"
