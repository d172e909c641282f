/*
 * Sums up the steps taken for one light as a single outcome, and the lights as a verdict on the
 * whole commit.
 */
#include "color_draft.h"

#include <algorithm>

bool SlotWriteCommand::repeatsColors() const {
  const auto* colors = std::get_if<QMap<int, Chromaticity>>(&payload);
  // With 5 colours in the payload and 2 target slots, 3 are repeats. A white holds no map and
  // gives false.
  return colors && colors->size() > targetSlots.size();
}

LightWriteOutcome LightWriteResult::outcome() const {
  const auto count = [this](auto has) { return std::count_if(steps.begin(), steps.end(), has); };
  const auto withStatus = [&count](LightingStepStatus status) {
    return count([status](const LightingStepOutcome& step) { return step.status == status; });
  };
  const auto simulated = withStatus(LightingStepStatus::Simulated);
  const auto accepted = simulated + withStatus(LightingStepStatus::TransportAccepted);
  if (accepted > 0) {
    // Two accepted steps of three are Partial, whatever became of the third.
    if (accepted < steps.size()) return LightWriteOutcome::Partial;
    return simulated == accepted ? LightWriteOutcome::Simulated
                                 : LightWriteOutcome::TransportAccepted;
  }
  // One failure outranks cancelled steps. With no steps at all the outcome is Rejected.
  if (withStatus(LightingStepStatus::Failed) > 0) return LightWriteOutcome::Failed;
  const bool isCancelled = count([](const LightingStepOutcome& step) {
    return step.reason == CommandRejection::Cancelled || step.reason == CommandRejection::Disposed;
  });
  return isCancelled ? LightWriteOutcome::Cancelled : LightWriteOutcome::Rejected;
}

bool LightWriteResult::isAccepted() const {
  const LightWriteOutcome made = outcome();
  return made == LightWriteOutcome::Simulated || made == LightWriteOutcome::TransportAccepted;
}

bool DraftCommitResult::allAccepted() const {
  // `all_of` is true for an empty list, so a commit without lights has to be ruled out first.
  return !rejection && !lights.isEmpty() &&
         std::all_of(lights.begin(), lights.end(), std::mem_fn(&LightWriteResult::isAccepted));
}
