#pragma once

#include <map>

#include "ble_adapter.h"
#include "ble_connector.h"
#include "ble_scanner.h"

// The adapter for every system. It owes its name to the system whose habits it has learned: there a
// connection works best to a device that was heard a moment ago, and some lights want to be paired.
class WindowsBleAdapter final : public BleAdapter,
                                public std::enable_shared_from_this<WindowsBleAdapter> {
 public:
  static std::shared_ptr<WindowsBleAdapter> create(std::shared_ptr<BlePlugin> plugin, Clock& clock);

  Stream<AdapterScanResult> startScan() override { return scanner_->start(); }
  QFuture<void> stopScan() override { return toFuture(scanner_->stop()); }
  bool isScanning() const override { return scanner_->isScanning(); }

  Stream<AdapterConnectionStateUpdate> connectToDevice(const QString& deviceId,
                                                       Milliseconds limit) override;
  QFuture<void> disconnectDevice(const QString& deviceId) override;
  bool isConnected(const QString& deviceId) const override;

  QFuture<QList<AdapterService>> discoverServices(const QString& deviceId) override;
  Stream<QByteArray> subscribeToCharacteristic(
      const AdapterQualifiedCharacteristic& target) override;
  QFuture<void> awaitPendingSubscriptions(const QString& deviceId) override;
  QFuture<void> writeWithResponse(const AdapterQualifiedCharacteristic& target,
                                  const QByteArray& bytes) override;
  QFuture<void> writeWithoutResponse(const AdapterQualifiedCharacteristic& target,
                                     const QByteArray& bytes) override;
  void keepPairing(const QString& deviceId) override;
  QFuture<int> getMtu(const QString& deviceId) override;

  QFuture<AdapterBluetoothState> bluetoothState() override;
  QFuture<AdapterBluetoothState> refreshAdapterState() override;
  Stream<AdapterBluetoothState> adapterStateStream() const override { return states_.stream(); }

 private:
  using Values = StreamSource<QByteArray>;
  // What the adapter remembers about the characteristics of one device.
  struct Device {
    bool offersInput = false;    // A keyboard or a mouse.
    bool isOnProbation = false;  // Paired for this link, and nobody knows yet what it is.
    QSet<QString> indicating;    // These can indicate but not notify.
    std::map<QString, std::shared_ptr<Values>> values;
    QFuture<void> subscriptions;  // The last of them, which waits for those before.
    std::exception_ptr subscribeError;
  };

  WindowsBleAdapter(std::shared_ptr<BlePlugin> plugin, Clock& clock);
  void forgetLink(const QString& key);
  Device& deviceOf(const QString& deviceId) { return devices_[bleDeviceKey(deviceId)]; }

  QCoro::Task<QList<AdapterService>> discover(QString deviceId);
  QCoro::Task<void> subscribe(AdapterQualifiedCharacteristic target, std::shared_ptr<Values> values,
                              QFuture<void> before);
  QCoro::Task<void> checkSubscriptions(QString deviceId);

  QCoro::Task<void> write(AdapterQualifiedCharacteristic target, QByteArray bytes,
                          BleWriteMode mode);
  QFuture<void> writeNatively(const AdapterQualifiedCharacteristic& target, const QByteArray& bytes,
                              BleWriteMode mode);
  QCoro::Task<Failure> pairAndWrite(AdapterQualifiedCharacteristic target, QByteArray bytes);
  QCoro::Task<void> unpair(QString deviceId);
  QCoro::Task<int> askMtu(QString deviceId);

  QCoro::Task<void> askFirstState();
  QCoro::Task<AdapterBluetoothState> currentState();
  QCoro::Task<AdapterBluetoothState> askState();
  void setState(AdapterBluetoothState state);

  std::shared_ptr<BlePlugin> plugin_;
  std::shared_ptr<BleScanner> scanner_;
  std::shared_ptr<BleConnector> connector_;
  std::map<QString, Device> devices_;  // By device key.
  AdapterBluetoothState state_ = AdapterBluetoothState::Unknown;
  bool wasToldState_ = false;
  StreamSource<AdapterBluetoothState> states_;
  QFuture<void> firstState_;
  QObject listener_;
};
