#pragma once

#include <QByteArray>
#include <functional>
#include <optional>

#include "light_values.h"

// The payloads of a light's answers, as values that mean something. Nothing for a payload that does
// not have the shape of its command: whatever a light sends, nothing is read past its end.

// Uses what a payload has told. False when that was nothing.
template <typename T, typename Use>
bool take(const std::optional<T>& told, Use use) {
  if (told) use(*told);
  return told.has_value();
}

std::optional<int> parseByte(QByteArrayView payload);                // Exactly 1 byte.
std::optional<int> parseWord(QByteArrayView payload);                // Exactly 2 bytes.
std::optional<QString> parseText(QByteArrayView payload, int size);  // Exactly `size` characters.

struct BrightnessReply {
  double brightness;  // 0..1
  BrightnessEncoding encoding;
};
std::optional<BrightnessReply> parseBrightness(QByteArrayView payload);

struct ColorReply {
  // Only told while a scene plays.
  struct Scene {
    double brightness;  // 0..1
    int speed;
    int playState;  // 1 plays; others stand still.
  };
  QList<XyPoint> colors;  // Always five.
  std::optional<Scene> scene;
};
std::optional<ColorReply> parseColors(QByteArrayView payload);

// A light may tell its colour temperature, the range it can show, or both. All in kelvin.
struct ColorTemperatureReply {
  struct Range {
    int min;
    int max;
  };
  std::optional<int> kelvin;
  std::optional<Range> range;
};
std::optional<ColorTemperatureReply> parseColorTemperature(QByteArrayView payload);
std::optional<ColorTemperatureReply::Range> parseColorTemperatureRange(QByteArrayView payload);

std::optional<DeviceInfo> parseDeviceInfo(QByteArrayView payload);
// Nothing also for modes that the application has no name for, such as that of a playing scene.
std::optional<LightMode> parseCurrentMode(QByteArrayView payload);
std::optional<PowerOnSettings> parsePowerOnSettings(QByteArrayView payload);
std::optional<ProgramScheduleData> parseProgramScheduleData(QByteArrayView payload);

struct FadeTimeReply {
  bool whenTurnedOn;
  int fadeTime;
};
std::optional<FadeTimeReply> parseFadeTime(QByteArrayView payload);

std::optional<DeviceMicSettings> parseDeviceMicSettings(QByteArrayView payload);
// Watts, or kilowatt hours.
std::optional<double> parseEnergy(QByteArrayView payload);

// Lights know nothing of the colour wheel: this finds a colour's place on it.
using ToPickedColor = std::function<PickedColor(XyPoint)>;

std::optional<EffectSelection> parseEffect(QByteArrayView payload, const ToPickedColor& pick);
// What the light reports, with the places on the wheel of colours that it only repeats.
QList<PickedColor> mergeReportedColorPoints(const QList<XyPoint>& reported,
                                            const QList<PickedColor>& current,
                                            const ToPickedColor& pick);

// Lights refuse music colours at the edges of the diagram, and never report them.
bool isBleXyColorSendable(XyPoint color);
