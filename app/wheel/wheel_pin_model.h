#pragma once

#include <functional>

#include "pin_board.h"
#include "wheel_element.h"

// Who chose the pins that are chosen.
enum class PinSelectionSource { Programmatic, Pin, SplitDrag };

// The pins on the colour wheel: which elements share one, which are chosen, and what happens while
// one is carried. It knows no lights; whoever listens changes them.
class WheelPinModel : public PinBoard {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its wheel")

 public:
  using PinBoard::PinBoard;

  // ---- What is on the wheel

  // Elements that are being carried stay where they are. If one of them is gone, so is the drag.
  // `activeDevice` is the light that the wheel shows.
  void setLayout(const WheelLayout& layout, const QString& activeDevice);
  const QList<HuxElementGroup>& groups() const { return groups_; }
  const ElementIds& highlighted() const { return highlighted_; }
  const ElementIds& draggedElements() const { return dragged_; }
  QPointF positionOf(const ColorPickerElementId& id) const { return layout_.positions.value(id); }

  // ---- What is allowed

  std::function<bool(const HuxElementGroup& group)> mayDrag;
  std::function<bool(const HuxElementGroup& dragged, const HuxElementGroup& target)> mayMerge;

  // ---- What others change

  // The drag goes on with these elements instead.
  void startGroupDrag(const ElementIds& elements);
  void closeSplit();

 signals:
  // Listeners may cancel the drag that caused it.
  void pinsSelected(const ElementIds& elements, PinSelectionSource source);
  void dragStarted(const ElementIds& elements, PinSelectionSource source);
  void dragMoved(QPointF place);
  void hovered(const ElementIds& target);  // Empty where a drop would merge nothing.
  void dropped(QPointF place, const ElementIds& target);
  void dragCancelled();
  void splitGroupChanged(const QString& groupId);  // Empty when no group lies open.

 protected:
  void tapPin(const QString& key) override;
  void tapBeside() override { closeSplit(); }
  bool canDrag(const QString& key) const override;
  bool beginDrag(const QString& key) override;
  void moveDraggedPin(QPointF place) override;
  void dropDraggedPin() override;
  void cancelDrag() override;

 private:
  // Keeps the dragged pin from merging at once with those that it lay upon.
  struct OverlapGuard {
    double initialDistance;
    bool strict;
    double maxDistance;
    bool released = false;
  };

  const HuxElementGroup* groupOf(const QString& id) const;
  const HuxElementGroup* groupWithPin(const QString& key) const;
  const HuxElementGroup* draggedGroup() const;
  bool isHighlighted(const HuxElementGroup& group) const;
  QString keyOf(const HuxElementGroup& group) const;

  void select(const ElementIds& elements);
  void highlight(const ElementIds& elements, PinSelectionSource source);
  void setSplitGroup(const QString& groupId, Qt::ConnectionType told = Qt::DirectConnection);
  void rebuildGroups(const ElementIds& together = {});
  void setHoverTarget(const HuxElementGroup* group);
  const HuxElementGroup* findMergeCandidate(QPointF place);
  void armOverlapGuard(QPointF start, std::optional<QPointF> home = {});
  bool overlapGuardHolds(const HuxElementGroup& group, QPointF place);
  void forgetDrag();

  void showPins(std::optional<QPointF> origin = {});
  PinLook pinOf(const HuxElementGroup& group) const;
  PinLook splitPinOf(const WheelElement& member) const;
  QString identifierOf(const HuxElementGroup& group) const;
  QString nameOf(const WheelElement& element) const;
  QPointF splitPlace(qsizetype index, qsizetype count) const;

  WheelLayout layout_;
  QString activeDevice_;
  QList<HuxElementGroup> groups_;
  ElementIds highlighted_;
  QString splitGroupId_;
  QString hoverTargetId_;
  QString justMergedGroupId_;

  ElementIds dragged_;
  QString draggedPinKey_;
  QHash<ColorPickerElementId, QPointF> dragStartPositions_;
  QHash<ColorPickerElementId, OverlapGuard> overlapGuard_;
};
