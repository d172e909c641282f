#include "night_light.h"

bool isDimEnough(const BleDevice& light, double wanted, double before) {
  const double own = light.brightness();
  return !asksForMore(wanted, before) && isNightLight(own, before) && own < wanted;
}
