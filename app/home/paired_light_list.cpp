/*
 * Serves the devices of the DeviceManager as rows, each a PairedLight. The constructor and
 * devicesChanged both lead to follow(), which lists the wanted cards in the order of the devices
 * and brings the rows in line with them. FittingLights lies over such a model and keeps the rows
 * whose device passes a plain function.
 */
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
  QList<PairedLight*> wanted;
  for (const auto& device : devices) wanted << lightOf(device);
  const QList<PairedLight*> before = lights_;
  bringInLine(lights_, wanted, std::identity());
  for (PairedLight* light : before) {
    // From cards A, B and devices B, C, only A goes: B was found again, and the new C isn't in
    // `before`.
    if (!lights_.contains(light)) container_.deleteAfterFrame(light);
  }
}

PairedLight* PairedLightList::lightOf(const std::shared_ptr<BleDevice>& device) {
  // Compares the pointers, not the ids: another BleDevice object gets a new card.
  const auto known = std::ranges::find(lights_, device, &PairedLight::device);
  return known == lights_.end() ? new PairedLight(device, status_, this) : *known;
}

FittingLights::FittingLights(QAbstractItemModel* all, bool (*fits)(const BleDevice&))
    : fits_(fits) {
  setSourceModel(all);
}

bool FittingLights::filterAcceptsRow(int row, const QModelIndex&) const {
  // The source has to answer LightRole with a card, since the result is dereferenced unchecked.
  const QVariant light = sourceModel()->index(row, 0).data(PairedLightList::LightRole);
  return fits_(*light.value<PairedLight*>()->device());
}

#include "moc_paired_light_list.cpp"
