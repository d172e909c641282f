#pragma once

#include <map>

#include "ble_adapter.h"
#include "ble_packet.h"
#include "tasks.h"

// The place for a Bluetooth interface of the system that keeps its own connections. Colours would
// reach the lights through it, one write after the other. There is none yet: each of its operations
// says so, and colours go the way of all other commands.
class ReactiveBlePlatform {
 public:
  virtual ~ReactiveBlePlatform() = default;

  // A failure, not an error that is thrown: where there is no such interface, each colour asks.
  virtual QFuture<Failure> initialize();
  virtual QFuture<QList<BleService>> getDiscoverServices(const QString& deviceId);
  virtual QFuture<void> writeCharacteristic(const AdapterQualifiedCharacteristic& target,
                                            const QByteArray& bytes, BleWriteMode mode);
  virtual Stream<AdapterConnectionStateUpdate> connectionUpdates() const { return {}; }
};

class BleWriteQueue;

// Must outlive the work that it is asked for.
class ReactiveBleFacade {
 public:
  // A characteristic found on a device, until the device disconnects.
  struct CachedCharacteristic {
    QString service;
    QString id;
    std::shared_ptr<const bool> valid;

    bool isValid() const { return *valid; }
  };

  ReactiveBleFacade(std::unique_ptr<ReactiveBlePlatform> platform, Clock& clock);
  ~ReactiveBleFacade();

  // One for each device.
  BleWriteQueue& writeQueueFor(const QString& deviceId);

  // The system is asked once for each connection of the device. Empty when the device disconnected
  // before the answer came.
  QFuture<QList<CachedCharacteristic>> serviceSnapshot(const QString& deviceId);
  // Fails unless exactly one characteristic matches. Short ids match long ones.
  QCoro::Task<CachedCharacteristic> resolveSingleCharacteristic(
      AdapterQualifiedCharacteristic reference);

  // Never throws.
  QCoro::Task<Failure> write(AdapterQualifiedCharacteristic target, QByteArray bytes,
                             BleWriteMode mode);

 private:
  struct Connection {
    std::shared_ptr<bool> valid;
    Shared<QList<CachedCharacteristic>> characteristics;
  };

  QCoro::Task<QList<CachedCharacteristic>> discover(QString deviceId, std::shared_ptr<bool> valid);
  void forget(const QString& deviceId);

  std::unique_ptr<ReactiveBlePlatform> platform_;
  Clock& clock_;
  Shared<Failure> initialized_;
  std::map<QString, std::unique_ptr<BleWriteQueue>> queues_;
  std::map<QString, std::unique_ptr<Connection>> connections_;
  Subscription connectionUpdates_;
};

// Writes to one light, in order, and never so fast that the light falls behind.
class BleWriteQueue {
 public:
  BleWriteQueue(ReactiveBleFacade& facade, const QString& deviceId, Clock& clock);

  // Done when the packet is written, or why it was not; the next write comes all the same.
  QFuture<Failure> enqueue(const BlePacket& packet, BleWriteMode mode);

 private:
  QCoro::Task<Failure> write(QByteArray frame, BleWriteMode mode);

  ReactiveBleFacade& facade_;
  const AdapterQualifiedCharacteristic target_;
  Clock& clock_;
  SerialQueue queue_;
  std::optional<std::chrono::milliseconds> lastWrite_;
};
