#pragma once

#include <QHash>

#include "ble_device.h"
#include "light_write_steps.h"
#include "lighting_enums.h"
#include "tasks.h"

class ReactiveBleFacade;

struct LightingStepOutcome {
  LightingStepStatus status;
  std::optional<CommandRejection> reason = {};  // Why it was skipped.

  bool operator==(const LightingStepOutcome&) const = default;
};

// Brings what is picked on the colour wheel to the lights, on the road of all other commands. (It
// asks a write queue of the system first, but no system that we know has one.) A light is told one
// thing at a time; lights don't wait for each other.
class DeviceColorWriter {
 public:
  // Why a write must not go on, if so. After its first step the light no longer shows what it
  // showed when the write began: that is no reason any more.
  using Check = std::function<std::optional<CommandRejection>(bool hasBegun)>;

  explicit DeviceColorWriter(ReactiveBleFacade& queues) : queues_(queues) {}
  ~DeviceColorWriter() { close(); }

  // Made when the light's turn has come: it may be on by then.
  using MakeSteps = std::function<QList<LightWriteStep>()>;

  // Waits until the light has taken what it was told before. Skipped as cancelled when something
  // newer for the same light has come meanwhile.
  QCoro::Task<QList<LightingStepOutcome>> send(std::shared_ptr<BleDevice> light, MakeSteps steps,
                                               Check check);
  // One step after the other, up to the first that does not succeed. Never throws.
  QCoro::Task<QList<LightingStepOutcome>> writeTarget(std::shared_ptr<BleDevice> light,
                                                      QList<LightWriteStep> steps, Check check);
  // What is under way ends before its next step.
  void close() { *closed_ = true; }

 private:
  struct Lane {
    SerialQueue queue;
    int newest = 0;
  };

  static QCoro::Task<bool> sendStep(ReactiveBleFacade& queues, std::shared_ptr<BleDevice> light,
                                    LightWriteStep step, SendGuard guard);

  ReactiveBleFacade& queues_;
  QHash<QString, std::shared_ptr<Lane>> lanes_;  // By device id.
  std::shared_ptr<bool> closed_ = std::make_shared<bool>(false);
};
