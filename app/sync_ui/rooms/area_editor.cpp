#include "area_editor.h"

#include <QUuid>

#include "log.h"
#include "translate.h"

AreaEditor::AreaEditor(Services services, const QString& areaId)
    : services_(services),
      areaId_(areaId.isEmpty() ? QUuid::createUuid().toString(QUuid::WithoutBraces) : areaId) {}

QStringList AreaEditor::iconKeys() {
  return {"sofa", "bed", "bear", "tv", "work", "dining", "bbq", "stair"};
}

bool AreaEditor::isNew() const {
  return std::ranges::none_of(services_.areas.areas(),
                              [this](const AreaModel& area) { return area.id == areaId_; });
}

void AreaEditor::onInit() {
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
                                hears};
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
  ids.removeAll(deviceId);
  if (isChosen) ids << deviceId;
  storeChosen(ids);
}

bool AreaEditor::keep(const std::function<void()>& change) {
  try {
    change();
    return true;
  } catch (const std::exception& error) {
    appLog(QStringLiteral("[AreaEditor] ") + QString::fromUtf8(error.what()));
    services_.notices.toast(translate(QStringLiteral("changeNotSaved")));
    return false;
  }
}

void AreaEditor::save() {
  const QString name = this->name().trimmed();
  if (name.isEmpty()) return;
  if (keep([&] { services_.areas.saveArea(areaId_, name, iconKey(), chosen()); })) {
    services_.navigator.pop();
  }
}

void AreaEditor::remove() {
  if (!keep([this] { services_.areas.removeArea(areaId_); })) return;
  services_.navigator.popUntil([](const QString& page) {
    return page != QLatin1String("/area-editor") && page != QLatin1String("/area-detail");
  });
}

#include "moc_area_editor.cpp"
