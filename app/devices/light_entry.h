#pragma once

#include <QSet>

#include "ble_device.h"
#include "color_target.h"
#include "light_identity.h"

// What a light can show, at one moment: for those who plan colours and scenes. It follows from the
// answers in DeviceCapabilities and from what the light shows.
struct LightCapabilities {
  LightIdentity identity;
  qint64 revision = 0;  // Grows with every change.
  CapabilitySupport brightness = CapabilitySupport::Unknown;
  CapabilitySupport color = CapabilitySupport::Unknown;
  CapabilitySupport temperature = CapabilitySupport::Unknown;
  CapabilitySupport gradient = CapabilitySupport::Unknown;  // Several colours side by side.
  std::optional<QSet<int>> editableColorSlots;              // None while nobody knows.
  std::optional<ColorTemperatureRange> temperatureRange;

  bool operator==(const LightCapabilities&) const = default;
};

// What a light shows now.
struct LightState {
  VersionedLightIdentity identity;
  qint64 revision = 0;       // Grows with every change,
  qint64 colorRevision = 0;  // and this one when the colours change.
  ColorTarget colorTarget;
  bool power = false;
  std::optional<double> brightness;  // 0..1
  // The last known colour where the light shows none of its own.
  std::optional<ColorTarget> fallbackTarget;

  bool operator==(const LightState&) const = default;
};

struct LightAvailability {
  bool controllable = false;  // Takes commands now.
  bool firmwareUpdating = false;

  bool operator==(const LightAvailability&) const = default;
};

struct LightEntry {
  // Throws std::invalid_argument when they are of two lights.
  LightEntry(LightState state, LightCapabilities capabilities, LightAvailability availability);

  LightState state;
  LightCapabilities capabilities;
  LightAvailability availability;

  bool operator==(const LightEntry&) const = default;
};

// All lights at one moment.
struct LightSnapshot {
  qint64 revision = 0;
  QHash<LightIdentity, LightEntry> lights;

  bool operator==(const LightSnapshot&) const = default;
};

// Throws std::invalid_argument when a light comes twice.
QHash<LightIdentity, LightEntry> indexLightsByIdentity(const QList<LightEntry>& entries);

// ---- Reading a live light. Odd values that it reports count as unknown.

// Sockets and switches are no lights.
bool isLight(const BleDevice& device);
LightCapabilities deriveCapabilities(const BleDevice& device, const LightIdentity& identity,
                                     qint64 revision);
ColorTarget primaryColorTarget(const BleDevice& device);
std::optional<ColorTarget> colorListTarget(const BleDevice& device);
std::optional<ColorTarget> kelvinTarget(const BleDevice& device);
std::optional<ColorTarget> fallbackColorTarget(const BleDevice& device);
std::optional<double> deviceBrightnessOrNull(const BleDevice& device);
std::optional<ColorTemperatureRange> deviceTemperatureRange(const BleDevice& device);
