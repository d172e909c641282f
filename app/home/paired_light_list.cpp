#include "paired_light_list.h"

PairedLightList::PairedLightList(DeviceManager& devices, DeviceStatusService& status,
                                 Container& container)
    : devices_(devices), status_(status), container_(container) {
  connect(&devices_, &DeviceManager::devicesChanged, this, [this] { follow(devices_.devices()); });
  follow(devices_.devices());
}

int PairedLightList::rowCount(const QModelIndex& parent) const {
  return parent.isValid() ? 0 : int(lights_.size());
}

QVariant PairedLightList::data(const QModelIndex& index, int role) const {
  if (role != LightRole || !index.isValid()) return {};
  return QVariant::fromValue(lights_[index.row()]);
}

void PairedLightList::follow(const DeviceList& devices) {
  for (int row = int(lights_.size()) - 1; row >= 0; --row) {
    if (devices.contains(lights_[row]->device())) continue;
    beginRemoveRows({}, row, row);
    PairedLight* const gone = lights_.takeAt(row);
    endRemoveRows();
    container_.deleteAfterFrame(gone);
  }
  for (int row = 0; row < devices.size(); ++row) {
    const int before = rowOf(devices[row]);
    if (before == row) continue;
    if (before < 0) {
      beginInsertRows({}, row, row);
      lights_.insert(row, new PairedLight(devices[row], status_, this));
      endInsertRows();
    } else {
      beginMoveRows({}, before, before, {}, row);
      lights_.move(before, row);
      endMoveRows();
    }
  }
}

int PairedLightList::rowOf(const std::shared_ptr<BleDevice>& device) const {
  const auto light = std::ranges::find(lights_, device, &PairedLight::device);
  return light == lights_.end() ? -1 : int(light - lights_.begin());
}

FittingLights::FittingLights(QAbstractItemModel* all, bool (*fits)(const BleDevice&))
    : fits_(fits) {
  setSourceModel(all);
}

bool FittingLights::filterAcceptsRow(int row, const QModelIndex&) const {
  const QVariant light = sourceModel()->index(row, 0).data(PairedLightList::LightRole);
  return fits_(*light.value<PairedLight*>()->device());
}

#include "moc_paired_light_list.cpp"
