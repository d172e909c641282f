#pragma once

#include "ble_device.h"
#include "light_write_steps.h"
#include "lighting_enums.h"

class ReactiveBleFacade;

struct LightingStepOutcome {
  LightingStepStatus status;
  std::optional<CommandRejection> reason = {};  // Why it was skipped.

  bool operator==(const LightingStepOutcome&) const = default;
};

// Brings what is picked on the colour wheel to the lights: by the system's own write queue where
// there is one, else on the road of all other commands.
class DeviceColorWriter {
 public:
  // Why a write must not go on, if so. After its first step the light no longer shows what it
  // showed when the write began: that is no reason any more.
  using Check = std::function<std::optional<CommandRejection>(bool hasBegun)>;

  explicit DeviceColorWriter(ReactiveBleFacade& queues) : queues_(queues) {}
  ~DeviceColorWriter() { close(); }

  // One step after the other, up to the first that does not succeed. Never throws.
  QCoro::Task<QList<LightingStepOutcome>> writeTarget(std::shared_ptr<BleDevice> light,
                                                      QList<LightWriteStep> steps, Check check);
  // What is under way ends before its next step.
  void close() { *closed_ = true; }

 private:
  static QCoro::Task<bool> sendStep(ReactiveBleFacade& queues, std::shared_ptr<BleDevice> light,
                                    LightWriteStep step, SendGuard guard);

  ReactiveBleFacade& queues_;
  std::shared_ptr<bool> closed_ = std::make_shared<bool>(false);
};
