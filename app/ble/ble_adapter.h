#pragma once

#include <QByteArray>
#include <QFuture>
#include <QHash>
#include <QList>
#include <QObject>
#include <QString>
#include <chrono>
#include <memory>
#include <optional>
#include <stdexcept>

#include "ble_plugin.h"
#include "stream.h"

class Clock;

namespace ble_adapter {
Q_NAMESPACE

enum class AdapterErrorType {
  CharacteristicNotFound,
  ConnectionTimeout,
  PermissionDenied,
  ScanFailed,
  ServiceNotFound,
  WriteFailed
};
Q_ENUM_NS(AdapterErrorType)

enum class AdapterBluetoothState {
  Unknown,
  TurningOn,
  TurningOff,
  Unavailable,
  Unauthorized,
  Off,
  On
};
Q_ENUM_NS(AdapterBluetoothState)

enum class AdapterConnectionState { Connecting, Connected, Disconnected };
Q_ENUM_NS(AdapterConnectionState)

}  // namespace ble_adapter
using namespace ble_adapter;

// The one service of a light that the application talks to. Its last group is the lights' own: it
// is not the 00805F9B34FB of standard services.
namespace light_gatt {
inline const QString kService = QStringLiteral("0000F000-0000-1000-8000-00905F9B34FB");
inline const QString kNotify = QStringLiteral("0000F001-0000-1000-8000-00905F9B34FB");
inline const QString kWrite = QStringLiteral("0000F002-0000-1000-8000-00905F9B34FB");
}  // namespace light_gatt

// A device as the current scan knows it: all that its advertisements have said so far.
struct AdapterScanResult {
  QString id;
  QString name;     // The longest name heard; empty when there was none.
  int rssi = -100;  // In dBm; -100 when none was heard.
  QHash<QString, QByteArray> serviceData;
  std::optional<QString> localName;
  std::optional<QString> advName;
  std::optional<bool> pairable;

  QString toString() const;
};

struct AdapterCharacteristic {
  QString uuid;
  bool read = false;
  bool write = false;         // With or without response.
  bool subscribable = false;  // By notification or indication.
  bool notify = false;
  bool indicate = false;

  QString toString() const;
};

struct AdapterService {
  QString uuid;
  QList<AdapterCharacteristic> characteristics;

  QString toString() const;
};

class AdapterException : public std::runtime_error {
 public:
  AdapterException(AdapterErrorType type, const QString& message, const QString& deviceId = {},
                   std::exception_ptr cause = {});

  AdapterErrorType type() const { return type_; }
  const QString& message() const { return message_; }
  const QString& deviceId() const { return deviceId_; }  // Empty when no device is meant.
  const std::exception_ptr& cause() const { return cause_; }

 private:
  AdapterErrorType type_;
  QString message_;
  QString deviceId_;
  std::exception_ptr cause_;
};

struct AdapterConnectionStateUpdate {
  AdapterConnectionStateUpdate(QString deviceId, AdapterConnectionState state,
                               QString errorText = {});

  QString deviceId;
  AdapterConnectionState state;
  QString errorText;  // Why the link ended; empty when nobody knows.
  // False for an end that somebody asked for, or that has no known reason.
  bool isFailure;

  // The connection came about, or will not.
  bool isSettled() const { return state != AdapterConnectionState::Connecting; }
  QString toString() const;
};

// Colons between the bytes of an address, whichever way it was written. Other ids stay as they are.
QString normalizeBleDeviceId(const QString& deviceId);
// The same for all spellings of one device.
QString bleDeviceKey(const QString& deviceId);
// Whether the text of a failed connection says that time ran out.
bool isTimeoutFailureText(const QString& text);

// Bluetooth as the application uses it. Device ids are accepted in every spelling. Results and
// events reach their waiters through the event loop, never inside the call that completes them.
class BleAdapter {
 public:
  using Milliseconds = std::chrono::milliseconds;

  virtual ~BleAdapter() = default;

  // One stream for the adapter's whole life, whatever scan is running. A scan that could not start
  // is an AdapterException in it.
  virtual Stream<AdapterScanResult> startScan() = 0;
  // Done when the system has stopped. Never fails.
  virtual QFuture<void> stopScan() = 0;
  virtual bool isScanning() const = 0;

  // First tells `connecting`, then `connected` once the device is there. The stream ends after
  // `disconnected`, which is also how a failure and a time-out arrive. Who asks for a device that
  // is connected or connecting follows the same link, from its newest state on. Patient: a silent
  // device is waited for, and a connection that timed out is tried once more.
  virtual Stream<AdapterConnectionStateUpdate> connectToDevice(const QString& deviceId,
                                                               Milliseconds limit) = 0;
  // Done within a few seconds, whatever the system does. Never fails.
  virtual QFuture<void> disconnectDevice(const QString& deviceId) = 0;
  // Also true while connecting.
  virtual bool isConnected(const QString& deviceId) const = 0;

  // Fails with AdapterException.
  virtual QFuture<QList<AdapterService>> discoverServices(const QString& deviceId) = 0;

  // Subscriptions and writes go to the light's own service, whatever service the target names.

  // The values that the characteristic tells from now on. A refused subscription is an error in the
  // stream. Subscribing again ends the stream before.
  virtual Stream<QByteArray> subscribeToCharacteristic(
      const AdapterQualifiedCharacteristic& target) = 0;
  // Done when the subscriptions asked for are in force; fails when the last one was refused.
  virtual QFuture<void> awaitPendingSubscriptions(const QString& deviceId) = 0;

  // Wait for pending subscriptions first. Fail with AdapterException.
  virtual QFuture<void> writeWithResponse(const AdapterQualifiedCharacteristic& target,
                                          const QByteArray& bytes) = 0;
  virtual QFuture<void> writeWithoutResponse(const AdapterQualifiedCharacteristic& target,
                                             const QByteArray& bytes) = 0;
  // The connected device has proved to be a light of ours. Without this, the system's pairing with
  // it ends with the connection that made it.
  virtual void keepPairing(const QString& deviceId) = 0;
  // 23 when the system does not tell.
  virtual QFuture<int> getMtu(const QString& deviceId) = 0;

  virtual QFuture<AdapterBluetoothState> bluetoothState() = 0;
  virtual QFuture<AdapterBluetoothState> refreshAdapterState() = 0;
  virtual Stream<AdapterBluetoothState> adapterStateStream() const = 0;
};

// Makes the one adapter of the process when it is first asked for.
class BleAdapterFactory {
 public:
  BleAdapterFactory(std::shared_ptr<BlePlugin> plugin, Clock& clock);

  std::shared_ptr<BleAdapter> create();
  // For services that are not the lights' own, such as the one that takes firmware.
  const std::shared_ptr<BlePlugin>& plugin() const { return plugin_; }

 private:
  std::shared_ptr<BlePlugin> plugin_;
  Clock& clock_;
  std::shared_ptr<BleAdapter> adapter_;
};
