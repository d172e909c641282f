#pragma once

#include <QColor>
#include <QPointF>
#include <QSet>

#include "picker_element_id.h"

using ElementIds = QSet<ColorPickerElementId>;

// One colour of one light as the wheel shows it.
struct WheelElement {
  ColorPickerElementId id;
  QString name;  // The light's.
  int iconNumber = 0;
  bool lit = false;  // Or about to be.
  QColor color;
  // False when the light shows something that has no colour on the wheel, such as white.
  bool onWheel = true;
  // Elements with the same one always share a pin.
  QString groupKey;
};

// "AA%3ABB%3ACC%3ADD%3AEE%3AFF:2", safe to be joined by "+".
QString formatWheelElementKey(const ColorPickerElementId& id);

// All that lies on a wheel.
struct WheelLayout {
  QList<WheelElement> elements;
  QHash<ColorPickerElementId, QPointF> positions;  // On the page.
  ElementIds activeIds;                            // Of the selected light, and what follows it.
  QHash<ColorPickerElementId, int> groupKeys;  // The point of the selected light they belong to.
};

// Elements that share a pin.
class HuxElementGroup {
 public:
  // Throws std::invalid_argument without members.
  HuxElementGroup(QList<WheelElement> members, QPointF anchor);

  const QList<WheelElement>& members() const { return members_; }
  QPointF anchor() const { return anchor_; }
  const QString& id() const { return id_; }  // The keys of the members.
  const ElementIds& memberIds() const { return memberIds_; }
  bool onWheel() const { return members_.first().onWheel; }
  // What stands for all: the first that is lit.
  const WheelElement& face() const;

 private:
  QList<WheelElement> members_;
  QPointF anchor_;
  QString id_;
  ElementIds memberIds_;
};
