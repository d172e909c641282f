/*
 * Puts one Bluetooth adapter on top of the plugin: connections, discovery, subscriptions, writes
 * that pair where the device demands it, and the state of Bluetooth. Links are left to the
 * connector. Kept here is a record for each device, with its value streams, its last subscription,
 * the characteristics that only indicate and whether a pairing is on probation. Discovery fills in
 * what subscribing and pairing read, so it should come before them, and the end of a link resets
 * part of it. Coroutines hold a shared pointer to the adapter, so it outlives their waits.
 */
#include "windows_ble_adapter.h"

#include "enum_names.h"
#include "log.h"

using namespace std::chrono_literals;

namespace {

constexpr int kWantedMtu = 512;
constexpr int kSmallestMtu = 23;

void log(const QString& text) { appLog(QStringLiteral("[WindowsBleAdapter]") + text); }

// Resetting becomes TurningOn, which gives the radio time to come back. The return after the
// switch catches values outside the enumeration.
AdapterBluetoothState stateOf(BleAvailability availability) {
  switch (availability) {
    case BleAvailability::Unknown:
      return AdapterBluetoothState::Unknown;
    case BleAvailability::Resetting:
      return AdapterBluetoothState::TurningOn;
    case BleAvailability::Unsupported:
      return AdapterBluetoothState::Unavailable;
    case BleAvailability::Unauthorized:
      return AdapterBluetoothState::Unauthorized;
    case BleAvailability::PoweredOff:
      return AdapterBluetoothState::Off;
    case BleAvailability::PoweredOn:
      return AdapterBluetoothState::On;
  }
  return AdapterBluetoothState::Unknown;
}

// Both kinds of write are merged into one flag, as are both kinds of subscription. A
// characteristic that only takes writes without response still counts as writable, and the
// adapter's write tries the other mode when the first is not supported.
AdapterCharacteristic characteristicOf(const BleCharacteristic& found) {
  return {.uuid = found.uuid,
          .read = found.read,
          .write = found.write || found.writeWithoutResponse,
          .subscribable = found.notify || found.indicate,
          .notify = found.notify,
          .indicate = found.indicate};
}

QString errorCode(const Failure& failure) {
  const auto refused = failure.as<BlePluginError>();
  return refused ? refused->code() : QString();
}

// The refusal is recognised by its wording, in lower case and in two spellings.
bool isWriteModeUnsupported(const Failure& failure) {
  const QString text = failure.text().toLower();
  return text.contains(QStringLiteral("does not support write")) ||
         text.contains(QStringLiteral("characteristicdoesnotsupportwrite"));
}

BleWriteMode otherMode(BleWriteMode mode) {
  return mode == BleWriteMode::WithResponse ? BleWriteMode::WithoutResponse
                                            : BleWriteMode::WithResponse;
}

// The log names the flag withoutResponse, so WithoutResponse reads true.
QString modeText(BleWriteMode mode) {
  return mode == BleWriteMode::WithoutResponse ? QStringLiteral("true") : QStringLiteral("false");
}

}  // namespace

BleAdapterFactory::BleAdapterFactory(std::shared_ptr<BlePlugin> plugin, Clock& clock)
    : plugin_(std::move(plugin)), clock_(clock) {}

// Callers share one adapter, and with it one set of links and one Bluetooth state.
std::shared_ptr<BleAdapter> BleAdapterFactory::create() {
  if (!adapter_) {
    appLog(QStringLiteral("[BleAdapterFactory] Creating WindowsBleAdapter"));
    adapter_ = WindowsBleAdapter::create(plugin_, clock_);
  }
  return adapter_;
}

std::shared_ptr<WindowsBleAdapter> WindowsBleAdapter::create(std::shared_ptr<BlePlugin> plugin,
                                                             Clock& clock) {
  // The callback and the first question need weak_from_this and shared_from_this, which work only
  // once a shared pointer owns the adapter. They cannot move into the constructor.
  const std::shared_ptr<WindowsBleAdapter> adapter(new WindowsBleAdapter(std::move(plugin), clock));
  // Work on a link may go on for a while after the adapter has gone.
  adapter->connector_->onLinkEnded([weak = adapter->weak_from_this()](const QString& key) {
    if (const auto self = weak.lock()) self->forgetLink(key);
  });
  adapter->firstState_ = toFuture(adapter->askFirstState());
  return adapter;
}

