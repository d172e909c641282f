#pragma once

#include <QBluetoothDeviceInfo>
#include <QLowEnergyController>
#include <QLowEnergyService>
#include <map>
#include <memory>

#include "ble_plugin.h"
#include "tasks.h"

// One connection to one device, from the attempt to the end. Qt tells neither which of several
// requests failed nor why, so there is never more than one on its way.
class QtBleLink : public QObject, public std::enable_shared_from_this<QtBleLink> {
  Q_OBJECT

 public:
  using Milliseconds = BlePlugin::Milliseconds;

  QtBleLink(const QBluetoothDeviceInfo& device, Clock& clock);
  ~QtBleLink() override;

  QCoro::Task<void> open(Milliseconds limit);
  // Also ends an attempt to open, and whatever is on its way.
  void close();

  QCoro::Task<QList<BleService>> discoverServices(Milliseconds limit);
  QCoro::Task<void> subscribe(AdapterQualifiedCharacteristic target, BleSubscription kind,
                              Milliseconds limit);
  QCoro::Task<void> write(AdapterQualifiedCharacteristic target, QByteArray bytes,
                          BleWriteMode mode, Milliseconds limit);
  // Negative when the system does not tell.
  int mtu() const { return controller_->mtu(); }

 signals:
  void opened();
  // Once, and only after `opened`.
  void closed(const QString& error);
  void valueReceived(const QString& characteristic, const QByteArray& value);

 private:
  // Starts a request and waits for what Qt makes of it. One without an answer ends the link.
  QCoro::Task<void> request(std::function<void()> start, Milliseconds limit);
  void onClosed();
  void follow(QLowEnergyService* service);
  QLowEnergyService* serviceOf(const AdapterQualifiedCharacteristic& target) const;
  QLowEnergyCharacteristic find(const AdapterQualifiedCharacteristic& target) const;

  Clock& clock_;
  std::unique_ptr<QLowEnergyController> controller_;
  std::map<QBluetoothUuid, std::unique_ptr<QLowEnergyService>> services_;
  SerialQueue requests_;
  Deferred<void> answer_;
  bool isOpen_ = false;
};

QString uuidText(const QBluetoothUuid& uuid);
