#include "wheel_element.h"

#include <QUrl>
#include <algorithm>
#include <stdexcept>

QString formatWheelElementKey(const ColorPickerElementId& id) {
  const QByteArray device = QUrl::toPercentEncoding(id.deviceId, "!*'()");
  return QString::fromLatin1(device) + u':' + QString::number(id.slot);
}

HuxElementGroup::HuxElementGroup(QList<WheelElement> members, QPointF anchor)
    : members_(std::move(members)), anchor_(anchor) {
  if (members_.isEmpty()) throw std::invalid_argument("HuxElementGroup cannot be empty");
  for (const WheelElement& member : members_) memberIds_.insert(member.id);
  QList<ColorPickerElementId> sorted = memberIds_.values();
  std::sort(sorted.begin(), sorted.end());
  QStringList keys;
  for (const ColorPickerElementId& id : sorted) keys.append(formatWheelElementKey(id));
  id_ = keys.join(u'+');
}

const WheelElement& HuxElementGroup::face() const {
  const auto lit = std::find_if(members_.begin(), members_.end(),
                                [](const WheelElement& member) { return member.lit; });
  return lit == members_.end() ? members_.first() : *lit;
}
