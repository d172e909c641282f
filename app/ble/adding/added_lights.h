/*
 * Keeps the rows of a list model in line with a list of devices handed to show().
 */
#pragma once

#include "device_manager.h"
#include "steady_list_model.h"

// The lights that were added while the page was open.
class AddedLights : public SteadyListModel {
  Q_OBJECT

 public:
  // Starts above Qt::UserRole to keep clear of Qt's own roles.
  enum Role { DeviceIdRole = Qt::UserRole + 1, NameRole, IconRole, KindRole };

  void show(const DeviceList& lights) { bringInLine(lights_, lights, std::identity()); }

  int rowCount(const QModelIndex& parent = {}) const override;
  QVariant data(const QModelIndex& index, int role) const override;
  QHash<int, QByteArray> roleNames() const override;

 private:
  DeviceList lights_;
};
