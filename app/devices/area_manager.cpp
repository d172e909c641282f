/*
 * Keeps the rooms, and for each room the ids of its lights, in memory as they stand in the
 * database. loadAreasFromDb reads both and runs again whenever the list of lights changes.
 * saveArea writes first and then loads everything anew, while setActiveRhythmMode writes one room
 * and changes only that entry in memory. A write that throws therefore leaves the rooms in memory
 * as they were.
 */
#include "area_manager.h"

#include "log.h"

AreaManager::AreaManager(AppDatabase& database, const Clock& clock, DeviceManager& devices)
    : clock_(clock), devices_(devices), dao_(database, clock) {
  // A light that goes leaves its room, and a new order is that of the rooms, too.
  connect(&devices, &DeviceManager::devicesChanged, this, &AreaManager::loadAreasFromDb);
}

void AreaManager::loadAreasFromDb() {
  try {
    AreaList found = dao_.listAreas();
    // Without an identity nothing can be played in it.
    found.removeIf([](const AreaModel& area) { return area.id.trimmed().isEmpty(); });
    areas_ = found;
    AreaDeviceIds members = areaDeviceIds();
    // areas() gives the new list here, because areas_ was set just before.
    for (const AreaModel& area : areas()) members[area.id] = membersOf(area.id);
    areaDeviceIds_ = members;
  } catch (const std::exception& error) {
    appLog(QStringLiteral("Error loading areas from DB: %1").arg(error.what()));
  }
}

// Only lights that the user can see, as they spell their ids today; the database may do otherwise.
QStringList AreaManager::membersOf(const QString& areaId) const {
  QStringList ids;
  for (const db::Device& row : dao_.listAreaDevices(areaId)) {
    // Two rows can lead to the same light, since findById accepts other spellings of an id; the
    // second is dropped.
    const std::shared_ptr<BleDevice> device = devices_.findById(row.id);
    if (device && !ids.contains(device->deviceId())) ids << device->deviceId();
  }
  return ids;
}

void AreaManager::setActiveRhythmMode(const QString& areaId, const QString& mode) {
  const int index = indexOf(areaId);
  if (index < 0) return;
  // Changes a copy: when upsertArea throws, areas_ and those who watch it keep the old mode.
  AreaList changed = areas();
  changed[index].activeRhythmMode = mode;
  changed[index].updatedAt = clock_.now().toMSecsSinceEpoch();
  dao_.upsertArea(changed[index]);
  areas_ = changed;
}

void AreaManager::saveArea(const QString& areaId, const QString& name, const QString& iconKey,
                           const QStringList& deviceIds) {
  const int index = indexOf(areaId);
  // A known room keeps what is not set here, such as its place in the order.
  AreaModel area = index < 0 ? newArea(areaId) : areas()[index];
  area.name = name;
  area.iconKey = iconKey;
  area.updatedAt = clock_.now().toMSecsSinceEpoch();
  dao_.saveAreaWithDevices(area, deviceIds);
  loadAreasFromDb();
}

AreaModel AreaManager::newArea(const QString& areaId) const {
  AreaModel area{.id = areaId, .createdAt = clock_.now().toMSecsSinceEpoch()};
  // The highest order in use plus one, so gaps stay: after rooms at 1, 2 and 5 comes 6.
  for (const AreaModel& other : areas()) area.sortOrder = std::max(area.sortOrder, other.sortOrder);
  ++area.sortOrder;
  return area;
}

int AreaManager::indexOf(const QString& areaId) const {
  const AreaList areas = this->areas();
  const auto found = std::find_if(areas.begin(), areas.end(),
                                  [&](const AreaModel& area) { return area.id == areaId; });
  return found == areas.end() ? -1 : int(found - areas.begin());
}

#include "moc_area_manager.cpp"
