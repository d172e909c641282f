#pragma once

#include "color_draft.h"
#include "light_registry.h"

struct ColorSelection {
  qint64 revision = 0;  // Grows with every change.
  QList<VersionedColorSlot> targets;
};

struct DraftBeginResult {
  std::shared_ptr<ColorDraft> draft = {};
  std::optional<CommandRejection> rejection = {};  // Why there is no draft.
};

// Where picked colours become commands. Whoever changes lights selects their slots, begins a draft,
// stages a value and commits it; nothing is sent before. Every command is checked against its light
// just before it goes out.
//
// Lives as long as its page. What was committed as final goes on without it.
class ColorWriteSession : public std::enable_shared_from_this<ColorWriteSession> {
 public:
  // Both must outlive the work that is under way.
  ColorWriteSession(LightRegistry& lights, DeviceColorWriter& writer)
      : lights_(lights), writer_(writer) {}
  ~ColorWriteSession() { dispose(); }

  // Another selection leaves the current draft behind.
  std::optional<CommandRejection> setSelection(const QList<VersionedColorSlot>& targets);
  void clearSelection();
  const ColorSelection& selection() const { return selection_; }

  // A new draft takes the place of the current one, whose commit goes on.
  DraftBeginResult beginDraft(LightingStep kind);
  // Replaces what was staged before.
  std::optional<CommandRejection> stageValue(ColorDraft& draft, const ColorWriteValue& value);
  // Tells all lights at once; none waits for another. A draft that is committed as final can't be
  // cancelled any more.
  QCoro::Task<DraftCommitResult> commitDraft(std::shared_ptr<ColorDraft> draft, bool isFinal,
                                             LooksOfLights shows);
  // Gives the current draft up: of what it has committed, only what is on its way arrives.
  void endDraft();
  const std::shared_ptr<ColorDraft>& currentDraft() const { return current_; }

  // Forgets what has become impossible since: lights that have gone, slots that they lost.
  void prune();

  // Ends the session for good.
  void dispose();

 private:
  void select(const QList<VersionedColorSlot>& targets);
  std::optional<QList<SlotWriteCommand>> buildCommands(const ColorDraft& draft) const;
  std::optional<CommandRejection> validateCommand(const SlotWriteCommand& command, bool checkBasis);
  QCoro::Task<LightWriteResult> sendCommand(std::shared_ptr<ColorDraft> draft,
                                            SlotWriteCommand command, LooksOfLights shows);

  LightRegistry& lights_;
  DeviceColorWriter& writer_;
  ColorSelection selection_;
  std::shared_ptr<ColorDraft> current_;
  int lastDraftId_ = 0;
  bool isDisposed_ = false;
};
