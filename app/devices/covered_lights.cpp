/*
 * Keeps a list, in the preferences, of the lights that show frames and of whether each was lit
 * below them. The constructor reads the list of the last run into isLitBelow_ and left_, and
 * watch_ calls refresh when a light changes. A light in left_ that is on and has told its look is
 * handed to loans_ once, then treated like the others. Changes of the list are saved after half a
 * second.
 */
#include "covered_lights.h"

#include "preferences.h"

using namespace std::chrono_literals;

static const QString kCovered = QStringLiteral("covered_lights");
static const QString kDark = QStringLiteral("=dark");

CoveredLights::CoveredLights(Preferences& preferences, DeviceManager& devices, LightLoans& loans,
                             Clock& clock)
    : preferences_(preferences),
      devices_(devices),
      loans_(loans),
      afterAnswer_(clock),
      saving_(clock) {
  for (QString id : preferences.texts(kCovered)) {
    // The ending is the only mark for dark: "A=dark" is read as light A with false, and "A" as
    // light A with true.
    const bool isDark = id.endsWith(kDark);
    if (isDark) id.chop(kDark.size());
    isLitBelow_.insert(id, !isDark);
    left_ << id;
  }
  watch_.followAll(devices);
}

CoveredLights::~CoveredLights() {
  // A save that still waits for its timer would be lost with it.
  if (saving_.isActive()) save();
}

void CoveredLights::refresh() {
  const auto known = isLitBelow_;
  for (const QString& id : isLitBelow_.keys()) {
    if (left_.contains(id) || devices_.findById(id)) continue;
    left_ << id;  // It was removed, perhaps out of reach.
    isLitBelow_[id] = true;
  }
  for (const auto& light : devices_.devices()) {
    // Before a light has told its look, its power says nothing, so its entry stays untouched.
    if (light->hasToldLook()) refresh(*light);
  }
  if (isLitBelow_ != known) saving_.start(500ms, [this] { save(); });
}

void CoveredLights::refresh(BleDevice& light) {
  const QString& id = light.deviceId();
  if (left_.contains(id)) {
    if (!light.power()) return void(isLitBelow_[id] = true);  // For whoever lights it from now on.
    left_.remove(id);
    // One that has woken somebody since shows no frame any more.
    const bool isLit = isLitBelow_.take(id);
    if (!isFade(light.lightMode())) loans_.uncoverAgain(light, isLit);
  }
  // What is on its way to the light may not reach it.
  if (light.isCovered() != light.taken().isCovered) afterAnswer_.start(1s, [this] { refresh(); });
  if (!light.taken().isCovered) {
    isLitBelow_.remove(id);
  } else if (!isLitBelow_.contains(id)) {
    isLitBelow_.insert(id, loans_.isLitBelow(id));
  }
}

void CoveredLights::save() {
  QStringList texts;
  for (auto light = isLitBelow_.cbegin(); light != isLitBelow_.cend(); ++light) {
    texts << (light.value() ? light.key() : light.key() + kDark);
  }
  preferences_.set(kCovered, texts);
}
