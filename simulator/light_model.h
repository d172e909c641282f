#pragma once

#include <QByteArray>
#include <QList>
#include <QString>
#include <cstdint>
#include <optional>

#include "light_frame.h"

// What a kind of light is made of.
struct LightModel {
  QString address;
  QString name;       // As its owner calls it.
  QByteArray number;  // Four characters.
  uint8_t icon = 1;
  uint8_t type = 1;  // 1 shines, 4 is a switch.
  uint8_t colorPoints = 5;
  bool fineBrightness = false;  // In 10,000 steps instead of 254.
  // Reports its range with its temperature.
  std::optional<std::pair<uint16_t, uint16_t>> kelvinRange = {};
  // Measures its power, listens to music, and tells its length.
  bool hasExtras = false;
  uint8_t segments = 0;  // Each follows the computer's music in its own way; 0: it can't follow.
  double watts = 9;      // At full brightness.
  int rssi = -60;        // In dBm, where the application stands.

  // The others are met with silence.
  bool understands(uint16_t command) const;
};

// How a light and an application prove to each other that they belong together, and what a light
// must hear before it forgets everything.
struct LightKeys {
  uint32_t authAddend = 0x13579BDF;
  uint32_t authShift = 3;  // In bits.
  uint32_t resetValue = 0x52534554;
};

// The lights that surround a first run without hardware: a strip that can do everything, a bulb, a
// lamp that is only white, a switch, and a lamp that stands on the floor.
QList<LightModel> simulatedRoster();
