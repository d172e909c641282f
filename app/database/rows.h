#pragma once

#include <QString>
#include <optional>

#include "table.h"

// The rows of the database, one struct a table. Times are milliseconds since 1970, colours packed
// ARGB. The initial value of a member is also what the database fills in where an older row has
// none.
namespace db {

struct Area {
  QString id;
  QString name;
  QString iconKey = QStringLiteral("sofa");
  QString areaType = QStringLiteral("room");
  int sortOrder = 0;
  QString activeRhythmMode = QStringLiteral("off");
  double brightness = 1;  // 0..1
  QString selectedPaletteId = QStringLiteral("preset_sunset");
  qint64 createdAt = 0;
  qint64 updatedAt = 0;

  bool operator==(const Area&) const = default;
};

struct Scene {
  int id = 0;
  QString name;
  QString sceneType;      // The name of a SceneType: "preset" or "gradient".
  double brightness = 1;  // 0..1
  int sortOrder = 0;
  std::optional<QString> iconKey;
  int speed = 0;
  bool autoPlay = false;
  std::optional<int> presetId;
  int colorTemperature = 4000;             // Kelvin.
  std::optional<QString> activeDeviceIds;  // A JSON array. NULL: all lights.
  qint64 createdAt = 0;
  qint64 updatedAt = 0;

  bool operator==(const Scene&) const = default;
};

struct SceneColor {
  std::optional<qint64> id;  // Given by the database.
  int sceneId = 0;
  int position = 0;                 // Counted from 0.
  std::optional<int> displayOrder;  // Counted from 1.
  double cieX = 0;
  double cieY = 0;
  quint32 rgbValue = 0;
  double normalizedX = 0;
  double normalizedY = 0;

  bool operator==(const SceneColor&) const = default;
};

// The four availabilities are positions in CapabilitySupport.
struct Device {
  QString id;
  QString name;
  int deviceIcon = 0;
  std::optional<QString> areaId;
  int sortOrder = 0;
  std::optional<int> protocolVersion;
  int deviceMicrophoneAvailability = 0;
  int phoneMicrophoneRhythmAvailability = 0;
  int colorPointCount = 1;
  std::optional<int> deviceType;
  bool supports2ByteBrightness = false;
  int powerStatsAvailability = 0;
  int lightStripLengthAvailability = 0;
  int rhythmSegmentCount = 1;
  qint64 createdAt = 0;
  qint64 updatedAt = 0;

  bool operator==(const Device&) const = default;
};

struct ProgramSchedule {
  QString deviceId;
  int slotIndex = 0;
  qint64 timestamp = 0;  // Seconds since 1970, as the light counts.
  int wakeOrSleep = 0;
  int fadeTime = 0;
  int style = 0;
  bool enabled = false;
  int reserved = 0;
  qint64 updatedAt = 0;

  bool operator==(const ProgramSchedule&) const = default;
};

struct EffectPreset {
  QString id;
  QString sectionKey;
  QString sectionTitleKey;
  int sectionSortOrder = 0;
  QString titleKey;
  QString subtitleKey;
  int effectTypeValue = 0;
  QString visualKind;  // The name of an EffectVisualKind.
  quint32 accentColorValue = 0;
  int defaultBrightness = 0;
  int defaultSpeed = 0;
  std::optional<quint32> defaultColorRgbValue;
  std::optional<double> defaultColorX;
  std::optional<double> defaultColorY;
  std::optional<int> temperature;  // Kelvin.
  bool isCustomColorEntry = false;
  int itemSortOrder = 0;
  qint64 createdAt = 0;
  qint64 updatedAt = 0;

  bool operator==(const EffectPreset&) const = default;
};

struct DesktopRhythmLayoutPlacement {
  QString sessionId;
  QString deviceId;
  double positionX = 0;
  double positionY = 0;
  double positionZ = 0;
  QString mountingPose;
  QString planarHeading;
  bool isCableNear = false;
  QString channelLocationsJson = QStringLiteral("[]");
  qint64 updatedAt = 0;

  bool operator==(const DesktopRhythmLayoutPlacement&) const = default;
};

template <typename Row>
const Table<Row>& tableOf();
template <>
const Table<Area>& tableOf();
template <>
const Table<Scene>& tableOf();
template <>
const Table<SceneColor>& tableOf();
template <>
const Table<Device>& tableOf();
template <>
const Table<ProgramSchedule>& tableOf();
template <>
const Table<EffectPreset>& tableOf();
template <>
const Table<DesktopRhythmLayoutPlacement>& tableOf();

// In the order of their creation: a table comes after those it refers to.
QList<const TableDefinition*> allTables();

}  // namespace db
