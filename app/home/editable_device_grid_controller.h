#pragma once

#include "container.h"
#include "device_manager.h"
#include "notices.h"
#include "observable.h"

// The lights while the home page is edited: which are chosen, and in which order they stand.
class EditableDeviceGridController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  OBSERVABLE(EditableDeviceGridController, QStringList, selectedDeviceIds, storeSelectedDeviceIds)
  OBSERVABLE(EditableDeviceGridController, bool, allSelected, storeAllSelected)

 public:
  EditableDeviceGridController(DeviceManager& devices, Notices& notices);

  QStringList selectedNames() const;
  bool hasSelectedPrograms() const;  // Deleted lights forget them.
  Q_INVOKABLE bool isSelected(const QString& deviceId) const {
    return selectedDeviceIds().contains(deviceId);
  }
  Q_INVOKABLE void toggleDeviceSelection(const QString& deviceId);
  Q_INVOKABLE void toggleSelectAll();
  void clearSelection();

  // Takes the light at one place out and puts it in at the other.
  Q_INVOKABLE void handleReorder(int from, int to);
  void removeSelectedDevices();

 private:
  void refresh();
  void select(const QStringList& deviceIds);

  DeviceManager& devices_;
  Notices& notices_;
};
