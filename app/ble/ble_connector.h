#pragma once

#include <functional>
#include <map>

#include "ble_adapter.h"
#include "ble_scanner.h"

// Makes and ends the links to devices: one for each, however many ask for it.
class BleConnector : public std::enable_shared_from_this<BleConnector> {
 public:
  using Milliseconds = std::chrono::milliseconds;
  // A link that comes about, exists, or has just ended. Two links to one device are two objects.
  struct Link {
    StreamSource<AdapterConnectionStateUpdate> updates{
        StreamSource<AdapterConnectionStateUpdate>::Replay::KeepLast};
    bool followsPlugin = false;
    bool isConnected = false;
  };

  BleConnector(std::shared_ptr<BlePlugin> plugin, std::shared_ptr<BleScanner> scanner,
               Clock& clock);
  // Hears the key of each device whose link has ended.
  void onLinkEnded(std::function<void(const QString& key)> listener) {
    linkEnded_ = std::move(listener);
  }

  Stream<AdapterConnectionStateUpdate> connect(const QString& deviceId, Milliseconds limit);
  QCoro::Task<void> disconnect(QString deviceId);
  // None when the device is neither connected nor connecting.
  std::shared_ptr<Link> linkOf(const QString& deviceId) const;

 private:
  QCoro::Task<void> run(std::shared_ptr<Link> link, QString deviceId, Milliseconds limit);
  QCoro::Task<Failure> tryOnce(std::shared_ptr<Link> link, QString deviceId, Milliseconds limit);
  QCoro::Task<bool> cleanUpTimedOut(std::shared_ptr<Link> link, QString deviceId);
  QCoro::Task<void> disconnectNatively(QString deviceId, QFuture<void> before);
  void onConnectionChanged(const QString& deviceId, bool connected, const QString& error);
  void end(const QString& deviceId, const QString& error);
  bool isCurrent(const QString& deviceId, const std::shared_ptr<Link>& link) const;

  std::shared_ptr<BlePlugin> plugin_;
  std::shared_ptr<BleScanner> scanner_;
  Clock& clock_;
  std::function<void(const QString&)> linkEnded_ = [](const QString&) {};
  // By device key.
  std::map<QString, std::shared_ptr<Link>> links_;
  std::map<QString, QFuture<void>> disconnects_;
  QObject listener_;
};