WindowsBleAdapter::WindowsBleAdapter(std::shared_ptr<BlePlugin> plugin, Clock& clock)
    : plugin_(std::move(plugin)),
      scanner_(std::make_shared<BleScanner>(plugin_, clock)),
      connector_(std::make_shared<BleConnector>(plugin_, scanner_, clock)) {
  // The slots capture this; with listener_ as their context they end together with the adapter.
  QObject::connect(
      plugin_.get(), &BlePlugin::valueReceived, &listener_,
      [this](const QString& device, const QString& characteristic, const QByteArray& value) {
        const auto& values = deviceOf(device).values;
        // Keys are lower case here and in subscribeToCharacteristic, so the plugin's spelling does
        // not matter. A value for a characteristic without a subscription is dropped.
        const auto found = values.find(characteristic.toLower());
        if (found != values.end()) found->second->send(value);
      });
  QObject::connect(plugin_.get(), &BlePlugin::availabilityChanged, &listener_,
                   [this](BleAvailability availability) {
                     wasToldState_ = true;
                     setState(stateOf(availability));
                   });
}

void WindowsBleAdapter::forgetLink(const QString& key) {
  const auto device = devices_.find(key);
  if (device == devices_.end()) return;
  device->second.indicating.clear();
  device->second.subscribeError = nullptr;
  // A pairing that keepPairing has not confirmed lasts no longer than its link. The exchange
  // lowers the flag at once, so one end of a link takes it back once.
  if (std::exchange(device->second.isOnProbation, false)) {
    spawn(unpair(key), "[WindowsBleAdapter]");
  }
}

Stream<AdapterConnectionStateUpdate> WindowsBleAdapter::connectToDevice(const QString& deviceId,
                                                                        Milliseconds limit) {
  return connector_->connect(deviceId, limit);
}

QFuture<void> WindowsBleAdapter::disconnectDevice(const QString& deviceId) {
  return toFuture(connector_->disconnect(deviceId));
}

bool WindowsBleAdapter::isConnected(const QString& deviceId) const {
  return connector_->linkOf(deviceId) != nullptr;
}

// ---- Services and characteristics

QFuture<QList<AdapterService>> WindowsBleAdapter::discoverServices(const QString& deviceId) {
  return toFuture(discover(deviceId));
}

QCoro::Task<QList<AdapterService>> WindowsBleAdapter::discover(QString deviceId) {
  const auto self = shared_from_this();
  const QString id = normalizeBleDeviceId(deviceId);
  log(QStringLiteral(" Discovering services for: ") + id);
  try {
    const QList<BleService> found = co_await plugin_->discoverServices(id);
    // The earlier findings are cleared only when the new answer has come, so a failed discovery
    // leaves the record alone.
    Device& device = deviceOf(id);
    device.indicating.clear();
    device.offersInput = false;
    QList<AdapterService> services;
    for (const BleService& service : found) {
      // A single input service is enough to make pairAndWrite refuse the device.
      device.offersInput |= service.uuid.compare(kInputService, Qt::CaseInsensitive) == 0;
      services.append({service.uuid, {}});
      for (const BleCharacteristic& characteristic : service.characteristics) {
        services.last().characteristics.append(characteristicOf(characteristic));
        // One that offers both is left out, since subscribe prefers notifications wherever they
        // are known to exist.
        if (characteristic.indicate && !characteristic.notify) {
          device.indicating.insert(characteristic.uuid.toLower());
        }
      }
    }
    co_return services;
  } catch (...) {
    const Failure failure{std::current_exception()};
    log(QStringLiteral(" Discover services failed: ") + failure.text());
    throw AdapterException(AdapterErrorType::ServiceNotFound,
                           QStringLiteral("Failed to discover services: ") + failure.text(),
                           deviceId, failure.error);
  }
}

Stream<QByteArray> WindowsBleAdapter::subscribeToCharacteristic(
    const AdapterQualifiedCharacteristic& target) {
  Device& device = deviceOf(target.deviceId);
  device.subscribeError = nullptr;
  const auto values = std::make_shared<Values>();
  // A new subscription to the same characteristic replaces the old stream, and values go to the
  // latest one only.
  device.values[target.characteristic.toLower()] = values;
  // Each subscription is given the one before it, so the last future ends only when the earlier
  // ones have ended. checkSubscriptions has to wait for that one alone.
  device.subscriptions = toFuture(subscribe(target, values, device.subscriptions));
  return values->stream();
}

