#pragma once

#include "ble_packet.h"
#include "ble_plugin.h"
#include "light_look.h"
#include "lighting_enums.h"

// One of the writes that together show a picked colour or temperature on a light.
struct LightWriteStep {
  LightingStep kind;
  BlePacket packet;
  BleWriteMode mode;
  LookChange shows;  // How the light looks once it has taken it.
};

// What is picked comes often and without an answer. A light that is off is switched on after it,
// and must confirm that.
QList<LightWriteStep> buildLightWriteSteps(const QList<XyPoint>& colors, const LookChange& shows,
                                           bool isOn);
QList<LightWriteStep> buildLightWriteSteps(int kelvin, const LookChange& shows, bool isOn);
