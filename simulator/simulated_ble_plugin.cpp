/*
 * Simulates a Bluetooth adapter with a list of lights, where radio operations are tasks on the
 * clock that is passed in. Most calls go through later(), which returns a future and does the work
 * after a delay; the work looks the light up by its address only then, since the link may have
 * changed meanwhile. What a light sends comes back through the signals that watch() connects.
 * Connecting, subscribing and writing share one Link for each device. Services, subscriptions,
 * writes and pairing need a connected light.
 */
#include "simulated_ble_plugin.h"

#include <algorithm>

#include "packet_log.h"

using namespace std::chrono_literals;

namespace {

const QString kAdvertisedService = QStringLiteral("0000DDCC-0000-1000-8000-00805F9B34FB");
const QString kService = QStringLiteral("0000F000-0000-1000-8000-00905F9B34FB");
const QString kNotify = QStringLiteral("0000F001-0000-1000-8000-00905F9B34FB");
const QString kWrite = QStringLiteral("0000F002-0000-1000-8000-00905F9B34FB");

const QString kFirmwareService = QStringLiteral("0000FE59-0000-1000-8000-00805F9B34FB");
const QString kFirmwareRequest = QStringLiteral("8EC90001-F315-4F60-9FB8-838830DAEA50");
const QString kFirmwarePacket = QStringLiteral("8EC90002-F315-4F60-9FB8-838830DAEA50");

// What these things take with real lights.
constexpr auto kAdvertisingInterval = 250ms;
constexpr auto kConnectTime = 200ms;
constexpr auto kDiscoverTime = 100ms;
constexpr auto kExchangeTime = 15ms;

// Identifiers and addresses may arrive in either case. linkOf() gets the same effect with
// upper-case keys, so the two have to agree.
bool isSame(const QString& a, const QString& b) { return a.compare(b, Qt::CaseInsensitive) == 0; }

// A light shows one service at a time: the ordinary one, or the one for firmware while it awaits
// an image. What subscribe() and handOver() accept has to match this list.
BleService serviceOf(bool ofBootLoader) {
  if (ofBootLoader) {
    return {kFirmwareService,
            {{.uuid = kFirmwareRequest, .write = true, .notify = true},
             {.uuid = kFirmwarePacket, .writeWithoutResponse = true}}};
  }
  return {kService,
          {{.uuid = kNotify, .notify = true},
           {.uuid = kWrite, .write = true, .writeWithoutResponse = true}}};
}

// That it does not return lets handOver() end with it, and keeps the cases of the switch in
// write() from running into each other.
[[noreturn]] void fail(const char* code, const char* message) {
  throw BlePluginError(QString::fromLatin1(code), QString::fromLatin1(message));
}

}  // namespace

SimulatedBlePlugin::SimulatedBlePlugin(Clock& clock, const QList<LightModel>& roster,
                                       const LightKeys& keys)
    : clock_(clock), advertising_(clock) {
  for (const LightModel& model : roster) {
    lights_.push_back(std::make_unique<SimulatedLight>(model, keys, clock));
    watch(*lights_.back());
  }
}

SimulatedBlePlugin::~SimulatedBlePlugin() = default;

void SimulatedBlePlugin::keepLogIn(const QString& path) { new PacketLog(path, clock_, *this); }

void SimulatedBlePlugin::keepMemoryIn(const QString& path) {
  memory_ = std::make_unique<LightMemory>(path, clock_, *this);
}