QCoro::Task<void> WindowsBleAdapter::subscribe(AdapterQualifiedCharacteristic target,
                                               std::shared_ptr<Values> values,
                                               QFuture<void> before) {
  const auto self = shared_from_this();
  Device& device = deviceOf(target.deviceId);  // Never removed from its map.
  const QString characteristic = target.characteristic.toLower();
  const auto kind = device.indicating.contains(characteristic) ? BleSubscription::Indications
                                                               : BleSubscription::Notifications;
  // The call goes out before the wait for the earlier subscription, so they do not hold each other
  // up; the wait only orders their ends.
  const QFuture<void> call = plugin_->subscribe(
      {normalizeBleDeviceId(target.deviceId), light_gatt::kService, target.characteristic}, kind);
  co_await failureOf(before);
  const auto failure = co_await failureOf(call);
  if (!failure) co_return;
  log(QStringLiteral(" Subscribe call error: ") + failure.text());
  // A newer subscription has taken the place of this one, and the old failure must not be held
  // against it.
  if (device.values[characteristic] != values) co_return;
  device.subscribeError = std::make_exception_ptr(AdapterException(
      AdapterErrorType::CharacteristicNotFound,
      QStringLiteral("Subscribe call failed: ") + failure.text(), target.deviceId, failure.error));
  values->fail(device.subscribeError);
}

QFuture<void> WindowsBleAdapter::awaitPendingSubscriptions(const QString& deviceId) {
  return toFuture(checkSubscriptions(deviceId));
}

QCoro::Task<void> WindowsBleAdapter::checkSubscriptions(QString deviceId) {
  const auto self = shared_from_this();
  const Device& device = deviceOf(deviceId);
  // This wait throws nothing itself: the error comes from subscribeError, which a new subscription
  // or the end of the link clears.
  co_await failureOf(device.subscriptions);
  if (device.subscribeError) std::rethrow_exception(device.subscribeError);
}

QFuture<void> WindowsBleAdapter::writeWithResponse(const AdapterQualifiedCharacteristic& target,
                                                   const QByteArray& bytes) {
  return toFuture(write(target, bytes, BleWriteMode::WithResponse));
}

QFuture<void> WindowsBleAdapter::writeWithoutResponse(const AdapterQualifiedCharacteristic& target,
                                                      const QByteArray& bytes) {
  return toFuture(write(target, bytes, BleWriteMode::WithoutResponse));
}

QCoro::Task<void> WindowsBleAdapter::write(AdapterQualifiedCharacteristic target, QByteArray bytes,
                                           BleWriteMode mode) {
  const auto self = shared_from_this();
  // A failed subscription fails the write as well, before anything is sent.
  co_await checkSubscriptions(target.deviceId);
  // Remembered before the write, to tell afterwards whether the refusal came over the link that is
  // still up.
  const auto link = connector_->linkOf(target.deviceId);
  auto failure = co_await failureOf(writeNatively(target, bytes, mode));
  if (!failure) co_return;

  // The light's request for trust is the write that some systems refuse to an unpaired device.
  const bool asksForTrust =
      bytes == QByteArray(1, 1) && mode == BleWriteMode::WithResponse &&
      target.characteristic.compare(light_gatt::kWrite, Qt::CaseInsensitive) == 0;
  // Pairing is tried only for a single byte 1, written with response to the write characteristic
  // and refused for lack of authentication, and only on the link that carried it. After a
  // reconnection the refusal belongs to the old link, and the write fails.
  if (asksForTrust && link && link == connector_->linkOf(target.deviceId) &&
      errorCode(failure) == ble_error::kInsufficientAuthentication) {
    failure = co_await pairAndWrite(target, bytes);
  } else if (isWriteModeUnsupported(failure)) {
    log(QStringLiteral(" Write mode unsupported (withoutResponse=%1), retrying with "
                       "withoutResponse=%2: %3")
            .arg(modeText(mode), modeText(otherMode(mode)), failure.text()));
    // There is one retry: when WithResponse is unsupported, WithoutResponse is tried, and the
    // other way round. If that fails too, its error is the one thrown.
    failure = co_await failureOf(writeNatively(target, bytes, otherMode(mode)));
  }
  if (!failure) co_return;
  const QString text = QStringLiteral("Write %1 response failed: %2")
                           .arg(mode == BleWriteMode::WithoutResponse ? QStringLiteral("without")
                                                                      : QStringLiteral("with"),
                                failure.text());
  log(u' ' + text);
  throw AdapterException(AdapterErrorType::WriteFailed, text, target.deviceId, failure.error);
}

QFuture<void> WindowsBleAdapter::writeNatively(const AdapterQualifiedCharacteristic& target,
                                               const QByteArray& bytes, BleWriteMode mode) {
  return plugin_->write(
      {normalizeBleDeviceId(target.deviceId), light_gatt::kService, target.characteristic}, bytes,
      mode);
}

