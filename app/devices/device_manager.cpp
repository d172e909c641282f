/*
 * Holds the list of added lights and keeps the database, the list and the listeners in step.
 * Lights come in through loadDevices or addDevice, and a change is written before devices_ takes
 * it, so a write that throws leaves the list as it was. addStateListeners ties a light to this
 * object: changes of its link become reconnectDemandChanged, and a new protocol version leads to
 * persistCapabilities. Whoever takes a light out of the list has to untie it again. Ids are
 * compared with sameDeviceId, and whether a light is ready is for status_ to say.
 */
#include "device_manager.h"

#include "device_row.h"
#include "light_identity.h"
#include "light_session.h"
#include "light_state_snapshot.h"
#include "log.h"

namespace {

// Counts from 0 and gives -1 when no light matches. Callers that save a position add 1 to it.
int indexIn(const DeviceList& devices, const QString& deviceId) {
  const auto found = std::find_if(devices.begin(), devices.end(), [&](const auto& device) {
    return sameDeviceId(device->deviceId(), deviceId);
  });
  return found == devices.end() ? -1 : int(found - devices.begin());
}

// For the user the light is gone, whatever its radio says to that. It wakes nobody any more: no
// page would say why, nor put an end to it.
QCoro::Task<void> disconnectRemoved(std::shared_ptr<BleDevice> device,
                                    std::optional<LightLook> below,
                                    [[maybe_unused]] std::shared_ptr<void> lastWork) {
  // The look and the timers come before the disconnect, since both have to reach the light over
  // its link. A light that is off is not given its look back, as that could light it.
  if (below && device->power()) co_await failureOf(showLook(device, *below));
  if (device->isAuthorized()) co_await failureOf(device->switchOffTimers());
  try {
    co_await device->session().disconnect();
  } catch (const std::exception& error) {
    appLog(QStringLiteral("[DeviceManager] 断开连接时出错（已忽略）: ") + error.what());
  }
}

}  // namespace

QStringList idsOf(const DeviceList& lights) {
  QStringList ids;
  for (const auto& light : lights) ids << light->deviceId();
  return ids;
}

DeviceManager::DeviceManager(AppDatabase& database, LightServices& services,
                             DeviceStatusService& status)
    : database_(database), services_(services), status_(status), dao_(database, services.clock) {
  // The signal comes from the services that all lights share, so it can also tell of a light that
  // is not in the list; persistCapabilities passes over those.
  connect(&services, &LightServices::capabilitiesTold, this, &DeviceManager::persistCapabilities);
}

// ---- Loading

void DeviceManager::loadDevices() {
  const QList<db::Device> rows = dao_.selectAllOrdered();
  appLog(QStringLiteral("[DeviceManager] 从数据库加载设备数据: %1 个设备").arg(rows.size()));
  for (const db::Device& row : rows) {
    appLog(QStringLiteral("[DeviceManager] 设备数据: %1 %2").arg(row.name, row.id));
  }
  // The list is built apart and set once, so that those who watch devices_ see it complete and not
  // light by light.
  DeviceList loaded;
  bool isNumbered = true;
  for (const db::Device& row : rows) {
    const std::shared_ptr<BleDevice> device = createFromRow(row, loaded);
    if (!device) continue;
    loaded << device;
    // The size already counts this light, so the orders have to run 1, 2, 3 without a gap. Rows
    // with 1, 2 and 4 fail at the third, because 4 is not 3. A row that was left out has the same
    // effect on those behind it.
    isNumbered &= row.sortOrder == loaded.size();
  }
  // Numbers only the lights that were made, and does so before the list is set: when the write
  // throws, devices_ stays as it was.
  if (!isNumbered) saveDeviceOrder(loaded);
  devices_ = loaded;
  appLog(QStringLiteral("[DeviceManager] 成功创建设备: %1 个设备").arg(loaded.size()));
  for (const std::shared_ptr<BleDevice>& device : loaded) {
    appLog(QStringLiteral("[DeviceManager] 创建设备: %1 状态: %2")
               .arg(device->label(), enumText(device->sessionState())));
    device->setAutoReconnectEnabled(true);
    addStateListeners(*device);
  }
  // Sent once for all, after each light may reconnect and has its listeners.
  emit reconnectDemandChanged();
  if (!loaded.isEmpty()) emit modelNumbersChanged(getAllModelNumbers());
  appLog(QStringLiteral(
      "[DeviceManager] DeviceManager initialized, ready to manage firmware updates"));
}

