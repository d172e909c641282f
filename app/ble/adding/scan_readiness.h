#pragma once

#include <QCoroTask>

#include "ble_adapter.h"
#include "ble_enums.h"
#include "observable.h"

class BlePermissionService;

// Whether lights can be looked for: Bluetooth has to be on, and some systems want to be asked
// before a program may use it.
class ScanReadiness : public QObject {
  Q_OBJECT
  OBSERVABLE(ScanReadiness, BleReadiness, state, storeState)

 public:
  ScanReadiness(std::shared_ptr<BleAdapter> adapter, BlePermissionService& permissions,
                Clock& clock);

  // Gives a computer that has just woken up a moment to switch Bluetooth on.
  QCoro::Task<bool> check();

 private:
  QCoro::Task<void> adapterSettled();

  const std::shared_ptr<BleAdapter> adapter_;
  BlePermissionService& permissions_;
  Clock& clock_;
  Subscription adapterStates_;
};