QCoro::Task<Failure> WindowsBleAdapter::pairAndWrite(AdapterQualifiedCharacteristic target,
                                                     QByteArray bytes) {
  // Anything nearby can claim to be a light, and a keyboard types once it is paired.
  Device& device = deviceOf(target.deviceId);
  if (device.offersInput) {
    co_return Failure{std::make_exception_ptr(
        BlePluginError({}, QStringLiteral("It is a keyboard or a mouse as well")))};
  }
  log(QStringLiteral(" F002 requires Windows pairing for ") + bleDeviceKey(target.deviceId));
  const auto link = connector_->linkOf(target.deviceId);
  // Raised before the request, so a link that ends from here on leads to an unpairing in
  // forgetLink.
  device.isOnProbation = true;
  const auto failure = co_await failureOf(plugin_->pair(normalizeBleDeviceId(target.deviceId)));
  // A lost link gives null and a reconnection gives a different link, so both count as a
  // disconnection, even if the pairing itself succeeded.
  if (connector_->linkOf(target.deviceId) != link) {
    co_await unpair(target.deviceId);  // The end of the link came too early for that.
    co_return Failure{std::make_exception_ptr(
        BlePluginError({}, QStringLiteral("The device disconnected while it was paired")))};
  }
  if (failure) co_return failure;
  // The first attempt was refused, so the same bytes go out again now that the device is paired,
  // and this result decides whether the whole write failed.
  co_return co_await failureOf(writeNatively(target, bytes, BleWriteMode::WithResponse));
}

// Until this call the pairing is undone when the link ends; afterwards forgetLink leaves it in
// place.
void WindowsBleAdapter::keepPairing(const QString& deviceId) {
  deviceOf(deviceId).isOnProbation = false;
}

// A failure is logged and goes no further; forgetLink starts this without waiting for a result.
QCoro::Task<void> WindowsBleAdapter::unpair(QString deviceId) {
  const auto self = shared_from_this();
  log(QStringLiteral(" Taking back the pairing with ") + bleDeviceKey(deviceId));
  const auto failure = co_await failureOf(plugin_->unpair(normalizeBleDeviceId(deviceId)));
  if (failure) log(QStringLiteral(" Unpair error: ") + failure.text());
}

QFuture<int> WindowsBleAdapter::getMtu(const QString& deviceId) {
  return toFuture(askMtu(deviceId));
}

// When the request fails the answer is 23, the smallest MTU of Bluetooth LE, so callers get a size
// to work with instead of an exception.
QCoro::Task<int> WindowsBleAdapter::askMtu(QString deviceId) {
  const auto self = shared_from_this();
  try {
    co_return co_await plugin_->requestMtu(normalizeBleDeviceId(deviceId), kWantedMtu);
  } catch (...) {
    log(QStringLiteral(" getMtu error: ") + describe(std::current_exception()));
    co_return kSmallestMtu;
  }
}

// ---- Whether Bluetooth can be used

QFuture<AdapterBluetoothState> WindowsBleAdapter::bluetoothState() {
  return toFuture(currentState());
}

QFuture<AdapterBluetoothState> WindowsBleAdapter::refreshAdapterState() {
  return toFuture(askState());
}

// A failure leaves the state as it was, so while that is Unknown a later call of currentState can
// ask again.
QCoro::Task<void> WindowsBleAdapter::askFirstState() {
  const auto self = shared_from_this();
  try {
    const BleAvailability answer = co_await plugin_->availability();
    // What the system tells by itself is newer than its answer.
    if (!wasToldState_) setState(stateOf(answer));
  } catch (...) {
    log(QStringLiteral(" getBluetoothAvailabilityState error: ") +
        describe(std::current_exception()));
  }
}

QCoro::Task<AdapterBluetoothState> WindowsBleAdapter::currentState() {
  const auto self = shared_from_this();
  // A known state is answered at once, without asking the system.
  if (state_ != AdapterBluetoothState::Unknown) co_return state_;
  // A system that was too busy for the first question is asked again, or no light would come back.
  if (firstState_.isFinished()) firstState_ = toFuture(askFirstState());
  // While a question is under way callers wait for that one, so several at once cause a single
  // request.
  co_await firstState_;
  co_return state_;
}

// Unlike askFirstState, this takes the answer even if the system has told a state before, and a
// failure becomes Unknown.
QCoro::Task<AdapterBluetoothState> WindowsBleAdapter::askState() {
  const auto self = shared_from_this();
  try {
    setState(stateOf(co_await plugin_->availability()));
  } catch (...) {
    log(QStringLiteral(" refreshAdapterState error: ") + describe(std::current_exception()));
    setState(AdapterBluetoothState::Unknown);
  }
  co_return state_;
}

// Stored before it is sent, so a listener that asks for the state gets the new one. An unchanged
// state is sent too.
void WindowsBleAdapter::setState(AdapterBluetoothState state) {
  state_ = state;
  states_.send(state);
}
