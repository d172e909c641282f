#pragma once

#include <QSortFilterProxyModel>

#include "container.h"
#include "device_manager.h"
#include "paired_light.h"
#include "steady_list_model.h"

// The lights for strips of cards, in the user's order. A card stays the same one while others come,
// go and move.
class PairedLightList : public SteadyListModel {
  Q_OBJECT

 public:
  enum Role { LightRole = Qt::UserRole + 1 };

  PairedLightList(DeviceManager& devices, DeviceStatusService& status, Container& container);

  int rowCount(const QModelIndex& parent = {}) const override;
  QVariant data(const QModelIndex& index, int role) const override;
  QHash<int, QByteArray> roleNames() const override { return {{LightRole, "light"}}; }

 private:
  void follow(const DeviceList& devices);
  PairedLight* lightOf(const std::shared_ptr<BleDevice>& device);

  DeviceManager& devices_;
  DeviceStatusService& status_;
  Container& container_;
  QList<PairedLight*> lights_;  // Its children.
};

// Those of them that fit. `invalidate()` asks anew, when a light may have told more of itself.
class FittingLights : public QSortFilterProxyModel {
 public:
  FittingLights(QAbstractItemModel* all, bool (*fits)(const BleDevice&));

 private:
  bool filterAcceptsRow(int row, const QModelIndex& parent) const override;

  bool (*const fits_)(const BleDevice&);
};