// A row that makes no light is left out, and the others load.
std::shared_ptr<BleDevice> DeviceManager::createFromRow(const db::Device& row,
                                                        const DeviceList& loaded) const {
  try {
    requireIdentity(row.id, "deviceId");
    // A second row for the same light is refused even if its id is spelled differently. Otherwise
    // findById would only ever find the first of the two.
    if (indexIn(loaded, row.id) >= 0) {
      throw std::invalid_argument("Duplicate BLE device identity: " + row.id.toStdString());
    }
    const auto device = BleDevice::create(row.deviceIcon, row.id, row.name, services_);
    if (!device->isMock()) restoreCapabilities(row, device->capabilities());
    return device;
  } catch (const std::exception& error) {
    // This also catches the two refusals above, so a bad row costs one light and not the whole
    // list.
    appLog(QStringLiteral("[BleDevice] Failed to create from DB: %1").arg(error.what()));
    return nullptr;
  }
}

// ---- Changing the list

void DeviceManager::addDevice(const std::shared_ptr<BleDevice>& device) {
  if (const int index = indexOf(device->deviceId()); index >= 0) {
    appLog(QStringLiteral("[DeviceManager] 设备已存在，更新设备: %1").arg(device->label()));
    // A light that takes the place of its old object keeps its position. The version of the list
    // does not grow, since nothing came, went or moved.
    return replaceDevice(index, device);
  }
  appLog(QStringLiteral("[DeviceManager] 添加新设备: %1").arg(device->label()));
  // Positions count from 1: behind three lights the new one gets 4. When this throws, the light
  // has no listeners yet and the list is unchanged.
  saveDevice(*device, int(devices().size()) + 1);
  device->setAutoReconnectEnabled(true);
  addStateListeners(*device);
  devices_ = devices() << device;
  emit reconnectDemandChanged();
  incrementDeviceListVersion();
  emit modelNumbersChanged(getAllModelNumbers());
}

void DeviceManager::updateDevice(const std::shared_ptr<BleDevice>& device) {
  const int index = indexOf(device->deviceId());
  // Without this test the save would write a row again for a light that has been removed.
  if (index >= 0) replaceDevice(index, device);
}

void DeviceManager::renameDevice(const std::shared_ptr<BleDevice>& device, const QString& name) {
  const QString before = device->name();
  // The row is made from the light itself, so the name has to be in it before the save. That is
  // why a failure must put the old one back.
  device->storeName(name);
  try {
    updateDevice(device);
  } catch (...) {
    device->storeName(before);
    throw;
  }
}

void DeviceManager::replaceDevice(int index, const std::shared_ptr<BleDevice>& device) {
  // The index counts from 0 and the saved position from 1, so the light at index 2 is written with
  // 3.
  saveDevice(*device, index + 1);
  DeviceList changed = devices();
  const std::shared_ptr<BleDevice> before = std::exchange(changed[index], device);
  // The same object has only changed inside. Its row is saved, but devices_ is not set again and
  // its listeners stay, as a second set would report each change twice.
  if (before == device) {
    appLog(QStringLiteral("[DeviceManager] 设备 %1 已有状态监听器，跳过").arg(device->label()));
  } else {
    // Others may still hold the old object, which would go on reporting here if it kept its
    // listeners.
    removeStateListeners(*before);
    addStateListeners(*device);
    devices_ = changed;
  }
  emit reconnectDemandChanged();
}

void DeviceManager::removeDevice(const std::shared_ptr<BleDevice>& light) {
  // Who asks may hold an older object of the same light.
  const std::shared_ptr<BleDevice> registered = findById(light->deviceId());
  const std::shared_ptr<BleDevice> device = registered ? registered : light;
  appLog(QStringLiteral("[DeviceManager] 移除设备: %1").arg(device->label()));
  DeviceList rest = devices();
  rest.removeIf(
      [&](const auto& each) { return sameDeviceId(each->deviceId(), device->deviceId()); });
  // The light, its schedules and the new positions are written as one. Nothing in memory changes
  // before the commit.
  Transaction transaction(database_.sqlite());
  dao_.deleteById(device->deviceId());
  ProgramSchedulesDao(database_).replaceDeviceRows(device->deviceId(), {});
  // Closes the gap: when the second of three lights goes, the third is written with 2.
  saveDeviceOrder(rest);
  transaction.commit();

  // From here on the end of the link is no news for this object; the one signal further down tells
  // of the removal.
  removeStateListeners(*device);
  // Has to come before the disconnect, or the light could be given its link back.
  device->setAutoReconnectEnabled(false);
  devices_ = rest;
  status_.forgetDevice(*device);
  // The coroutine has its own share of the light and of the restoration. Both last until the
  // disconnect is over, although the list has let go of the light.
  spawn(disconnectRemoved(device, lookBelow(device->deviceId()), beginRestoration()),
        "[DeviceManager]");
  emit reconnectDemandChanged();
  appLog(QStringLiteral("[DeviceManager] 设备已移除: %1").arg(device->label()));
  incrementDeviceListVersion();
  emit modelNumbersChanged(getAllModelNumbers());
}

