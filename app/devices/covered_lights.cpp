#include "covered_lights.h"

#include "preferences.h"

using namespace std::chrono_literals;

static const QString kCovered = QStringLiteral("covered_lights");

CoveredLights::CoveredLights(Preferences& preferences, DeviceManager& devices, LightLoans& loans,
                             Clock& clock)
    : preferences_(preferences),
      devices_(devices),
      loans_(loans),
      left_(preferences.texts(kCovered)),
      afterAnswer_(clock) {
  watch_.followAll(devices);
}

void CoveredLights::refresh() {
  const QStringList known = preferences_.texts(kCovered);
  QStringList covered = known;
  for (const auto& light : devices_.devices()) {
    const QString& id = light->deviceId();
    if (!light->hasToldLook()) continue;
    if (light->power() && left_.removeOne(id)) loans_.uncoverAgain(*light);
    // What is on its way to the light may not reach it.
    if (light->isCovered() != light->taken().isCovered)
      afterAnswer_.start(1s, [this] { refresh(); });
    if (!light->taken().isCovered && !left_.contains(id)) {
      covered.removeOne(id);
    } else if (!covered.contains(id)) {
      covered << id;
    }
  }
  if (covered != known) preferences_.set(kCovered, covered);
}
