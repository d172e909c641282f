#include "color_write_session.h"

#include <algorithm>

namespace {

VersionedLightIdentity lightOf(const VersionedColorSlot& target) {
  return {target.slot().light(), target.generation()};
}

QSet<int> slotsOf(const QList<VersionedColorSlot>& targets, const VersionedLightIdentity& light) {
  QSet<int> found;
  for (const VersionedColorSlot& target : targets) {
    if (lightOf(target) == light) found.insert(target.slot().slot());
  }
  return found;
}

bool isWhite(const LightEntry& light) {
  return std::holds_alternative<TemperatureColorTarget>(light.state.colorTarget);
}

std::optional<CommandRejection> supportOf(LightingStep kind, const LightCapabilities& can) {
  // Every light can be switched and made white, whatever it has told.
  CapabilitySupport support = CapabilitySupport::Supported;
  if (kind == LightingStep::Color) support = can.color;
  if (kind == LightingStep::Brightness) support = can.brightness;
  if (support == CapabilitySupport::Unknown) return CommandRejection::UnknownCapability;
  if (support == CapabilitySupport::Unsupported) return CommandRejection::Unsupported;
  return std::nullopt;
}

// Why this kind of change can't be made to these slots of a light, if so.
std::optional<CommandRejection> validateTarget(const std::optional<LightEntry>& light,
                                               qint64 capabilityRevision, LightingStep kind,
                                               const QSet<int>& targetSlots) {
  if (!light) return CommandRejection::InvalidTarget;
  const LightCapabilities& can = light->capabilities;
  if (can.revision != capabilityRevision) return CommandRejection::CapabilityChanged;
  if (!light->availability.controllable) return CommandRejection::Unavailable;
  if (!can.editableColorSlots) return CommandRejection::UnknownCapability;
  if (targetSlots.isEmpty() || !can.editableColorSlots->contains(targetSlots)) {
    return CommandRejection::InvalidTarget;
  }
  if (isWhite(*light) && targetSlots != QSet{0}) return CommandRejection::InvalidTarget;
  if (const auto missing = supportOf(kind, can)) return missing;
  const bool isPartOfWhite = kind == LightingStep::Temperature && targetSlots != QSet{0};
  return isPartOfWhite ? std::optional(CommandRejection::InvalidTarget) : std::nullopt;
}

QMap<int, Chromaticity> colorsOf(const ColorTarget& shown) {
  if (const auto* one = std::get_if<XyColorTarget>(&shown)) return {{0, one->color}};
  if (const auto* several = std::get_if<GradientColorTarget>(&shown)) return several->colors();
  return {};
}

// All colours of a light, with those that the draft changes. None when one is missing.
std::optional<QMap<int, Chromaticity>> colorsFor(const LightEntry& light,
                                                 const SlotColors& staged) {
  const QSet<int>& editable = *light.capabilities.editableColorSlots;
  QMap<int, Chromaticity> colors = colorsOf(light.state.colorTarget);
  for (const auto& [target, color] : staged.asKeyValueRange()) {
    if (lightOf(target) == light.state.identity) colors.insert(target.slot().slot(), color);
  }
  // Some lights report more colours than they have.
  colors.removeIf([&editable](QMap<int, Chromaticity>::iterator entry) {
    return !editable.contains(entry.key());
  });
  return colors.size() == editable.size() ? std::optional(colors) : std::nullopt;
}

QList<LightWriteStep> stepsOf(const SlotWriteCommand& command, const LookChange& shows, bool isOn) {
  if (const auto* white = std::get_if<KelvinTemperature>(&command.payload)) {
    return buildLightWriteSteps(white->kelvin(), shows, isOn);
  }
  QList<XyPoint> points;
  for (const Chromaticity& color : std::get<QMap<int, Chromaticity>>(command.payload)) {
    points << color.xy();
  }
  return buildLightWriteSteps(points, shows, isOn);
}

LightWriteResult skipped(const SlotWriteCommand& command, CommandRejection reason) {
  return {command.light, {{LightingStepStatus::Skipped, reason}}};
}

}  // namespace

// ---- The selection

std::optional<CommandRejection> ColorWriteSession::setSelection(
    const QList<VersionedColorSlot>& targets) {
  if (isDisposed_) return CommandRejection::Disposed;
  const auto isValid = [this](const auto& target) { return lights_.isSlotWritable(target); };
  if (!std::all_of(targets.begin(), targets.end(), isValid)) {
    clearSelection();
    return CommandRejection::InvalidTarget;
  }
  if (targets != selection_.targets) select(targets);
  return std::nullopt;
}

void ColorWriteSession::clearSelection() {
  if (!selection_.targets.isEmpty()) select({});
}

void ColorWriteSession::select(const QList<VersionedColorSlot>& targets) {
  current_.reset();
  selection_ = {selection_.revision + 1, targets};
}

void ColorWriteSession::prune() {
  const auto isLost = [this](const auto& slot) { return !lights_.isSlotWritable(slot); };
  QList<VersionedColorSlot> left = selection_.targets;
  left.removeIf(isLost);
  if (left.size() < selection_.targets.size()) select(left);
}

// ---- Drafts

