#pragma once

#include <functional>

#include "adding_enums.h"
#include "ble_device.h"
#include "reconnect_scheduler.h"
#include "tasks.h"

// Why a light could not be commissioned.
struct PairingFailure {
  PairingFailureStage stage;
  PairingFailureCause cause;
  QString reason;
  QString cleanupError = {};  // When even the disconnection failed.
};

PairingFailureCause classifyPairingFailure(const std::exception_ptr& error);

// One attempt to be let in by a light that was just found. Whoever runs it keeps it alive.
class PairingSession {
 public:
  using PhaseListener = std::function<void(PairingSessionPhase)>;

  PairingSession(std::shared_ptr<BleDevice> light, ReconnectScheduler& reconnects,
                 PhaseListener listener);

  // None when the light has let us in. After a failure it is disconnected.
  QCoro::Task<std::optional<PairingFailure>> run();
  // Lets go of the light; run() ends soon after.
  void cancel();

 private:
  void enter(PairingSessionPhase phase, const QString& why = {});
  PairingFailure cancelled();
  QCoro::Task<PairingFailure> cleanUp(PairingFailureStage stage, Failure failure);

  const std::shared_ptr<BleDevice> light_;
  ReconnectScheduler& reconnects_;
  const PhaseListener listener_;
  bool isCancelled_ = false;
};
