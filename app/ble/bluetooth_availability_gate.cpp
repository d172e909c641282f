/*
 * Follows the state of the Bluetooth adapter and turns it into what people can read and do while
 * there is no Bluetooth. Reports come from the adapter's stream, the first question, a refresh or
 * the grace timer, and go through one function that stores them. Texts and buttons are computed
 * from the stored state when they are asked for. start has to come first, because it creates the
 * adapter that a refresh needs.
 */
#include "bluetooth_availability_gate.h"

#include <QPointer>

#include "system_settings.h"
#include "translate.h"

using namespace std::chrono_literals;

BluetoothAvailabilityGate::BluetoothAvailabilityGate(LightServices& services)
    : services_(services), grace_(services.clock) {
  // The derived properties share one signal, because isClosed depends on the state and on the pass
  // alike.
  connect(this, &BluetoothAvailabilityGate::stateChanged, this,
          &BluetoothAvailabilityGate::changed);
  connect(this, &BluetoothAvailabilityGate::isPassedChanged, this,
          &BluetoothAvailabilityGate::changed);
}

void BluetoothAvailabilityGate::start() {
  storePassed(false);
  if (!services_.adapters) return apply(AdapterBluetoothState::Unknown);
  startGrace();
  adapter_ = services_.adapters->create();
  // Listening begins before the question is sent, so a change in between is not lost.
  states_ = adapter_->adapterStateStream().listen(
      {.value = [this](const AdapterBluetoothState& state) { apply(state); },
       .error = [this](const std::exception_ptr&) { apply(AdapterBluetoothState::Unknown); }});
  spawn(readState(), "[BluetoothAvailabilityGate]");
}

QCoro::Task<void> BluetoothAvailabilityGate::readState() {
  const QPointer self(this);
  const AdapterBluetoothState now = co_await adapter_->bluetoothState();
  // The answer only fills a gap: a state that the stream or the timer stored during the wait
  // stands.
  if (self && !state()) apply(now);
}

void BluetoothAvailabilityGate::apply(AdapterBluetoothState state) {
  // A new state ends the running wait. TurningOn begins another, so an adapter that gets stuck
  // there is shown as Unknown after 8 seconds.
  grace_.stop();
  if (state == AdapterBluetoothState::TurningOn) startGrace();
  if (state == AdapterBluetoothState::On) storePassed(false);
  storeSettingsProblem({});
  storeState(state);
}

// Bluetooth may take a moment, and only then is there something to explain.
void BluetoothAvailabilityGate::startGrace() {
  grace_.start(8s, [this] { apply(AdapterBluetoothState::Unknown); });
}

// ---- What it says

QString BluetoothAvailabilityGate::title() const {
  if (!state()) return {};
  switch (*state()) {
    case AdapterBluetoothState::Unavailable:
      return translate(QStringLiteral("desktop_bt_no_hardware_title"));
    case AdapterBluetoothState::Off:
    case AdapterBluetoothState::TurningOff:
      return translate(QStringLiteral("desktop_bt_off_title"));
    case AdapterBluetoothState::Unauthorized:
      return translate(QStringLiteral("bluetoothPermissionDenied"));
    case AdapterBluetoothState::Unknown:
      return translate(QStringLiteral("bluetoothNotAvailable"));
    // On and TurningOn have no title, so while Bluetooth starts outOfReachText names the light
    // instead.
    default:
      return {};
  }
}

QString BluetoothAvailabilityGate::outOfReachText(const QString& lightName) const {
  const QString problem = title();
  if (!problem.isEmpty()) return problem;
  return translateWithParams(QStringLiteral("lightOutOfReach"),
                             {{QStringLiteral("device"), lightName}});
}

QString BluetoothAvailabilityGate::description() const {
  if (canTurnOn()) return translate(QStringLiteral("desktop_bt_off_desc"));
  if (state() == AdapterBluetoothState::Unavailable) {
    return translate(QStringLiteral("desktop_bt_no_hardware_desc"));
  }
  return {};
}

bool BluetoothAvailabilityGate::canTurnOn() const {
  return state() == AdapterBluetoothState::Off || state() == AdapterBluetoothState::TurningOff;
}

bool BluetoothAvailabilityGate::canOpenSettings() const {
  return state() == AdapterBluetoothState::Unauthorized ||
         state() == AdapterBluetoothState::Unknown;
}

// ---- What people do about it

void BluetoothAvailabilityGate::openSettings() {
  const bool isOpen = openSystemSettings(state() == AdapterBluetoothState::Unauthorized
                                             ? SystemSettingsPage::BluetoothPrivacy
                                             : SystemSettingsPage::Bluetooth);
  storeSettingsProblem(isOpen ? QString()
                              : translate(QStringLiteral("widget_guide_open_settings_failed")));
}

void BluetoothAvailabilityGate::refresh() {
  if (!isRefreshing()) spawn(askAgain(), "[BluetoothAvailabilityGate]");
}

QCoro::Task<void> BluetoothAvailabilityGate::askAgain() {
  // Leaves before the flag is set; otherwise isRefreshing would stay true and refresh would do
  // nothing from then on.
  if (!adapter_) co_return;
  const QPointer self(this);
  storeRefreshing(true);
  const AdapterBluetoothState now = co_await adapter_->refreshAdapterState();
  // The gate may be gone after the wait, and its members with it.
  if (!self) co_return;
  apply(now);
  storeRefreshing(false);
}

#include "moc_bluetooth_availability_gate.cpp"
