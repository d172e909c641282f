#include "editable_device_grid_controller.h"

#include <algorithm>

#include "log.h"
#include "save_or_tell.h"
#include "translate.h"

namespace {
void log(const QString& text) { appLog(QStringLiteral("[EditableDeviceGridController] ") + text); }
}  // namespace

EditableDeviceGridController::EditableDeviceGridController(DeviceManager& devices, Notices& notices)
    : devices_(devices), notices_(notices) {
  const auto refresh = [this] { this->refresh(); };
  connect(&devices_, &DeviceManager::devicesChanged, this, refresh);
  connect(this, &EditableDeviceGridController::selectedDeviceIdsChanged, this, refresh);
}

// A light that has gone is not chosen any more.
void EditableDeviceGridController::refresh() {
  QStringList chosen = selectedDeviceIds();
  chosen.removeIf([this](const QString& id) { return !devices_.findById(id); });
  storeSelectedDeviceIds(chosen);
  storeAllSelected(!chosen.isEmpty() && chosen.size() == devices_.devices().size());
}

QStringList EditableDeviceGridController::selectedNames() const {
  QStringList names;
  for (const auto& device : devices_.devices()) {
    if (isSelected(device->deviceId())) names << device->name();
  }
  return names;
}

void EditableDeviceGridController::toggleDeviceSelection(const QString& deviceId) {
  log(QStringLiteral("toggleDeviceSelection"));
  QStringList chosen = selectedDeviceIds();
  if (!chosen.removeOne(deviceId)) chosen << deviceId;
  select(chosen);
}

// Who deletes them is to know of their programs, also of those that another app has set.
void EditableDeviceGridController::select(const QStringList& deviceIds) {
  for (const auto& device : devices_.devices()) {
    const QString& id = device->deviceId();
    if (deviceIds.contains(id) && !isSelected(id)) device->askForPrograms();
  }
  storeSelectedDeviceIds(deviceIds);
}

void EditableDeviceGridController::toggleSelectAll() {
  if (allSelected()) return clearSelection();
  QStringList all;
  for (const auto& device : devices_.devices()) all << device->deviceId();
  select(all);
}

void EditableDeviceGridController::clearSelection() {
  log(QStringLiteral("clearSelection"));
  storeSelectedDeviceIds({});
}

void EditableDeviceGridController::handleReorder(int from, int to) {
  // For the log, places are the gaps between the lights.
  log(QStringLiteral("handleReorder oldIndex=%1, newIndex=%2")
          .arg(from)
          .arg(to > from ? to + 1 : to));
  DeviceList devices = devices_.devices();
  devices.move(from, to);
  saveOrTell(notices_, "[HomePage]", [&] { devices_.updateDeviceOrder(devices); });
}

bool EditableDeviceGridController::hasSelectedPrograms() const {
  return std::ranges::any_of(devices_.devices(), [this](const auto& device) {
    return isSelected(device->deviceId()) && device->hasActiveProgram();
  });
}

void EditableDeviceGridController::removeSelectedDevices() {
  const QStringList chosen = selectedDeviceIds();
  for (const auto& device : devices_.devices()) {
    if (!chosen.contains(device->deviceId())) continue;
    if (!saveOrTell(notices_, "[HomePage]", [&] { devices_.removeDevice(device); })) return;
  }
  storeSelectedDeviceIds({});
  if (!chosen.isEmpty()) notices_.toast(translate(QStringLiteral("lightDeletedToast")));
}

#include "moc_editable_device_grid_controller.cpp"