// Does the work when its time has come, unless the caller's patience ends before.
template <typename Work>
auto SimulatedBlePlugin::later(Milliseconds delay, Milliseconds limit, Work work)
    -> QFuture<std::invoke_result_t<Work>> {
  using Result = std::invoke_result_t<Work>;
  Deferred<Result> result;
  // Both tasks are scheduled when the delay exceeds the limit. With work due at 200 ms and a limit
  // of 50 ms, the future fails at 50 ms, yet the work still runs at 200 ms and has its effect. A
  // delay equal to the limit is in time.
  if (delay > limit) {
    clock_.schedule(limit, [result]() mutable {
      result.fail(std::make_exception_ptr(TimeoutError("Timed out")));
    });
  }
  clock_.schedule(delay, [result, work, alive = std::weak_ptr(alive_)]() mutable {
    // The clock is only referenced and may outlive the plug-in, while the work mostly holds a bare
    // this. Once alive_ is gone, the work is dropped.
    if (alive.expired()) return;
    try {
      if constexpr (std::is_void_v<Result>) {
        work();
        result.complete();
      } else {
        result.complete(work());
      }
    } catch (...) {
      // Errors thrown by the work, such as those of connectedLight(), reach the caller through the
      // future and do not escape into the clock.
      result.fail(std::current_exception());
    }
  });
  return result.future();
}

void SimulatedBlePlugin::watch(SimulatedLight& light) {
  const QString id = light.address();
  // Makes a handler that reports values under one characteristic. The subscription is looked at
  // twice, when the light speaks and again 15 ms later, because a disconnect in between ends it.
  const auto tell = [this, id](const QString& characteristic) {
    return [this, id, characteristic](const QByteArray& value) {
      if (!linkOf(id).subscribed) return;
      later(kExchangeTime, kLimit, [this, id, characteristic, value] {
        if (linkOf(id).subscribed) emit valueReceived(id, characteristic, value);
      });
    };
  };
  connect(&light, &SimulatedLight::notified, this, tell(kNotify));
  connect(&light, &SimulatedLight::firmwareStepAnswered, this, tell(kFirmwareRequest));
  connect(&light, &SimulatedLight::linkLost, this, [this, id] {
    // Comes before the signal, so that whoever handles the loss already finds the subscription
    // gone. A new connection has to subscribe again.
    linkOf(id).subscribed = false;
    emit connectionChanged(id, false, QStringLiteral("Connection lost"));
  });
}

void SimulatedBlePlugin::setAvailability(BleAvailability availability) {
  if (availability_ == availability) return;
  // Stored before the links are cut, since connection attempts under way read it at their next try
  // and must not succeed any more.
  availability_ = availability;
  if (availability != BleAvailability::PoweredOn) {
    advertising_.stop();
    for (const auto& light : lights_) {
      // The link ends at once, but its connectionChanged follows 15 ms later and so after
      // availabilityChanged below.
      if (light->isConnected()) disconnectDevice(light->address(), kLimit);
    }
  }
  emit availabilityChanged(availability);
}

QFuture<BleAvailability> SimulatedBlePlugin::availability() {
  return later(0ms, kLimit, [this] { return availability_; });
}

QFuture<void> SimulatedBlePlugin::startScan() {
  return later(0ms, kLimit, [this] {
    // Checked when the task runs, so the state at that moment counts. Switching the radio off
    // stops the scan, and switching it on again does not resume it.
    if (availability_ != BleAvailability::PoweredOn) fail("poweredOff", "Bluetooth is off");
    advertising_.startRepeating(kAdvertisingInterval, [this] { advertise(); });
  });
}

QFuture<void> SimulatedBlePlugin::stopScan() {
  return later(0ms, kLimit, [this] { advertising_.stop(); });
}

void SimulatedBlePlugin::advertise() {
  for (const auto& light : lights_) {
    if (!light->isAdvertising()) continue;
    BleAdvertisement advertisement;
    advertisement.deviceId = light->address();
    advertisement.name = light->nextAdvertisedName();
    advertisement.rssi = light->model().rssi;
    advertisement.serviceData[kAdvertisedService] = QByteArray(1, char(light->model().icon));
    emit advertisementReceived(advertisement);
  }
}

QFuture<void> SimulatedBlePlugin::connectDevice(const QString& deviceId, Milliseconds limit) {
  Deferred<void> result;
  // The raised number makes an older attempt for the same light give up, so the latest call wins.
  // The deadline is a point in time because all tries share it.
  tryToConnect(deviceId, ++linkOf(deviceId).attempt, clock_.elapsed() + limit, result);
  return result.future();
}

