#pragma once

#include <QSet>
#include <map>

#include "ble_adapter.h"
#include "tasks.h"

// What advertises around us. One native scan serves the application's own scan and connections that
// wait for their light to be heard.
class BleScanner : public std::enable_shared_from_this<BleScanner> {
 public:
  BleScanner(std::shared_ptr<BlePlugin> plugin, Clock& clock);

  Stream<AdapterScanResult> start();
  QCoro::Task<void> stop();
  bool isScanning() const { return scanning_; }

  // Within the last three seconds. Devices are named by their key.
  bool wasRecentlyAdvertised(const QString& key) const;
  // The next wait for it will be a real one.
  void forgetLastSeen(const QString& key) { lastSeen_.erase(key); }

  // Systems connect much better to a device that they have just heard. Scans until it advertises,
  // for five seconds at most, unless it is heard anyway. Never fails.
  QCoro::Task<void> awaitAdvertisement(QString key);
  void stopWaitingFor(const QString& key);

 private:
  using Milliseconds = std::chrono::milliseconds;

  // All that the advertisements of one scan have said about a device.
  struct Heard {
    QString name;
    QHash<QString, QByteArray> serviceData;
  };
  struct Scan {
    int id;
    Milliseconds start;
    int packets = 0;
    QSet<QString> devices = {};
  };

  void onAdvertisement(const BleAdvertisement& advertisement);
  void record(const QString& key, const BleAdvertisement& advertisement);
  AdapterScanResult resultOf(const QString& key, const BleAdvertisement& advertisement) const;
  void endScan(const char* reason);
  QCoro::Task<void> startNatively(int id);
  void forgetPassersBy();
  QCoro::Task<void> startForConnections();
  QCoro::Task<void> stopForConnections();
  Milliseconds elapsedSince(Milliseconds start) const;

  std::shared_ptr<BlePlugin> plugin_;
  Clock& clock_;
  StreamSource<AdapterScanResult> results_;
  SerialQueue native_;  // Starts and stops never overlap.
  bool scanning_ = false;
  int lastScanId_ = 0;
  std::optional<Scan> scan_;

  int waitingConnections_ = 0;
  bool scansForConnections_ = false;
  std::map<QString, Deferred<void>> waits_;

  std::map<QString, Milliseconds> lastSeen_;
  QHash<QString, int> rssi_;
  QHash<QString, Heard> heard_;
  QObject listener_;  // Ends the listening with the scanner.
};
