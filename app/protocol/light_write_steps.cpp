#include "light_write_steps.h"

#include "command_requests.h"

namespace {

QList<LightWriteStep> andPower(const LightWriteStep& picked, bool isOn) {
  if (isOn) return {picked};
  return {picked, {LightingStep::Power, powerOnOffRequest(true), BleWriteMode::WithResponse}};
}

}  // namespace

QList<LightWriteStep> buildLightWriteSteps(const QList<XyPoint>& colors, bool isOn) {
  return andPower({LightingStep::Color, colorRequest(colors), BleWriteMode::WithoutResponse}, isOn);
}

QList<LightWriteStep> buildLightWriteSteps(int kelvin, bool isOn) {
  return andPower(
      {LightingStep::Temperature, colorTemperatureRequest(kelvin), BleWriteMode::WithoutResponse},
      isOn);
}
