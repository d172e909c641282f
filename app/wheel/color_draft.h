#pragma once

#include <functional>
#include <variant>

#include "device_color_writer.h"
#include "light_entry.h"

// The colours that slots are to show. A draft needs one for each of its targets.
using SlotColors = QHash<VersionedColorSlot, Chromaticity>;
using ColorWriteValue = std::variant<SlotColors, KelvinTemperature>;
// How each light looks with its new value.
using LooksOfLights = std::function<LookChange(const BleDevice&)>;

// A change of colour or white in the making: what it is for, and how far it has come. Whoever began
// it hands it back with every step.
struct ColorDraft {
  const int id;  // Grows with every draft of a session.
  const LightingStep kind;
  const QList<VersionedColorSlot> targets;
  // The lights of the targets as they were when the draft began, in the order of the targets.
  const QList<LightEntry> lights;

  std::optional<ColorWriteValue> value = {};
  bool isCommitting = false;
  bool isCancelled = false;
  bool isFinal = false;  // It ends a gesture, and can't be cancelled any more.
  bool isTaken = false;  // By all of its lights.
};

// What one light is told.
struct SlotWriteCommand {
  VersionedLightIdentity light;
  qint64 capabilityRevision;
  ColorTarget basis;      // What the light showed when the draft began.
  QSet<int> targetSlots;  // What the draft changes of it.
  // All colours of the light, or its white.
  std::variant<QMap<int, Chromaticity>, KelvinTemperature> payload;

  // Colours that the draft leaves alone are sent again as they were.
  bool repeatsColors() const;
};

enum class LightWriteOutcome { Cancelled, Failed, Partial, Rejected, Simulated, TransportAccepted };

struct LightWriteResult {
  VersionedLightIdentity light;
  QList<LightingStepOutcome> steps;

  LightWriteOutcome outcome() const;
  // The light shows it.
  bool isAccepted() const;
};

struct DraftCommitResult {
  QList<LightWriteResult> lights = {};
  std::optional<CommandRejection> rejection = {};  // None when the commit ran to its end.

  bool allAccepted() const;
};
