#pragma once

#include <QMap>

#include "area_dao.h"
#include "device_manager.h"

// A room, or another place that lights stand in.
using AreaModel = db::Area;
using AreaList = QList<AreaModel>;
using AreaDeviceIds = QMap<QString, QStringList>;

// The rooms and the lights in them, each in the user's order.
class AreaManager : public QObject {
  Q_OBJECT

 public:
  AreaManager(AppDatabase& database, const Clock& clock, DeviceManager& devices);

  // Never throws: without its rooms the application still has its lights.
  void loadAreasFromDb();

  AreaList areas() const { return areas_.value(); }
  // By the id of the room.
  AreaDeviceIds areaDeviceIds() const { return areaDeviceIds_.value(); }

  void setActiveRhythmMode(const QString& areaId, const QString& mode);
  // Saves what a person set for a room: afterwards it holds these lights and no others. A room that
  // is new comes last.
  void saveArea(const QString& areaId, const QString& name, const QString& iconKey,
                const QStringList& deviceIds);

 signals:
  void areasChanged();
  void areaDeviceIdsChanged();

 private:
  QStringList membersOf(const QString& areaId) const;
  int indexOf(const QString& areaId) const;
  AreaModel newArea(const QString& areaId) const;

  const Clock& clock_;
  const DeviceManager& devices_;
  AreaDao dao_;
  Q_OBJECT_BINDABLE_PROPERTY(AreaManager, AreaList, areas_, &AreaManager::areasChanged)
  Q_OBJECT_BINDABLE_PROPERTY(AreaManager, AreaDeviceIds, areaDeviceIds_,
                             &AreaManager::areaDeviceIdsChanged)
};