DraftBeginResult ColorWriteSession::beginDraft(LightingStep kind) {
  if (isDisposed_) return {.rejection = CommandRejection::Disposed};
  prune();
  if (selection_.targets.isEmpty()) return {.rejection = CommandRejection::NoSelection};
  current_.reset();
  QList<LightEntry> lights;
  for (const VersionedColorSlot& target : selection_.targets) {
    const auto isThis = [&target](const LightEntry& light) {
      return light.state.identity == lightOf(target);
    };
    if (std::any_of(lights.begin(), lights.end(), isThis)) continue;
    const std::optional<LightEntry> light = lights_.resolveLight(lightOf(target));
    const auto refusal = validateTarget(light, light ? light->capabilities.revision : 0, kind,
                                        slotsOf(selection_.targets, lightOf(target)));
    if (refusal) return {.rejection = refusal};
    lights << *light;
  }
  current_ = std::make_shared<ColorDraft>(ColorDraft{
      .id = ++lastDraftId_, .kind = kind, .targets = selection_.targets, .lights = lights});
  return {.draft = current_};
}

std::optional<CommandRejection> ColorWriteSession::stageValue(ColorDraft& draft,
                                                              const ColorWriteValue& value) {
  if (isDisposed_) return CommandRejection::Disposed;
  if (current_.get() != &draft) return CommandRejection::Cancelled;
  if (const auto* colors = std::get_if<SlotColors>(&value)) {
    const auto isStaged = [colors](const auto& target) { return colors->contains(target); };
    if (draft.kind != LightingStep::Color || colors->size() != draft.targets.size() ||
        !std::all_of(draft.targets.begin(), draft.targets.end(), isStaged)) {
      return CommandRejection::InvalidDraft;
    }
  } else if (draft.kind != LightingStep::Temperature) {
    return CommandRejection::InvalidDraft;
  }
  draft.value = value;
  return std::nullopt;
}

void ColorWriteSession::endDraft() {
  if (const auto draft = std::exchange(current_, nullptr)) draft->isCancelled = !draft->isFinal;
}

void ColorWriteSession::dispose() {
  endDraft();
  isDisposed_ = true;
}

// ---- Commands

std::optional<QList<SlotWriteCommand>> ColorWriteSession::buildCommands(
    const ColorDraft& draft) const {
  QList<SlotWriteCommand> commands;
  for (const LightEntry& light : draft.lights) {
    SlotWriteCommand command{.light = light.state.identity,
                             .capabilityRevision = light.capabilities.revision,
                             .basis = light.state.colorTarget,
                             .targetSlots = slotsOf(draft.targets, light.state.identity)};
    if (const auto* staged = std::get_if<SlotColors>(&*draft.value)) {
      const auto colors = colorsFor(light, *staged);
      if (!colors) return std::nullopt;
      command.payload = *colors;
    } else {
      command.payload = std::get<KelvinTemperature>(*draft.value);
    }
    commands << command;
  }
  return commands;
}

std::optional<CommandRejection> ColorWriteSession::validateCommand(const SlotWriteCommand& command,
                                                                   bool checkBasis) {
  const auto* white = std::get_if<KelvinTemperature>(&command.payload);
  const std::optional<LightEntry> light = lights_.resolveLight(command.light);
  if (const auto refusal = validateTarget(light, command.capabilityRevision,
                                          white ? LightingStep::Temperature : LightingStep::Color,
                                          command.targetSlots)) {
    return refusal;
  }
  // What the light has reported meanwhile matters only where the command would undo it.
  if (checkBasis && command.repeatsColors() && light->state.colorTarget != command.basis) {
    return CommandRejection::ColorChanged;
  }
  const auto& range = light->capabilities.temperatureRange;
  if (!white || !range || (*white >= range->min() && *white <= range->max())) return std::nullopt;
  return CommandRejection::OutOfRange;
}

QCoro::Task<DraftCommitResult> ColorWriteSession::commitDraft(std::shared_ptr<ColorDraft> draft,
                                                              bool isFinal, LooksOfLights shows) {
  const auto alive = shared_from_this();
  if (isDisposed_) co_return DraftCommitResult{.rejection = CommandRejection::Disposed};
  if (current_ != draft) co_return DraftCommitResult{.rejection = CommandRejection::Cancelled};
  if (draft->isCommitting) co_return DraftCommitResult{.rejection = CommandRejection::Busy};
  const auto commands = draft->value ? buildCommands(*draft) : std::nullopt;
  if (!commands) co_return DraftCommitResult{.rejection = CommandRejection::InvalidDraft};

  draft->isCommitting = true;
  if (isFinal) current_.reset();
  std::vector<QFuture<LightWriteResult>> answers;
  for (const SlotWriteCommand& command : *commands) {
    answers.push_back(toFuture(sendCommand(draft, command, shows)));
  }
  DraftCommitResult result;
  for (const QFuture<LightWriteResult>& answer : answers) {
    const LightWriteResult light = co_await answer;
    result.lights << light;
  }
  draft->isCommitting = false;
  if (draft->isCancelled) result.rejection = CommandRejection::Cancelled;
  if (current_ == draft) current_.reset();
  co_return result;
}

QCoro::Task<LightWriteResult> ColorWriteSession::sendCommand(std::shared_ptr<ColorDraft> draft,
                                                             SlotWriteCommand command,
                                                             LooksOfLights shows) {
  const auto alive = shared_from_this();
  const auto light = lights_.lookup(command.light);
  if (!light) co_return skipped(command, CommandRejection::InvalidTarget);
  const DeviceColorWriter::Check check =
      [this, draft, command](bool hasBegun) -> std::optional<CommandRejection> {
    if (draft->isCancelled) return CommandRejection::Cancelled;
    return validateCommand(command, !hasBegun);
  };
  const DeviceColorWriter::MakeSteps steps = [device = light->device, command, shows] {
    return stepsOf(command, shows(*device), device->power());
  };
  const QList<LightingStepOutcome> made = co_await writer_.send(light->device, steps, check);
  co_return LightWriteResult{command.light, made};
}
