/*
 * Makes a ranked list of lights out of raw advertisements. hear() drops what is not one of ours,
 * keeps one entry for each id and updates its name and signal strength. An entry is listed as soon
 * as it has a name of its own, or after 750 ms without one. refreshList() then sorts the listed
 * entries and publishes them as a whole.
 */
#include "scan_candidates.h"

#include <QRegularExpression>
#include <algorithm>

using namespace std::chrono_literals;

bool isFallbackDeviceName(const QString& name) {
  static const QRegularExpression pattern(QStringLiteral("^vantrel \\([0-9A-Fa-f]{4}\\)$"));
  return pattern.match(name.trimmed()).hasMatch();
}

namespace {

QString fallbackNameOf(const QString& deviceId) {
  static const QRegularExpression notHex(QStringLiteral("[^0-9A-Fa-f]"));
  // The id "c0:de:00:11:1a:2b" gives "vantrel (1A2B)".
  return QStringLiteral("vantrel (%1)").arg(QString(deviceId).remove(notHex).toUpper().right(4));
}

// Both numbers belong to the lights' maker.
bool isOurService(const QString& uuid) {
  return uuid.contains(QStringLiteral("DDCC"), Qt::CaseInsensitive) ||
         uuid.contains(QStringLiteral("CCDD"), Qt::CaseInsensitive);
}

// The system may still remember the name that the light was made with.
QString nameOf(const AdapterScanResult& result) {
  // The fallback name is never blank, so at least one name is left and first() below has something
  // to return.
  QStringList names{result.localName.value_or(QString()), result.advName.value_or(QString()),
                    result.name, fallbackNameOf(result.id)};
  names.removeIf([](const QString& name) { return name.trimmed().isEmpty(); });
  // With "vantrel (1A2B)" as local name and "Kitchen" as advertised name, "Kitchen" is taken.
  const auto given = std::find_if_not(names.begin(), names.end(), isFallbackDeviceName);
  return given != names.end() ? *given : names.first();
}

}  // namespace

std::optional<AdvertisedLight> AdvertisedLight::fromAdapterScanResult(
    const AdapterScanResult& result) {
  for (auto data = result.serviceData.begin(); data != result.serviceData.end(); ++data) {
    if (!isOurService(data.key()) || data->size() != 1) continue;
    // The single byte is the icon code. The cast keeps it positive: 0xC8 becomes 200 and not -56
    // where char is signed.
    return AdvertisedLight{uint8_t(data->front()), nameOf(result)};
  }
  return std::nullopt;
}

void ScanCandidates::hear(const AdapterScanResult& result) {
  const std::optional<AdvertisedLight> light = AdvertisedLight::fromAdapterScanResult(result);
  if (!light) return;
  // Entries of a std::map stay where they are when others come or go, so the timer below can hold
  // a reference to this one until it is erased.
  const auto [entry, isNew] = found_.try_emplace(result.id.toLower(), services_.clock);
  Found& found = entry->second;
  std::shared_ptr<BleDevice>& device = found.candidate.device;
  if (isNew) {
    device = BleDevice::create(light->iconCode, result.id, light->name, services_);
    found.nameWait.start(750ms, [this, &found] {
      found.isListed = true;
      refreshList();
    });
  } else if (isFallbackDeviceName(device->name()) && !isFallbackDeviceName(light->name)) {
    // A name changes only from the fallback to an own one. A later advertisement with the fallback
    // name does not undo that.
    device->storeName(light->name);
  }
  device->updateRssi(result.rssi);
  // An advertisement that does not say leaves the last known answer in place.
  if (result.pairable) found.candidate.pairable = result.pairable;
  if (!isFallbackDeviceName(device->name())) found.isListed = true;
  refreshList();
}

void ScanCandidates::refreshList() {
  QList<ScanCandidate> list;
  for (const auto& [id, found] : found_) {
    if (found.isListed) list << found.candidate;
  }
  const auto rank = [this](const ScanCandidate& each) {
    // indexOf() gives -1 for a light that has not refused, which puts it ahead of all that have.
    // At -80 dBm it ranks (-1, 80), before a refused one at -40 dBm with (0, 40). Negating the
    // signal strength puts the stronger first.
    return std::pair(refused_.indexOf(each.device->deviceId().toLower()), -each.device->rssi());
  };
  std::stable_sort(list.begin(), list.end(),
                   [&rank](const auto& a, const auto& b) { return rank(a) < rank(b); });
  storeList(list);
}

void ScanCandidates::remove(const QString& deviceId) {
  if (found_.erase(deviceId.toLower()) > 0) refreshList();
}

void ScanCandidates::clear() {
  found_.clear();
  refreshList();
}

void ScanCandidates::removeNameless() {
  // Needs no refresh, as these entries were not in the published list.
  std::erase_if(found_, [](const auto& entry) { return !entry.second.isListed; });
}

#include "moc_scan_candidates.cpp"
