#include "picker_element_id.h"

#include <QRegularExpression>

QString pickerElementKey(const ColorPickerElementId& id) {
  return id.deviceId + u':' + QString::number(id.slot);
}

std::optional<ColorPickerElementId> parsePickerElementKey(const QString& key) {
  // The id of a light has colons of its own: six pairs of digits.
  static const QRegularExpression lightAlone(
      QStringLiteral("^(?:[0-9A-Fa-f]{2}[:-]){5}[0-9A-Fa-f]{2}$"));
  const qsizetype colon = key.lastIndexOf(u':');
  if (colon <= 0 || lightAlone.match(key).hasMatch()) return std::nullopt;
  bool isNumber = false;
  const int slot = key.mid(colon + 1).toInt(&isNumber);
  if (!isNumber || slot < 0 || slot > 4) return std::nullopt;
  return ColorPickerElementId{key.left(colon), slot};
}
