#include "device_color_writer.h"

#include "light_session.h"
#include "log.h"
#include "reactive_ble_facade.h"

namespace {

QCoro::Task<QList<LightingStepOutcome>> skipped(CommandRejection reason) {
  co_return QList<LightingStepOutcome>{{LightingStepStatus::Skipped, reason}};
}

}  // namespace

QCoro::Task<QList<LightingStepOutcome>> DeviceColorWriter::send(std::shared_ptr<BleDevice> light,
                                                                MakeSteps steps, Check check) {
  std::shared_ptr<Lane>& known = lanes_[light->deviceId()];
  if (!known) known = std::make_shared<Lane>();
  const std::shared_ptr<Lane> lane = known;
  const int turn = ++lane->newest;
  // Named, because GCC 12 destroys twice what is made inside a waiting expression.
  const std::function<QCoro::Task<QList<LightingStepOutcome>>()> work =
      [this, light, steps, check, lane, turn, closed = closed_] {
        if (turn == lane->newest && !*closed) return writeTarget(light, steps(), check);
        return skipped(*closed ? CommandRejection::Disposed : CommandRejection::Cancelled);
      };
  co_return co_await lane->queue.run(work);
}

QCoro::Task<QList<LightingStepOutcome>> DeviceColorWriter::writeTarget(
    std::shared_ptr<BleDevice> light, QList<LightWriteStep> steps, Check check) {
  ReactiveBleFacade& queues = queues_;  // The writer may be gone before its last step.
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
    // Until now the screens have shown the picked colour on a light that is off.
    if (step.kind == LightingStep::Power) light->settle(step.shows);
    outcomes << LightingStepOutcome{light->isMock() ? LightingStepStatus::Simulated
                                                    : LightingStepStatus::TransportAccepted};
  }
  co_return outcomes;
}

QCoro::Task<bool> DeviceColorWriter::sendStep(ReactiveBleFacade& queues,
                                              std::shared_ptr<BleDevice> light, LightWriteStep step,
                                              SendGuard guard) {
  Failure refused;
  if (!light->isMock()) {
    const QFuture<Failure> queued =
        queues.writeQueueFor(light->deviceId()).enqueue(step.packet, step.mode);
    refused = co_await queued;
  }
  if (!refused) {
    light->learn(step.shows);
    co_return true;
  }
  // Always confirmed: a write without response counts as done at once, and a slow light would be
  // told more and more that it has not taken yet.
  const SendOptions options{.guard = guard, .shows = step.shows};
  co_return co_await light->session().send(step.packet, options);
}