// A light that is silent now may still come within the limit.
void SimulatedBlePlugin::tryToConnect(const QString& deviceId, int attempt, Milliseconds deadline,
                                      Deferred<void> result) {
  // Each try takes 200 ms, and the deadline is looked at only after a try has failed. With a limit
  // of 500 ms, tries come at 200, 400 and 600 ms; the last one may still connect, otherwise it
  // ends in a timeout.
  clock_.schedule(kConnectTime, [=, this, alive = std::weak_ptr(alive_)]() mutable {
    if (alive.expired()) return;
    SimulatedLight* light = find(deviceId);
    // Has to come before connectLink(), or an attempt that was given up would still open the link.
    if (linkOf(deviceId).attempt != attempt) {
      result.fail(std::make_exception_ptr(BlePluginError({}, QStringLiteral("Given up"))));
    } else if (availability_ == BleAvailability::PoweredOn && light && light->connectLink()) {
      // Reports the address as the light spells it, which may differ in case from what the caller
      // passed.
      emit connectionChanged(light->address(), true, {});
      result.complete();
    } else if (clock_.elapsed() >= deadline) {
      result.fail(std::make_exception_ptr(TimeoutError("Connection timed out")));
    } else {
      tryToConnect(deviceId, attempt, deadline, result);
    }
  });
}

QFuture<void> SimulatedBlePlugin::disconnectDevice(const QString& deviceId, Milliseconds limit) {
  Link& link = linkOf(deviceId);
  // Ends a connection attempt under way as well. The link is cut immediately and only the report
  // waits, and that report comes even for a device that is unknown or was not connected.
  ++link.attempt;
  link.subscribed = false;
  if (SimulatedLight* light = find(deviceId)) light->disconnectLink();
  return later(kExchangeTime, limit,
               [this, deviceId] { emit connectionChanged(deviceId, false, {}); });
}

QFuture<QList<BleService>> SimulatedBlePlugin::discoverServices(const QString& deviceId,
                                                                Milliseconds limit) {
  return later(kDiscoverTime, limit, [this, deviceId] {
    SimulatedLight& light = connectedLight(deviceId);
    // The counter says how many discoveries still show the service of the other state. A light
    // awaiting firmware with a counter of 1 first shows the ordinary service, and at the next
    // discovery, with 0 left, the firmware service.
    const bool isOld = light.faults.showsOldServices > 0 && light.faults.showsOldServices--;
    return QList<BleService>{serviceOf(light.isAwaitingFirmware() != isOld)};
  });
}

QFuture<void> SimulatedBlePlugin::subscribe(const AdapterQualifiedCharacteristic& target,
                                            BleSubscription kind, Milliseconds limit) {
  return later(kExchangeTime, limit, [this, target, kind] {
    // The state of the light at this moment decides which characteristic exists, whatever service
    // was discovered earlier.
    const bool ofBootLoader = connectedLight(target.deviceId).isAwaitingFirmware();
    if (!isSame(target.service, ofBootLoader ? kFirmwareService : kService) ||
        !isSame(target.characteristic, ofBootLoader ? kFirmwareRequest : kNotify)) {
      fail("characteristicNotFound", "Characteristic not found");
    }
    if (kind != BleSubscription::Notifications) fail("notSupported", "No indications");
    linkOf(target.deviceId).subscribed = true;
  });
}

