#pragma once

#include "ble_packet.h"
#include "ble_plugin.h"
#include "color_values.h"
#include "lighting_enums.h"

// One of the writes that together show a picked colour or temperature on a light.
struct LightWriteStep {
  LightingStep kind;
  BlePacket packet;
  BleWriteMode mode;
};

// What is picked comes often and without an answer. A light that is off is switched on after it,
// and must confirm that.
QList<LightWriteStep> buildLightWriteSteps(const QList<XyPoint>& colors, bool isOn);
QList<LightWriteStep> buildLightWriteSteps(int kelvin, bool isOn);
