/*
 * Holds a draft of a room, with its name, icon and chosen lights, which reaches AreaManager only
 * through save(). onInit() fills the draft from the stored room, or with defaults for a new one,
 * and the candidates are rebuilt whenever the devices change without touching the choice.
 */
#include "area_editor.h"

#include <QUuid>

#include "save_or_tell.h"
#include "translate.h"

// A new room gets its id at once, so a save that is tried again after a failure is still for the
// same room. isNew_ must be declared before areaId_, which reads it.
AreaEditor::AreaEditor(Services services, const QString& areaId)
    : services_(services),
      isNew_(areaId.isEmpty()),
      areaId_(isNew_ ? QUuid::createUuid().toString(QUuid::WithoutBraces) : areaId) {}

QStringList AreaEditor::iconKeys() {
  return {"sofa", "bed", "bear", "tv", "work", "dining", "bbq", "stair"};
}

void AreaEditor::onInit() {
  // The default stands unless a stored room with this id replaces it below.
  setName(translate(QStringLiteral("area_new")));
  for (const AreaModel& area : services_.areas.areas()) {
    if (area.id != areaId_) continue;
    setName(area.name);
    storeIconKey(area.iconKey);
  }
  storeChosen(services_.areas.areaDeviceIds().value(areaId_));
  connect(&services_.devices, &DeviceManager::devicesChanged, this,
          [this] { refreshCandidates(); });
  refreshCandidates();
}

void AreaEditor::refreshCandidates() {
  const AreaDeviceIds members = services_.areas.areaDeviceIds();
  // Gives an empty text for a light that is in no room or is found in this one, so the page has no
  // other room to name.
  const auto otherAreaOf = [&](const QString& deviceId) {
    for (const AreaModel& area : services_.areas.areas()) {
      if (!members.value(area.id).contains(deviceId)) continue;
      return area.id == areaId_ ? QString() : area.name;
    }
    return QString();
  };
  QList<AreaCandidate> candidates;
  for (const auto& light : services_.devices.devices()) {
    const bool hears =
        light->capabilities().deviceMicrophoneSupport() == CapabilitySupport::Supported;
    candidates << AreaCandidate{light->deviceId(), light->name(), otherAreaOf(light->deviceId()),
                                hears, !hears && light->updateModel()};
  }
  storeCandidates(candidates);
}

void AreaEditor::chooseIcon(const QString& key) {
  storeIconKey(key);
  if (name().isEmpty() || name() == translate(QStringLiteral("area_new"))) {
    const QString nameKey = QStringLiteral("area_icon_") + key;
    setName(translate(nameKey));
  }
}

void AreaEditor::choose(const QString& deviceId, bool isChosen) {
  QStringList ids = chosen();
  // Removed first, so a light chosen twice is listed once, at the end.
  ids.removeAll(deviceId);
  if (isChosen) ids << deviceId;
  storeChosen(ids);
}

void AreaEditor::save() {
  // A name of spaces alone counts as empty and isn't saved.
  const QString name = this->name().trimmed();
  if (name.isEmpty()) return;
  const auto save = [&] { services_.areas.saveArea(areaId_, name, iconKey(), chosen()); };
  if (!saveOrTell(services_.notices, "[AreaEditor]", save)) return;
  services_.notices.say(translate(QStringLiteral("area_save")) + QStringLiteral(": ") + name);
  services_.navigator.pop();
}

#include "moc_area_editor.cpp"
