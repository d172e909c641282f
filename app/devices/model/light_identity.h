#pragma once

#include <QHash>
#include <QString>

#include "device_id.h"

// Who is meant: a light, one of its colours, a scene, a group of lights. What exists has passed its
// checks; a value that fails them throws std::invalid_argument.

// Each returns its input. `name` is that of the argument, for the message.
const QString& requireIdentity(const QString& text, const char* name);
qint64 requireNonNegative(qint64 value, const char* name);
double requireUnitInterval(const char* name, double value);

// The address of a light. Its spelling is kept, but letter case makes no other light.
class BleDeviceIdentity {
 public:
  explicit BleDeviceIdentity(const QString& deviceId)
      : deviceId_(requireIdentity(deviceId, "deviceId")) {}
  const QString& deviceId() const { return deviceId_; }

  friend bool operator==(const BleDeviceIdentity& a, const BleDeviceIdentity& b) {
    return sameDeviceId(a.deviceId_, b.deviceId_);
  }
  friend size_t qHash(const BleDeviceIdentity& identity, size_t seed = 0) {
    return qHash(identity.deviceId_.toCaseFolded(), seed);
  }

 private:
  QString deviceId_;
};

class LightIdentity {
 public:
  // The service "main" is the whole light.
  explicit LightIdentity(BleDeviceIdentity device,
                         const QString& serviceKey = QStringLiteral("main"))
      : device_(std::move(device)), serviceKey_(requireIdentity(serviceKey, "serviceKey")) {}
  static LightIdentity forDevice(const QString& deviceId) {
    return LightIdentity(BleDeviceIdentity(deviceId));
  }
  const BleDeviceIdentity& device() const { return device_; }
  const QString& serviceKey() const { return serviceKey_; }

  bool operator==(const LightIdentity&) const = default;
  friend size_t qHash(const LightIdentity& light, size_t seed = 0) {
    return qHashMulti(seed, light.device_, light.serviceKey_);
  }

 private:
  BleDeviceIdentity device_;
  QString serviceKey_;
};

// A light in one of its lives: after it was removed and added again, the generation is another, and
// what was meant for the old one no longer reaches it.
class VersionedLightIdentity {
 public:
  VersionedLightIdentity(LightIdentity light, qint64 generation)
      : light_(std::move(light)), generation_(requireNonNegative(generation, "generation")) {}
  const LightIdentity& light() const { return light_; }
  qint64 generation() const { return generation_; }

  bool operator==(const VersionedLightIdentity&) const = default;
  friend size_t qHash(const VersionedLightIdentity& light, size_t seed = 0) {
    return qHashMulti(seed, light.light_, light.generation_);
  }

 private:
  LightIdentity light_;
  qint64 generation_;
};

// One of the colours that a light shows side by side, counted from 0.
class LightColorSlot {
 public:
  LightColorSlot(LightIdentity light, int slot)
      : light_(std::move(light)), slot_(int(requireNonNegative(slot, "slot"))) {}
  const LightIdentity& light() const { return light_; }
  int slot() const { return slot_; }

  bool operator==(const LightColorSlot&) const = default;
  friend size_t qHash(const LightColorSlot& slot, size_t seed = 0) {
    return qHashMulti(seed, slot.light_, slot.slot_);
  }

 private:
  LightIdentity light_;
  int slot_;
};

class VersionedColorSlot {
 public:
  VersionedColorSlot(LightColorSlot slot, qint64 generation)
      : slot_(std::move(slot)), generation_(requireNonNegative(generation, "generation")) {}
  const LightColorSlot& slot() const { return slot_; }
  qint64 generation() const { return generation_; }

  bool operator==(const VersionedColorSlot&) const = default;
  friend size_t qHash(const VersionedColorSlot& slot, size_t seed = 0) {
    return qHashMulti(seed, slot.slot_, slot.generation_);
  }

 private:
  LightColorSlot slot_;
  qint64 generation_;
};

// The id of a scene, as text.
class SceneKey {
 public:
  explicit SceneKey(const QString& sceneId) : sceneId_(requireIdentity(sceneId, "sceneId")) {}
  const QString& sceneId() const { return sceneId_; }

  bool operator==(const SceneKey&) const = default;
  friend size_t qHash(const SceneKey& key, size_t seed = 0) { return qHash(key.sceneId_, seed); }

 private:
  QString sceneId_;
};

// Lights that show a scene together: "home_all" are all, else the id of a room, zone or scene.
class LightingScopeKey {
 public:
  explicit LightingScopeKey(const QString& scopeId)
      : scopeId_(requireIdentity(scopeId, "scopeId")) {}
  const QString& scopeId() const { return scopeId_; }

  bool operator==(const LightingScopeKey&) const = default;
  friend size_t qHash(const LightingScopeKey& key, size_t seed = 0) {
    return qHash(key.scopeId_, seed);
  }

 private:
  QString scopeId_;
};
