#pragma once

#include <QAbstractListModel>

#include "device_manager.h"

// The lights that were added while the page was open.
class AddedLights : public QAbstractListModel {
  Q_OBJECT

 public:
  enum Role { DeviceIdRole = Qt::UserRole + 1, NameRole, IconRole, KindRole };

  // Lights come one after the other, and go all at once.
  void show(const DeviceList& lights);

  int rowCount(const QModelIndex& parent = {}) const override;
  QVariant data(const QModelIndex& index, int role) const override;
  QHash<int, QByteArray> roleNames() const override;

 private:
  DeviceList lights_;
};
