#pragma once

#include <QColor>
#include <QPointF>
#include <QSet>

#include "picker_element_id.h"

using PointIds = QSet<ColorPickerElementId>;

// A point as the wheel shows it.
struct WheelElement {
  ColorPickerElementId id;
  QString name;  // The light's.
  int iconNumber = 0;
  bool lit = false;      // Or about to be.
  QColor color;          // The nearest that the wheel has.
  bool isWhite = false;  // Whatever the wheel makes of it.
  // False when the light shows something that has no colour on the wheel, such as white.
  bool onWheel = true;
  // Points with the same one always share a pin.
  QString pinKey;
};

// "AA%3ABB%3ACC%3ADD%3AEE%3AFF:2", safe to be joined by "+".
QString formatWheelElementKey(const ColorPickerElementId& id);

// All that lies on a wheel.
struct WheelLayout {
  QList<WheelElement> points;
  QHash<ColorPickerElementId, QPointF> positions;  // On the page.
  PointIds activeIds;                              // Of the selected light, and what follows it.
  QHash<ColorPickerElementId, int> groupKeys;  // The point of the selected light they belong to.
};

// A pin: the points that lie in it.
class HuxElementGroup {
 public:
  // Throws std::invalid_argument without members.
  HuxElementGroup(QList<WheelElement> members, QPointF anchor);

  const QList<WheelElement>& members() const { return members_; }
  QPointF anchor() const { return anchor_; }  // Where it lies on the page.
  const QString& id() const { return id_; }   // The keys of the members.
  const PointIds& memberIds() const { return memberIds_; }
  bool onWheel() const { return members_.first().onWheel; }
  // What stands for all: the first that is lit.
  const WheelElement& face() const;

 private:
  QList<WheelElement> members_;
  QPointF anchor_;
  QString id_;
  PointIds memberIds_;
};