void DeviceManager::updateDeviceOrder(const DeviceList& devices) {
  appLog(QStringLiteral("[DeviceManager] 更新设备排序"));
  saveDeviceOrder(devices);
  // The given list becomes the whole list, and no listener is added or removed for it. It must
  // therefore hold the same objects as before, only in another order.
  devices_ = devices;
  incrementDeviceListVersion();
}

void DeviceManager::saveDevice(const BleDevice& device, int sortOrder) {
  appLog(QStringLiteral("DeviceModel.toDeviceModel name=%1 id=%2 icon=%3 sortOrder=%4")
             .arg(device.name(), device.deviceId(), QString::number(device.iconCode()),
                  QString::number(sortOrder)));
  dao_.upsertRecord(toRow(device, sortOrder, services_.clock.now()));
}

void DeviceManager::saveDeviceOrder(const DeviceList& devices) {
  QList<std::pair<QString, int>> positions;
  // The size is read before the light is appended: it is 0 for the first, which gets position 1.
  for (const auto& device : devices) positions.append({device->deviceId(), positions.size() + 1});
  dao_.writeSortOrders(positions);
}

void DeviceManager::incrementDeviceListVersion() {
  deviceListVersion_ = deviceListVersion() + 1;
  appLog(QStringLiteral("[DeviceManager] Device list version incremented: %1")
             .arg(deviceListVersion()));
}

// ---- Following the lights

void DeviceManager::addStateListeners(BleDevice& device) {
  appLog(QStringLiteral("[DeviceManager] 为设备 %1 添加状态监听器").arg(device.label()));
  // Comes first, so that status_ already follows the light when the listeners below begin to
  // report.
  status_.watchPresence(device);
  // Serves both signals below. One step of the link can change both values and so be told twice;
  // whoever listens to reconnectDemandChanged has to bear repeats. The bare reference holds
  // because Qt ends these connections together with the light that sends them.
  const auto onLinkChanged = [this, &device] {
    appLog(QStringLiteral("[DeviceManager] 设备 %1 状态变化: %2, needsReconnect=%3")
               .arg(device.label(), enumText(device.sessionState()),
                    QVariant(device.needsReconnect()).toString()));
    emit reconnectDemandChanged();
  };
  connect(&device, &BleDevice::sessionStateChanged, this, onLinkChanged);
  connect(&device, &BleDevice::needsReconnectChanged, this, onLinkChanged);
  connect(&device.capabilities(), &DeviceCapabilities::protocolVersionChanged, this,
          [this, &device] { persistCapabilities(device); });
}

void DeviceManager::removeStateListeners(BleDevice& device) {
  // Ends only what leads to this object. The connection that status_ has made has another receiver
  // and goes on following the light.
  QObject::disconnect(&device, nullptr, this, nullptr);
  QObject::disconnect(&device.capabilities(), nullptr, this, nullptr);
  appLog(QStringLiteral("[DeviceManager] 移除设备 %1 的状态监听器").arg(device.label()));
}

void DeviceManager::persistCapabilities(const BleDevice& device) {
  // A light that is not in the list has no row to update here, for instance one that was just
  // removed.
  if (indexOf(device.deviceId()) < 0) return;
  try {
    dao_.updateCapabilities(toRow(device, 0, services_.clock.now()));
    appLog(QStringLiteral("[BleDevice] 设备能力已持久化存储到 SQLite: %1 (%2)")
               .arg(device.deviceId(), device.name()));
  } catch (const std::exception& error) {
    appLog(QStringLiteral("[BleDevice] 持久化存储设备能力失败: %1").arg(error.what()));
  }
}

