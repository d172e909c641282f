/*
 * Keeps one room's name, picture and rhythm mode in step with AreaManager, and lets the base class
 * treat the room's lights as one. Changes to the rooms run through refreshArea(), and changes to
 * the membership lead to membersChanged().
 */
#include "area_lights.h"

#include "translate.h"

// The base class is built before services_ and areaId_, so the filter carries its own copy of the
// id and a pointer to the manager. It looks the membership up on each call and so follows later
// changes.
AreaLights::AreaLights(Services services, const QString& areaId)
    : SceneGlobalController(services.devices, services.status,
                            [&areas = services.areas, areaId](const BleDevice& light) {
                              return areas.areaDeviceIds().value(areaId).contains(light.deviceId());
                            }),
      services_(services),
      areaId_(areaId) {}

void AreaLights::onInit() {
  SceneGlobalController::onInit();
  connect(&services_.areas, &AreaManager::areasChanged, this, [this] { refreshArea(); });
  connect(&services_.areas, &AreaManager::areaDeviceIdsChanged, this, [this] {
    followMembers();
    emit membersChanged();
  });
  refreshArea();
}

void AreaLights::refreshArea() {
  const AreaList areas = services_.areas.areas();
  const auto area = std::find_if(areas.begin(), areas.end(),
                                 [this](const AreaModel& area) { return area.id == areaId_; });
  // A room that isn't stored gets a general name, and its picture and rhythm mode stay as they
  // are.
  if (area == areas.end()) {
    storeName(translate(QStringLiteral("spatial_living_entertainment_area")));
    return;
  }
  storeName(area->name);
  storePicture(areaIconForKey(area->iconKey));
  storeRhythmMode(area->activeRhythmMode);
}

DeviceList AreaLights::members() const {
  const QStringList ids = services_.areas.areaDeviceIds().value(areaId_);
  DeviceList lights = services_.devices.devices();
  // Filtering the devices keeps their order rather than that of the ids, and drops ids that have
  // no device.
  lights.removeIf([&ids](const auto& light) { return !ids.contains(light->deviceId()); });
  return lights;
}

QString areaIconForKey(const QString& iconKey) {
  static const QHash<QString, QString> olderKeys{
      {QStringLiteral("living_room"), QStringLiteral("sofa")},
      {QStringLiteral("bedroom"), QStringLiteral("bed")},
      {QStringLiteral("kids"), QStringLiteral("bear")},
      {QStringLiteral("entertainment"), QStringLiteral("tv")},
      {QStringLiteral("office"), QStringLiteral("work")},
      {QStringLiteral("kitchen"), QStringLiteral("dining")},
      {QStringLiteral("outdoor"), QStringLiteral("bbq")}};
  static const QStringList keys{"sofa", "bed", "bear", "tv", "work", "dining", "bbq", "stair"};
  // "bedroom" becomes "bed", "stair" stays as it is, and a key in neither list ends as "bulb".
  const QString key = olderKeys.value(iconKey, iconKey);
  return keys.contains(key) ? key : QStringLiteral("bulb");
}

#include "moc_area_lights.cpp"
