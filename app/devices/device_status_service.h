#pragma once

#include <QDateTime>
#include <QHash>
#include <memory>
#include <optional>

#include "ble_device.h"

// How far the link to a light has come.
struct DeviceLinkState {
  DeviceConnectionPhase phase = DeviceConnectionPhase::Offline;
  std::optional<QString> failure;  // Only with the phase Failed.
  QDateTime changedAt;
  std::optional<QDateTime> readySince;  // Stays when the light is no longer ready.

  DeviceLinkState next(DeviceConnectionPhase phase, const std::optional<QString>& lastFailure,
                       const QDateTime& now) const;

  // Every step is news, also one that repeats the last.
  friend bool operator==(const DeviceLinkState&, const DeviceLinkState&) { return false; }
};

// What the screens show of it.
struct DevicePresence {
  DeviceAvailability availability = DeviceAvailability::Offline;

  static DevicePresence fromLinkState(const DeviceLinkState& state);
  bool isReady() const { return availability == DeviceAvailability::Ready; }
  QString label() const;
};

// The link and the presence of one light, to be watched.
class DeviceStatus : public QObject {
  Q_OBJECT
  OBSERVABLE(DeviceStatus, DeviceLinkState, linkState, publish)

 public:
  DevicePresence presence() const { return DevicePresence::fromLinkState(linkState()); }
};

// Answers what everybody asks before a light is offered or told anything: is it there?
class DeviceStatusService : public QObject {
  Q_OBJECT

 public:
  explicit DeviceStatusService(const Clock& clock) : clock_(clock) {}

  // Follows the light from the first question on, as long as the light lives.
  DeviceStatus& watchPresence(BleDevice& device);
  DevicePresence presenceOf(BleDevice& device) { return watchPresence(device).presence(); }
  bool isDeviceReady(BleDevice& device) { return presenceOf(device).isReady(); }
  // Ready, and nothing blocks it: whatever a person picks may go to it now.
  bool isWritable(BleDevice& device) {
    return isDeviceReady(device) && !device.activeFirmwareUpdate();
  }

  // A removed light counts as gone at once, though its link may take a moment to end.
  void forgetDevice(BleDevice& device);

 private:
  void publish(const BleDevice& device, DeviceStatus& status, DeviceConnectionPhase phase) const;

  const Clock& clock_;
  QHash<const QObject*, std::shared_ptr<DeviceStatus>> statuses_;
};
