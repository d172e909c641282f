#pragma once

#include <QSet>
#include <map>

#include "ble_adapter.h"
#include "ble_device.h"

// The name that a light is made with, "vantrel (1A2B)". Its owner may have given it another, which
// it says a moment later.
bool isFallbackDeviceName(const QString& name);

// What one of our lights says of itself before anybody is connected to it.
struct AdvertisedLight {
  int iconCode;
  QString name;

  // None for everything else that advertises.
  static std::optional<AdvertisedLight> fromAdapterScanResult(const AdapterScanResult& result);
};

struct ScanCandidate {
  std::shared_ptr<BleDevice> device;
  std::optional<bool> pairable;  // Absent where the system cannot tell.

  bool operator==(const ScanCandidate&) const = default;
};

// The lights that a scan has found, the nearest first, but after all others those that have refused
// before, in turn. One that has not said its own name yet is held back for a moment.
class ScanCandidates : public QObject {
  Q_OBJECT
  OBSERVABLE(ScanCandidates, QList<ScanCandidate>, list, storeList)

 public:
  // `refused` has the ids in lower case, that of the last one last.
  ScanCandidates(LightServices& services, const QStringList& refused)
      : services_(services), refused_(refused) {}

  void hear(const AdapterScanResult& result);
  void remove(const QString& deviceId);
  void clear();
  // Those that are still held back.
  void removeNameless();

 private:
  struct Found {
    explicit Found(Clock& clock) : nameWait(clock) {}

    ScanCandidate candidate;
    bool isListed = false;
    Timer nameWait;
  };
  void refreshList();

  LightServices& services_;
  const QStringList& refused_;
  std::map<QString, Found> found_;  // By id in lower case.
};
