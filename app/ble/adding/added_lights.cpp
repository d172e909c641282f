/*
 * Serves a flat list of lights to a view, reading each role from the device itself at the time of
 * the call.
 */
#include "added_lights.h"

#include "device_category.h"

// A valid parent would be a row, and rows of a flat list have no children.
int AddedLights::rowCount(const QModelIndex& parent) const {
  return parent.isValid() ? 0 : int(lights_.size());
}

QVariant AddedLights::data(const QModelIndex& index, int role) const {
  const BleDevice& light = *lights_.at(index.row());
  switch (role) {
    case DeviceIdRole:
      return light.deviceId();
    case NameRole:
      return light.name();
    case IconRole:
      return light.iconCode();
    case KindRole:
      return QVariant::fromValue(light.category());
    default:
      return {};
  }
}

// These names are what a QML delegate uses to reach the roles.
QHash<int, QByteArray> AddedLights::roleNames() const {
  return {{DeviceIdRole, "deviceId"}, {NameRole, "name"}, {IconRole, "icon"}, {KindRole, "kind"}};
}

#include "moc_added_lights.cpp"
