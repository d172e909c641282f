#pragma once

#include <QtQml/qqmlregistration.h>
#include <QList>
#include <QObject>
#include <QString>
#include <optional>
#include <stdexcept>

// A place in the room: x from left to right, y from the front to the back, z upwards, each from -1
// to 1.
struct Vector3D {
  double x = 0;
  double y = 0;
  double z = 0;

  friend Vector3D operator+(const Vector3D& a, const Vector3D& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
  }
  friend Vector3D operator-(const Vector3D& a, const Vector3D& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
  }
  friend Vector3D operator*(const Vector3D& a, double factor) {
    return {a.x * factor, a.y * factor, a.z * factor};
  }
  bool operator==(const Vector3D&) const = default;

  bool isInRoom() const;
  bool isFinite() const;
  double length() const;
  Vector3D cross(const Vector3D& other) const;
  // A vector without a length stays as it is.
  Vector3D normalised() const;
};

// One run of a light's physical segments.
struct PhysicalSegment {
  int start = 0;
  int length = 0;
  bool operator==(const PhysicalSegment&) const = default;
};

// How a light is put up, and along which axis one that lies flat runs. Stored by their names.
namespace mounting {
Q_NAMESPACE
QML_NAMED_ELEMENT(Mounting)
Q_CLASSINFO("RegisterEnumClassesUnscoped", "false")

enum class MountingPose { Planar, Upright };
Q_ENUM_NS(MountingPose)

enum class PlanarHeading { XAxis, YAxis };
Q_ENUM_NS(PlanarHeading)

}  // namespace mounting
using namespace mounting;

// One independently coloured part of a light.
struct ChannelLocation {
  QString channelId;
  int channelIndex = 0;
  Vector3D mixerPosition;
  std::optional<int> logicalChannelId;
  bool operator==(const ChannelLocation&) const = default;
};

// From where to where a light reaches.
struct ServiceGeometry {
  std::optional<QString> serviceId;
  Vector3D start;
  Vector3D end;
  QList<PhysicalSegment> physicalSegments;
  bool operator==(const ServiceGeometry&) const = default;
};

struct LogicalChannelMember {
  QString serviceId;
  int index = 0;
  bool operator==(const LogicalChannelMember&) const = default;
};

// Parts of several lights that show one colour.
struct LogicalChannel {
  int channelId = 0;
  Vector3D mixerPosition;
  QList<LogicalChannelMember> members;
  bool operator==(const LogicalChannel&) const = default;
};

// A light where the person has put it.
struct StoredPlacement {
  QString deviceId;
  Vector3D position;  // Its middle.
  MountingPose mountingPose = MountingPose::Planar;
  PlanarHeading planarHeading = PlanarHeading::XAxis;
  bool isCableNear = false;
  std::optional<ServiceGeometry> serviceGeometry;
  QList<ChannelLocation> channels;
  bool operator==(const StoredPlacement&) const = default;
};

// What is wrong with a room that somebody wants to make.
struct InvalidLayoutError : std::invalid_argument {
  using std::invalid_argument::invalid_argument;
};

// The room as it is stored: every light that has a place. The default is an empty room.
class SpatialLayoutRecord {
 public:
  SpatialLayoutRecord() = default;
  // Throws InvalidLayoutError when anything lies outside the room or is there twice.
  SpatialLayoutRecord(QList<StoredPlacement> placements, QList<LogicalChannel> logicalChannels);

  // In the order they were given.
  const QList<StoredPlacement>& placements() const { return placements_; }
  const QList<LogicalChannel>& logicalChannels() const { return logicalChannels_; }

  // Null when there is none.
  const StoredPlacement* placementOf(const QString& deviceId) const;
  const LogicalChannel* logicalChannel(int channelId) const;

  bool operator==(const SpatialLayoutRecord&) const = default;

 private:
  QList<StoredPlacement> placements_;
  QList<LogicalChannel> logicalChannels_;
};
