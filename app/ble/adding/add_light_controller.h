#pragma once

#include <QtQml/qqml.h>

#include "added_lights.h"
#include "notices.h"
#include "scan_controller.h"

// The page on which people add lights: what it says while the ScanController works.
class AddLightController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(ble_enums::BleReadiness readiness READ readiness NOTIFY changed)
  // Before the first search, where the system wants to ask.
  Q_PROPERTY(bool asksForPermission READ asksForPermission NOTIFY changed)
  Q_PROPERTY(adding_enums::ScanFlowPhase phase READ phase NOTIFY changed)
  Q_PROPERTY(adding_enums::CommissioningProblem problem READ problem NOTIFY changed)
  Q_PROPERTY(bool isScanning READ isScanning NOTIFY changed)
  Q_PROPERTY(bool canRescan READ canRescan NOTIFY changed)
  Q_PROPERTY(bool canFinish READ canFinish NOTIFY changed)
  Q_PROPERTY(QString title READ title NOTIFY changed)
  Q_PROPERTY(QString subtitle READ subtitle NOTIFY changed)
  // What to do when a search has brought no light; empty when it has.
  Q_PROPERTY(QString nothingFound READ nothingFound NOTIFY changed)
  // Why the last light could not be added; empty when nothing failed.
  Q_PROPERTY(QString failure READ failure NOTIFY changed)
  Q_PROPERTY(QAbstractItemModel* addedLights READ addedLights CONSTANT)

 public:
  AddLightController(std::shared_ptr<ScanController> scan, BlePermissionService& permissions,
                     Notices& notices);

  BleReadiness readiness() const { return scan_->readiness(); }
  bool asksForPermission() const { return asksForPermission_; }
  ScanFlowPhase phase() const { return scan_->scanPhase(); }
  CommissioningProblem problem() const { return scan_->scanIssue(); }
  bool isScanning() const { return scan_->isScanning(); }
  bool canRescan() const { return !isBusy(); }
  bool canFinish() const { return !scan_->isPairingActive(); }
  QString title() const;
  QString subtitle() const;
  QString nothingFound() const;
  QString failure() const;
  QAbstractItemModel* addedLights() { return &addedLights_; }

  Q_INVOKABLE void requestPermission();
  Q_INVOKABLE void rescan();
  Q_INVOKABLE void openBluetoothSettings();

 signals:
  void changed();

 protected:
  void onInit() override;

 private:
  bool isBusy() const { return scan_->isScanning() || scan_->isPairingActive(); }
  bool isConnecting() const;
  QCoro::Task<void> begin();
  QCoro::Task<void> askForPermission();

  const std::shared_ptr<ScanController> scan_;
  BlePermissionService& permissions_;
  Notices& notices_;
  bool asksForPermission_ = false;
  AddedLights addedLights_;
  int addedBefore_ = 0;  // By earlier searches.
};
