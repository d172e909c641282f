/*
 * Stands between the code under test and the simulated lights. A call with a note is written down
 * first and then refused by a switch or handed to the base class, so refused calls are in the list
 * too. The switches are read at each call, and a test can change them midway. Asking for
 * availability or services leaves no note.
 */
#pragma once

#include <QStringList>

#include "simulated_ble_plugin.h"

// Simulated lights, with a note of every call that reaches the system, and systems that refuse.
class RecordingPlugin : public SimulatedBlePlugin {
 public:
  using SimulatedBlePlugin::SimulatedBlePlugin;

  // In order of arrival, until a test clears it. A filter for "connect" also finds "disconnect";
  // "connect " with its space does not.
  QStringList calls;
  // Refuses writes in this mode, as some systems do.
  std::optional<BleWriteMode> unsupportedMode;
  bool refusesSubscriptions = false;
  bool refusesScans = false;
  bool isBusy = false;        // Cannot even tell whether Bluetooth is on.
  bool hasKeys = false;       // Every light is a keyboard as well.
  bool refusesTrust = false;  // Every light refuses what it is told, also when it is paired.

  QFuture<BleAvailability> availability() override {
    return isBusy ? refused<BleAvailability>("busy", "Try later")
                  : SimulatedBlePlugin::availability();
  }
  QFuture<void> startScan() override {
    calls.append("startScan");
    if (refusesScans) return refused("busy", "Try later");
    return SimulatedBlePlugin::startScan();
  }
  QFuture<void> stopScan() override {
    calls.append("stopScan");
    return SimulatedBlePlugin::stopScan();
  }
  QFuture<void> connectDevice(const QString& deviceId, Milliseconds limit) override {
    // Notes the limit in milliseconds but not the device, so two lights with the same limit leave
    // equal entries.
    calls.append(QStringLiteral("connect %1").arg(limit.count()));
    return SimulatedBlePlugin::connectDevice(deviceId, limit);
  }
  QFuture<void> disconnectDevice(const QString& deviceId, Milliseconds limit) override {
    calls.append("disconnect");
    return SimulatedBlePlugin::disconnectDevice(deviceId, limit);
  }
  QFuture<QList<BleService>> discoverServices(const QString& deviceId,
                                              Milliseconds limit) override {
    // The flag is copied when the call is made; changing it later does not alter an answer under
    // way.
    return SimulatedBlePlugin::discoverServices(deviceId, limit)
        .then([hasKeys = hasKeys](QList<BleService> services) {
          if (hasKeys) services.append(BleService{"00001812-0000-1000-8000-00805f9b34fb", {}});
          return services;
        });
  }
  QFuture<void> subscribe(const AdapterQualifiedCharacteristic& target, BleSubscription kind,
                          Milliseconds limit) override {
    calls.append("subscribe");
    if (refusesSubscriptions) return refused("busy", "Try later");
    return SimulatedBlePlugin::subscribe(target, kind, limit);
  }
  QFuture<void> write(const AdapterQualifiedCharacteristic& target, const QByteArray& bytes,
                      BleWriteMode mode, Milliseconds limit) override {
    const bool response = mode == BleWriteMode::WithResponse;
    // Bytes 01 02 become "write 0102" with a response and "send 0102" without one.
    calls.append((response ? "write " : "send ") + QString::fromLatin1(bytes.toHex()));
    // An empty optional equals no mode, so nothing is refused until a test sets one.
    if (mode == unsupportedMode) {
      return refused(response ? ble_error::kNoWrite : ble_error::kNoWriteWithoutResponse, "");
    }
    // Comes before the base class, so the light does not get the bytes.
    if (refusesTrust) return refused(ble_error::kInsufficientAuthentication, "");
    return SimulatedBlePlugin::write(target, bytes, mode, limit);
  }
  QFuture<void> pair(const QString& deviceId, Milliseconds limit) override {
    calls.append("pair");
    return SimulatedBlePlugin::pair(deviceId, limit);
  }
  QFuture<void> unpair(const QString& deviceId, Milliseconds limit) override {
    calls.append("unpair");
    return SimulatedBlePlugin::unpair(deviceId, limit);
  }

 private:
  // The future has already failed when it is returned; no clock has to move first. T defaults to
  // void for the calls without a result.
  template <typename T = void>
  static QFuture<T> refused(const QString& code, const QString& message) {
    Deferred<T> result;
    result.fail(std::make_exception_ptr(BlePluginError(code, message)));
    return result.future();
  }
};