// ---- Asking

int DeviceManager::indexOf(const QString& deviceId) const { return indexIn(devices(), deviceId); }

std::shared_ptr<BleDevice> DeviceManager::findById(const QString& deviceId) const {
  const int index = indexOf(deviceId);
  return index < 0 ? nullptr : devices()[index];
}

QStringList DeviceManager::getAllModelNumbers() const {
  QStringList numbers;
  for (const auto& device : devices()) {
    if (device->deviceInfo()) numbers << device->deviceInfo()->modelNumber;
    // A light can add two numbers: its own, and that of the firmware that waits for it. Two lights
    // of model A, one of them waiting for firmware for B, give A and B after the duplicates are
    // gone.
    if (device->updateModel()) numbers << device->updateModel()->firmware.model;
  }
  numbers.removeDuplicates();
  appLog(QStringLiteral("[DeviceManager] getAllModelNumbers: {%1}").arg(numbers.join(", ")));
  return numbers;
}

DeviceList DeviceManager::connectedDevices() const {
  DeviceList ready = devices();
  // Works on a copy of the list, so the result keeps the user's order and devices_ is not touched.
  ready.removeIf([this](const auto& device) { return !status_.isDeviceReady(*device); });
  return ready;
}

void DeviceManager::refreshConnectedDevices() {
  const DeviceList ready = connectedDevices();
  if (ready.isEmpty()) {
    return appLog(QStringLiteral("[DeviceManager] App resumed, no connected devices to refresh"));
  }
  appLog(QStringLiteral("[DeviceManager] App resumed, refreshing %1 connected devices")
             .arg(ready.size()));
  for (const auto& device : ready) device->session().schedulePostAuthInit();
}

void DeviceManager::askWhoShines() const {
  for (const auto& light : connectedDevices()) {
    // Only a light that counts as on can be wrong in the way that matters here, so those that
    // count as off are not asked.
    if (light->power() && !light->isCovered()) light->readBack(CommandType::PowerOnOff, true);
  }
}

void DeviceManager::releaseFromScenes(const DeviceList& lights) const {
  // Without lights there is nobody to release, and the hook is not called.
  if (!lights.isEmpty()) emit services_.sceneRuntimeReleaseHook(idsOf(lights));
}

void DeviceManager::setVisible(bool isVisible) {
  appLog(QStringLiteral("[SMOKE_BLE_LIFECYCLE] event=%1 connected_count=%2")
             .arg(isVisible ? QStringLiteral("resumed") : QStringLiteral("hidden"))
             .arg(connectedDevices().size()));
  // Going into the background is only logged; the links and the list stay as they are.
  if (!isVisible) return;
  refreshConnectedDevices();
  logStateSnapshot();
}

// For the support: whether what the screens show agrees with the links.
void DeviceManager::logStateSnapshot() const {
  bool isConsistent = true;
  for (const auto& device : devices()) {
    const DeviceAvailability availability = status_.presenceOf(*device).availability;
    const bool isOffline = device->linkPhase() == BleLinkPhase::Offline ||
                           device->linkPhase() == BleLinkPhase::Disconnecting;
    // Both halves must hold: authorized exactly when shown as ready, and without a link exactly
    // when shown as offline. A light whose link is up but not yet authorized passes when shown as
    // connecting, and fails when shown as ready or offline.
    const bool agrees = device->isAuthorized() == (availability == DeviceAvailability::Ready) &&
                        isOffline == (availability == DeviceAvailability::Offline);
    // One light that disagrees makes the whole snapshot inconsistent, whatever the others say.
    isConsistent &= agrees;
    appLog(QStringLiteral("[SMOKE_BLE_LIFECYCLE] event=device_state device_id=%1 link=%2 access=%3 "
                          "availability=%4 consistent=%5")
               .arg(device->deviceId(), enumName(device->linkPhase()),
                    enumName(device->accessPhase()), enumName(availability),
                    QVariant(agrees).toString()));
  }
  appLog(QStringLiteral("[SMOKE_BLE_LIFECYCLE] event=state_synchronized scope=model_snapshot "
                        "consistent=%1 device_count=%2 connected_count=%3")
             .arg(QVariant(isConsistent).toString())
             .arg(devices().size())
             .arg(connectedDevices().size()));
}

#include "moc_device_manager.cpp"
