#pragma once

#include <QObject>
#include <optional>

#include "observable.h"

// Pins are dragged and merged, or the points of one are shown apart.
enum class WheelInteractionMode { Edit, Splitting };

struct ColorWheelFSMState {
  WheelInteractionMode mode = WheelInteractionMode::Edit;
  std::optional<int> draggedSlot = {};     // Slots of the active light.
  std::optional<int> mergeCandidate = {};  // Where a drop would merge.
  std::optional<int> splitSlot = {};       // Whose pin is shown apart.

  bool operator==(const ColorWheelFSMState&) const = default;
};

// Which part of a gesture on the wheel is under way.
class ColorWheelFSM : public QObject {
  Q_OBJECT
  OBSERVABLE(ColorWheelFSM, ColorWheelFSMState, state, store)

 public:
  bool isSplitting() const { return state().mode == WheelInteractionMode::Splitting; }

  void onDragStart(int slot);
  void onMergeCandidate(int dragged, int target);
  void clearMergeCandidate();
  void onMergeCommit(int dragged, int target);
  void onDragEnd(int slot);
  void onSplitEnter(int slot);
  void onSplitExit();
  void cancelInteraction();

 private:
  void log(const QString& transition) const;
};
