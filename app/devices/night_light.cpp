#include "night_light.h"

bool DimmedTogether::isDimEnough(const BleDevice& light, double wanted, double before) const {
  const double own = light.brightness();
  const bool isOfThisDrag =
      before == before_ && std::abs(made_.value(light.deviceId(), -1) - own) < 0.005;
  return !isOfThisDrag && !asksForMore(wanted, before) && isNightLight(own, before) && own < wanted;
}

void DimmedTogether::setBrightness(BleDevice& light, double wanted, double before) {
  if (std::exchange(before_, before) != before) made_.clear();
  made_[light.deviceId()] = wanted;
  light.setBrightness(wanted);
}
