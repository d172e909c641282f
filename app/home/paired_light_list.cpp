#include "paired_light_list.h"

#include <QQmlEngine>

#include "container.h"

PairedLightList::PairedLightList(DeviceManager& devices, DeviceStatusService& status)
    : devices_(devices), status_(status) {
  connect(&devices_, &DeviceManager::devicesChanged, this, [this] { follow(devices_.devices()); });
  follow(devices_.devices());
}

int PairedLightList::rowCount(const QModelIndex& parent) const {
  return parent.isValid() ? 0 : int(lights_.size());
}

QVariant PairedLightList::data(const QModelIndex& index, int role) const {
  if (role != LightRole || !index.isValid()) return {};
  return QVariant::fromValue(lights_[size_t(index.row())].get());
}

void PairedLightList::follow(const DeviceList& devices) {
  for (int row = int(lights_.size()) - 1; row >= 0; --row) {
    if (devices.contains(lights_[size_t(row)]->device())) continue;
    beginRemoveRows({}, row, row);
    lights_.erase(lights_.begin() + row);
    endRemoveRows();
  }
  for (int row = 0; row < devices.size(); ++row) {
    const int before = rowOf(devices[row]);
    if (before == row) continue;
    if (before < 0) {
      beginInsertRows({}, row, row);
      // Its card may still look at it while it fades away.
      const auto light = makeController<PairedLight>(devices[row], status_);
      QQmlEngine::setObjectOwnership(light.get(), QQmlEngine::CppOwnership);
      lights_.insert(lights_.begin() + row, light);
      endInsertRows();
    } else {
      beginMoveRows({}, before, before, {}, row);
      std::rotate(lights_.begin() + row, lights_.begin() + before, lights_.begin() + before + 1);
      endMoveRows();
    }
  }
}

int PairedLightList::rowOf(const std::shared_ptr<BleDevice>& device) const {
  const auto light = std::ranges::find(lights_, device, &PairedLight::device);
  return light == lights_.end() ? -1 : int(light - lights_.begin());
}
