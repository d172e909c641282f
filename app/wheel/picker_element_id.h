#pragma once

#include <QHash>
#include <QList>
#include <QMap>
#include <QString>
#include <optional>

// Names a point: one colour of one light.
struct ColorPickerElementId {
  QString deviceId;
  int slot = 0;

  bool operator==(const ColorPickerElementId&) const = default;
  friend bool operator<(const ColorPickerElementId& a, const ColorPickerElementId& b) {
    return a.deviceId == b.deviceId ? a.slot < b.slot : a.deviceId < b.deviceId;
  }
  friend size_t qHash(const ColorPickerElementId& id, size_t seed = 0) {
    return qHashMulti(seed, id.deviceId, id.slot);
  }
};

// Points of other lights that follow one of the selected light, by the slot of that one.
using PickerGroups = QMap<int, QList<ColorPickerElementId>>;

// "AA:BB:CC:DD:EE:FF:2". The id of a light alone is no such key.
QString pickerElementKey(const ColorPickerElementId& id);
std::optional<ColorPickerElementId> parsePickerElementKey(const QString& key);
