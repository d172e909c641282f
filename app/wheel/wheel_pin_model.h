#pragma once

#include <functional>

#include "pin_board.h"
#include "wheel_element.h"

// Who chose the pins that are chosen.
enum class PinSelectionSource { Programmatic, Pin, SplitDrag };

// The pins on the colour wheel: which points share one, which are chosen, and what happens while
// one is carried. It knows no lights; whoever listens changes them.
class WheelPinModel : public PinBoard {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its wheel")

 public:
  using PinBoard::PinBoard;

  // ---- What is on the wheel

  // Points that are being carried stay where they are. If one of them is gone, so is the drag.
  // `activeDevice` is the light that the wheel shows.
  void setLayout(const WheelLayout& layout, const QString& activeDevice);
  const QList<HuxElementGroup>& groups() const { return groups_; }
  const PointIds& highlighted() const { return highlighted_; }
  const PointIds& draggedElements() const { return dragged_; }
  QPointF positionOf(const ColorPickerElementId& id) const { return layout_.positions.value(id); }

  // ---- What is allowed

  std::function<bool(const HuxElementGroup& pin)> mayDrag;
  std::function<bool(const HuxElementGroup& dragged, const HuxElementGroup& target)> mayMerge;

  // ---- What others change

  // The drag goes on with these points instead.
  void startGroupDrag(const PointIds& points);
  void closeSplit();

 signals:
  // Listeners may cancel the drag that caused it.
  void pinsSelected(const PointIds& points, PinSelectionSource source);
  void dragStarted(const PointIds& points, PinSelectionSource source);
  void dragMoved(QPointF place);
  void hovered(const PointIds& target);  // Empty where a drop would merge nothing.
  void dropped(QPointF place, const PointIds& target);
  void dragCancelled();
  void splitPinChanged(const QString& pinId);  // Empty when none lies open.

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

  const HuxElementGroup* pinWithId(const QString& id) const;
  const HuxElementGroup* pinWithKey(const QString& key) const;
  const HuxElementGroup* draggedGroup() const;
  bool isHighlighted(const HuxElementGroup& pin) const;
  QString keyOf(const HuxElementGroup& pin) const;

  void select(const PointIds& points);
  void highlight(const PointIds& points, PinSelectionSource source);
  void setSplitGroup(const QString& pinId, Qt::ConnectionType told = Qt::DirectConnection);
  void rebuildGroups(const PointIds& together = {});
  void setHoverTarget(const HuxElementGroup* pin);
  // What joins a pin that is let go here. Nobody wakes a light so.
  PointIds joinable(const HuxElementGroup& pin) const;
  const HuxElementGroup* findMergeCandidate(QPointF place);
  // Below a chosen pin. Whoever aims there means that one.
  bool isHidden(const HuxElementGroup& pin) const;
  void armOverlapGuard(QPointF start, std::optional<QPointF> home = {});
  bool overlapGuardHolds(const HuxElementGroup& pin, QPointF place);
  void forgetDrag();

  void showPins(std::optional<QPointF> origin = {});
  PinLook lookOf(const HuxElementGroup& pin) const;
  PinLook splitLookOf(const WheelElement& member) const;
  QString identifierOf(const HuxElementGroup& pin) const;
  QString nameOf(const WheelElement& point) const;
  QPointF splitPlace(qsizetype index, qsizetype count) const;

  WheelLayout layout_;
  QString activeDevice_;
  QList<HuxElementGroup> groups_;
  PointIds highlighted_;
  QString splitPinId_;
  QString hoverTargetId_;
  QString justMergedPinId_;

  PointIds dragged_;
  QString draggedPinKey_;
  QHash<ColorPickerElementId, QPointF> dragStartPositions_;
  QHash<ColorPickerElementId, OverlapGuard> overlapGuard_;
};
