/*
 * Declares the list model for one light's programs, which follows the light's slots and the clock.
 */
#pragma once

#include <QtQml/qqmlregistration.h>

#include "ble_device.h"
#include "clock.h"
#include "steady_list_model.h"

// The programs that one light keeps, in the order of its slots.
class ProgramList : public SteadyListModel {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with the lights")
  OBSERVABLE(ProgramList, int, count, storeCount, 0)

 public:
  // Starts above Qt::UserRole, so that the numbers stay clear of Qt's own roles.
  enum Role { SlotRole = Qt::UserRole + 1, TimeRole, DayRole, WakesRole, ActiveRole };

  ProgramList(std::shared_ptr<BleDevice> device, Clock& clock, QObject* parent);

  const std::shared_ptr<BleDevice>& device() const { return device_; }

  int rowCount(const QModelIndex& parent = {}) const override;
  QVariant data(const QModelIndex& index, int role) const override;
  QHash<int, QByteArray> roleNames() const override;

 private:
  void follow(const ProgramSlots& programs);
  void followTime();

  // Shared, so the light's object lives at least as long as its list.
  const std::shared_ptr<BleDevice> device_;
  const Clock& clock_;
  // The rows as views know them; data() reads these and not the light's slots.
  QList<ProgramScheduleData> programs_;
  MinuteTimer minutes_;
};
