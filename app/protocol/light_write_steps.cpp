#include "light_write_steps.h"

#include "command_requests.h"

namespace {

// The colour itself switches a light on. One that is off is told so all the same.
QList<LightWriteStep> andPower(LightWriteStep picked, bool isOn) {
  const LookChange on = [](LightLook& look) { look.power = true; };
  picked.shows = [on, shows = picked.shows](LightLook& look) { shows(look), on(look); };
  if (isOn) return {picked};
  return {picked, {LightingStep::Power, powerOnOffRequest(true), BleWriteMode::WithResponse, on}};
}

}  // namespace

QList<LightWriteStep> buildLightWriteSteps(const QList<XyPoint>& colors, const LookChange& shows,
                                           bool isOn) {
  return andPower({LightingStep::Color, colorRequest(colors), BleWriteMode::WithoutResponse, shows},
                  isOn);
}

QList<LightWriteStep> buildLightWriteSteps(int kelvin, const LookChange& shows, bool isOn) {
  return andPower({LightingStep::Temperature, colorTemperatureRequest(kelvin),
                   BleWriteMode::WithoutResponse, shows},
                  isOn);
}
