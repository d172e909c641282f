#pragma once

#include "adding_enums.h"
#include "container.h"
#include "device_manager.h"
#include "pairing_session.h"
#include "scan_candidates.h"
#include "scan_readiness.h"

// Adds new lights. It looks for lights that nobody has added yet, takes the nearest of them after a
// few seconds, gets it to let us in, and stores it: one light a run. Known lights do not reconnect
// while it is there, since both would need the radio.
class ScanController : public PageController {
  Q_OBJECT
  OBSERVABLE(ScanController, bool, isScanning, storeScanning, false)
  OBSERVABLE(ScanController, PairingSessionPhase, pairingPhase, storePairingPhase)
  // What keeps lights from being found or added.
  OBSERVABLE(ScanController, CommissioningProblem, scanIssue, storeScanIssue)
  // Added since the page was opened.
  OBSERVABLE(ScanController, DeviceList, commissionedDevices, storeCommissionedDevices)

 public:
  using IsHalfUpdated = std::function<bool(const QString& deviceId)>;

  // `refused` outlives the page: the lights that would not let us in, by their ids in lower case.
  ScanController(
      LightServices& services, DeviceManager& devices, ReconnectScheduler& reconnects,
      BlePermissionService& permissions, QStringList& refused,
      IsHalfUpdated isHalfUpdated = [](const QString&) { return false; });

  // What the whole of it is doing.
  ScanFlowPhase scanPhase() const;
  QList<ScanCandidate> candidates() const { return candidates_.list(); }
  BleReadiness readiness() const { return readiness_.state(); }
  // A light is on its way from the air into the list of lights.
  bool isPairingActive() const;

  // Never fails: `scanIssue` and `readiness` tell what is in the way. While a light is being added,
  // the scan begins afterwards.
  void startScan(bool resetResults = true);
  QCoro::Task<void> stopScan();
  // Stops looking while nobody can see the application.
  void setVisible(bool isVisible);

  // Removes a light from everywhere, so that it can be found again.
  void forgetDevice(const std::shared_ptr<BleDevice>& device);

 signals:
  void scanPhaseChanged();
  void readinessChanged();

 protected:
  void onInit() override;
  void onClose() override;

 private:
  QCoro::Task<void> beginScan(bool resetResults);
  QCoro::Task<void> quietenRadio();
  void onReadinessChanged();
  void recoverScanning();
  void onScanResult(const AdapterScanResult& result);
  void onScanError(const std::exception_ptr& error);

  void onDiscoveryTick();
  QCoro::Task<void> completeDiscovery();
  QCoro::Task<void> commissionNearest();
  QCoro::Task<void> commission(std::shared_ptr<BleDevice> light);
  QCoro::Task<bool> store(std::shared_ptr<BleDevice> light);
  void reportFailure(const BleDevice& light, const PairingFailure& failure);

  LightServices& services_;
  DeviceManager& devices_;
  ReconnectScheduler& reconnects_;
  QStringList& refused_;
  const IsHalfUpdated isHalfUpdated_;
  std::optional<ReconnectPause> reconnectPause_;

  const std::shared_ptr<BleAdapter> adapter_;
  ScanReadiness readiness_;
  Subscription scan_;
  ScanCandidates candidates_;
  Timer discovery_;
  int discoveryTicks_ = 0;

  bool isStarting_ = false;
  bool isCompleting_ = false;  // From the end of a scan until its light is added.
  bool isScanPostponed_ = false;
  bool wasInterrupted_ = false;
  std::shared_ptr<PairingSession> session_;
};