QFuture<void> SimulatedBlePlugin::write(const AdapterQualifiedCharacteristic& target,
                                        const QByteArray& bytes, BleWriteMode mode,
                                        Milliseconds limit) {
  // A light takes one write after the other.
  const SimulatedLight* light = find(target.deviceId);
  Link& link = linkOf(target.deviceId);
  // Writes queue up behind each other: two made at time 0 without extra write time are handed over
  // at 15 and 30 ms. After a pause the present time counts, not the old end.
  link.busyUntil = std::max(link.busyUntil, clock_.elapsed()) + kExchangeTime +
                   (light ? light->faults.writeTime : 0ms);
  // The limit includes the wait in the queue. With a limit of 20 ms, the second of those writes
  // times out but still reaches the light at 30 ms.
  const auto taken = later(link.busyUntil - clock_.elapsed(), limit, [this, target, bytes] {
    switch (handOver(target, bytes)) {
      case SimulatedLight::WriteAnswer::Taken:
        break;
      case SimulatedLight::WriteAnswer::NeedsPairing:
        throw BlePluginError(ble_error::kInsufficientAuthentication,
                             QStringLiteral("Insufficient authentication"));
      case SimulatedLight::WriteAnswer::TooLong:
        fail("invalidLength", "The write is longer than the connection allows");
      case SimulatedLight::WriteAnswer::Lost:
        fail("writeFailed", "The write got lost");
      case SimulatedLight::WriteAnswer::LinkLost:
        fail("disconnected", "The device disconnected during the write");
    }
  });
  // Without a response nobody learns what became of it.
  return mode == BleWriteMode::WithResponse ? taken : later(0ms, limit, [] {});
}

SimulatedLight::WriteAnswer SimulatedBlePlugin::handOver(
    const AdapterQualifiedCharacteristic& target, const QByteArray& bytes) {
  SimulatedLight& light = connectedLight(target.deviceId);
  const auto isFor = [&](const QString& service, const QString& characteristic) {
    return isSame(target.service, service) && isSame(target.characteristic, characteristic);
  };
  // Only the write characteristics of the present state are open. One that belongs to the other
  // state ends as not found.
  if (!light.isAwaitingFirmware() && isFor(kService, kWrite)) return light.write(bytes);
  if (light.isAwaitingFirmware() && isFor(kFirmwareService, kFirmwareRequest)) {
    return light.requestFirmwareStep(bytes);
  }
  if (light.isAwaitingFirmware() && isFor(kFirmwareService, kFirmwarePacket)) {
    return light.writeFirmware(bytes);
  }
  fail("characteristicNotFound", "Characteristic not found");
}

QFuture<int> SimulatedBlePlugin::requestMtu(const QString& deviceId, int wanted) {
  return later(kExchangeTime, kLimit, [this, deviceId, wanted] {
    // Called just for its check, which fails the request when there is no connection.
    connectedLight(deviceId);
    // An MTU counts three bytes of ATT header besides the payload. A smaller wish is granted as it
    // is.
    return std::min(wanted, SimulatedLight::kLongestWrite + 3);
  });
}

QFuture<void> SimulatedBlePlugin::pair(const QString& deviceId, Milliseconds limit) {
  // Pairing needs a connection. Unpairing and asking do not, and for an unknown light they do
  // nothing or say false.
  return later(kConnectTime, limit, [this, deviceId] { connectedLight(deviceId).setPaired(true); });
}

QFuture<void> SimulatedBlePlugin::unpair(const QString& deviceId, Milliseconds limit) {
  return later(kExchangeTime, limit, [this, deviceId] {
    if (SimulatedLight* light = find(deviceId)) light->setPaired(false);
  });
}

QFuture<bool> SimulatedBlePlugin::isPaired(const QString& deviceId, Milliseconds limit) {
  return later(kExchangeTime, limit, [this, deviceId] {
    const SimulatedLight* light = find(deviceId);
    return light && light->isPaired();
  });
}

SimulatedLight* SimulatedBlePlugin::find(const QString& deviceId) const {
  for (const auto& light : lights_) {
    if (isSame(light->address(), deviceId)) return light.get();
  }
  return nullptr;
}

// Meant for work inside later(), which turns the exception into a failed future.
SimulatedLight& SimulatedBlePlugin::connectedLight(const QString& deviceId) const {
  SimulatedLight* light = find(deviceId);
  if (!light || !light->isConnected()) fail("deviceDisconnected", "The device is not connected");
  return *light;
}

#include "moc_simulated_ble_plugin.cpp"
