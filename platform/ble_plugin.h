#pragma once

#include <QByteArray>
#include <QFuture>
#include <QHash>
#include <QList>
#include <QObject>
#include <QString>
#include <chrono>
#include <optional>
#include <stdexcept>

// Bluetooth low energy as the system offers it: any device, any service, any characteristic. What
// the application uses stands above it, in BleAdapter; simulated lights stand behind it.
//
// UUIDs are texts of 36 characters without braces; their letter case never matters.

enum class BleAvailability { Unknown, Resetting, Unsupported, Unauthorized, PoweredOff, PoweredOn };

// One advertisement, with what it says and nothing that was heard before.
struct BleAdvertisement {
  QString deviceId;
  QString name;       // What the system calls the device; empty when it has no name of its own.
  QString localName;  // What the advertisement itself says, where the system tells it apart.
  std::optional<int> rssi;  // In dBm.
  QHash<QString, QByteArray> serviceData;
  std::optional<bool> pairable;  // Absent where the system cannot tell.
};

struct BleCharacteristic {
  QString uuid;
  bool read = false;
  bool write = false;  // With response.
  bool writeWithoutResponse = false;
  bool notify = false;
  bool indicate = false;
};

// Keyboards and mice have this service. It is found also where the system hides it from programs.
inline const QString kInputService = QStringLiteral("00001812-0000-1000-8000-00805F9B34FB");

struct BleService {
  QString uuid;
  QList<BleCharacteristic> characteristics;
};

// Names one characteristic of one device.
struct AdapterQualifiedCharacteristic {
  QString deviceId;
  QString service;
  QString characteristic;

  QString toString() const {
    return QStringLiteral("AdapterQualifiedCharacteristic(device: %1, service: %2, char: %3)")
        .arg(deviceId, service, characteristic);
  }
};

enum class BleSubscription { Notifications, Indications };
enum class BleWriteMode { WithResponse, WithoutResponse };

// What the system refused. Running out of time is a TimeoutError instead.
class BlePluginError : public std::runtime_error {
 public:
  BlePluginError(QString code, const QString& message)
      : std::runtime_error((code + u' ' + message).trimmed().toStdString()),
        code_(std::move(code)) {}

  // A number or a word of the system, for those who act on it.
  const QString& code() const { return code_; }

 private:
  QString code_;
};

namespace ble_error {
// The codes that the application acts on.
inline const QString kInsufficientAuthentication = QStringLiteral("-2140864507");
inline const QString kNoWrite = QStringLiteral("characteristicDoesNotSupportWrite");
inline const QString kNoWriteWithoutResponse =
    QStringLiteral("characteristicDoesNotSupportWriteWithoutResponse");
}  // namespace ble_error

// Every result comes within its limit, as a value or as an error.
class BlePlugin : public QObject {
  Q_OBJECT

 public:
  using Milliseconds = std::chrono::milliseconds;
  static constexpr Milliseconds kLimit = std::chrono::seconds(10);

  using QObject::QObject;

  virtual QFuture<BleAvailability> availability() = 0;

  // One scan for all devices, until it is stopped.
  virtual QFuture<void> startScan() = 0;
  virtual QFuture<void> stopScan() = 0;

  // Done when the device is connected, which connectionChanged tells as well, exactly once.
  virtual QFuture<void> connectDevice(const QString& deviceId, Milliseconds limit) = 0;
  // Also gives up a connection that is still being made. Harmless for an unknown device.
  virtual QFuture<void> disconnectDevice(const QString& deviceId,
                                         Milliseconds limit = std::chrono::seconds(60)) = 0;

  virtual QFuture<QList<BleService>> discoverServices(const QString& deviceId,
                                                      Milliseconds limit = kLimit) = 0;
  virtual QFuture<void> subscribe(const AdapterQualifiedCharacteristic& target,
                                  BleSubscription kind, Milliseconds limit = kLimit) = 0;
  virtual QFuture<void> write(const AdapterQualifiedCharacteristic& target, const QByteArray& bytes,
                              BleWriteMode mode, Milliseconds limit = kLimit) = 0;
  // Answers what the device and the system agreed on.
  virtual QFuture<int> requestMtu(const QString& deviceId, int wanted) = 0;

  virtual QFuture<void> pair(const QString& deviceId,
                             Milliseconds limit = std::chrono::seconds(30)) = 0;
  virtual QFuture<void> unpair(const QString& deviceId, Milliseconds limit = kLimit) = 0;
  virtual QFuture<bool> isPaired(const QString& deviceId, Milliseconds limit = kLimit) = 0;

 signals:
  void availabilityChanged(BleAvailability availability);
  void advertisementReceived(const BleAdvertisement& advertisement);
  // A scan that ended by itself.
  void scanFailed(const QString& error);
  // `error` says why a link ended, where the system knows.
  void connectionChanged(const QString& deviceId, bool connected, const QString& error);
  void valueReceived(const QString& deviceId, const QString& characteristic,
                     const QByteArray& value);
};
