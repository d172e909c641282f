/*
 * Declares the BlePlugin that works on the computer's own Bluetooth adapter. Requests come in as
 * overridden calls that return futures, while events without a request leave through the signals
 * of the base class. The radio, the current scan and the links by address are the state these
 * calls share.
 */
#pragma once

#include <QBluetoothDeviceDiscoveryAgent>
#include <QBluetoothLocalDevice>
#include <map>
#include <memory>

#include "ble_plugin.h"
#include "bluetooth_service.h"
#include "clock.h"

// Enough for links_, since a shared_ptr remembers how to delete its object from where it was
// created.
class QtBleLink;

// The computer's own Bluetooth, through Qt.
class QtBlePlugin final : public BlePlugin {
  Q_OBJECT

 public:
  explicit QtBlePlugin(Clock& clock);
  ~QtBlePlugin() override;

  QFuture<BleAvailability> availability() override;
  QFuture<void> startScan() override;
  QFuture<void> stopScan() override;
  QFuture<void> connectDevice(const QString& deviceId, Milliseconds limit) override;
  QFuture<void> disconnectDevice(const QString& deviceId, Milliseconds limit) override;
  QFuture<QList<BleService>> discoverServices(const QString& deviceId, Milliseconds limit) override;
  QFuture<void> subscribe(const AdapterQualifiedCharacteristic& target, BleSubscription kind,
                          Milliseconds limit) override;
  QFuture<void> write(const AdapterQualifiedCharacteristic& target, const QByteArray& bytes,
                      BleWriteMode mode, Milliseconds limit) override;
  QFuture<int> requestMtu(const QString& deviceId, int wanted) override;
  QFuture<void> pair(const QString& deviceId, Milliseconds limit) override;
  QFuture<void> unpair(const QString& deviceId, Milliseconds limit) override;
  QFuture<bool> isPaired(const QString& deviceId, Milliseconds limit) override;

 private:
  void findRadio();
  void followService();
  void onDeviceHeard(const QBluetoothDeviceInfo& device);
  template <typename Ask>
  auto onLink(const QString& deviceId, Ask ask);

  // Also handed to each link, so it must outlive the plugin and its links.
  Clock& clock_;
  // Shared with the calls that use them: inside these Qt for Windows serves other events, and one
  // of them may lead back here.
  std::shared_ptr<QBluetoothLocalDevice> radio_;
  std::shared_ptr<QBluetoothDeviceDiscoveryAgent> scan_;
  bool isScanWanted_ = false;
  // Keyed by the parsed address and not by text, so that ids differing only in case find the same
  // link.
  std::map<QBluetoothAddress, std::shared_ptr<QtBleLink>> links_;
  // Null until the first connectDevice().
  std::unique_ptr<BluetoothService> service_;
  Timer news_;
};
