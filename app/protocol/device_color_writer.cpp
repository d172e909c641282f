#include "device_color_writer.h"

#include "light_session.h"
#include "log.h"
#include "reactive_ble_facade.h"

QCoro::Task<QList<LightingStepOutcome>> DeviceColorWriter::writeTarget(
    std::shared_ptr<BleDevice> light, QList<LightWriteStep> steps, Check check) {
  ReactiveBleFacade& queues = queues_;
  const auto hasBegun = std::make_shared<bool>(false);
  const auto rejection = [check, hasBegun, closed = closed_]() -> std::optional<CommandRejection> {
    return *closed ? CommandRejection::Disposed : check(*hasBegun);
  };
  const SendGuard isWanted = [rejection] { return !rejection(); };
  QList<LightingStepOutcome> outcomes;
  for (const LightWriteStep& step : steps) {
    if (const auto reason = rejection()) {
      outcomes << LightingStepOutcome{LightingStepStatus::Skipped, reason};
      break;
    }
    bool isSent = false;
    try {
      isSent = co_await sendStep(queues, light, step, isWanted);
    } catch (...) {
      appLog(QStringLiteral("[DeviceColorWriter] %1: %2")
                 .arg(light->deviceId(), describe(std::current_exception())));
      outcomes << LightingStepOutcome{LightingStepStatus::Failed};
      break;
    }
    if (!isSent) {
      outcomes << LightingStepOutcome{LightingStepStatus::Skipped,
                                      rejection().value_or(CommandRejection::Cancelled)};
      break;
    }
    *hasBegun = true;
    outcomes << LightingStepOutcome{light->isMock() ? LightingStepStatus::Simulated
                                                    : LightingStepStatus::TransportAccepted};
  }
  co_return outcomes;
}

QCoro::Task<bool> DeviceColorWriter::sendStep(ReactiveBleFacade& queues,
                                              std::shared_ptr<BleDevice> light, LightWriteStep step,
                                              SendGuard guard) {
  if (light->isMock()) co_return true;
  const QFuture<void> queued =
      queues.writeQueueFor(light->deviceId()).enqueue(step.packet, step.mode);
  const Failure refused = co_await failureOf(queued);
  if (!refused) co_return true;
  // Named, because GCC 12 destroys twice what is made inside a waiting expression.
  const SendOptions options{.withoutResponse = step.mode == BleWriteMode::WithoutResponse,
                            .guard = guard};
  co_return co_await light->session().send(step.packet, options);
}
