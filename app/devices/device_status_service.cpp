/*
 * Follows the link of each light and derives from it what the screens show. The first question
 * about a light makes watchPresence create its status from the current phases and connect it to
 * those that the light announces. Each announcement goes through publish, which builds the next
 * state from the last one; the presence is worked out from that state when somebody asks.
 */
#include "device_status_service.h"

#include "translate.h"

DeviceLinkState DeviceLinkState::next(DeviceConnectionPhase phase,
                                      const std::optional<QString>& lastFailure,
                                      const QDateTime& now) const {
  const bool changed = phase != this->phase;
  DeviceLinkState next{.phase = phase,
                       .changedAt = changed || !changedAt.isValid() ? now : changedAt,
                       .readySince = readySince};
  // A repeated failure without a reason keeps the earlier one; every other phase starts with none.
  if (phase == DeviceConnectionPhase::Failed) next.failure = lastFailure ? lastFailure : failure;
  if (phase == DeviceConnectionPhase::Ready && (changed || !readySince)) next.readySince = now;
  return next;
}

DevicePresence DevicePresence::fromLinkState(const DeviceLinkState& state) {
  switch (state.phase) {
    case DeviceConnectionPhase::Ready:
      return {DeviceAvailability::Ready};
    case DeviceConnectionPhase::Offline:
    case DeviceConnectionPhase::Failed:
    case DeviceConnectionPhase::Disconnecting:
      return {DeviceAvailability::Offline};
    default:
      return {DeviceAvailability::Connecting};
  }
}

QString DevicePresence::label() const {
  switch (availability) {
    case DeviceAvailability::Ready:
      return translate(QStringLiteral("light_state_connected"));
    case DeviceAvailability::Connecting:
      return translate(QStringLiteral("light_state_connecting"));
    default:
      return translate(QStringLiteral("light_state_offline"));
  }
}

DeviceStatus& DeviceStatusService::watchPresence(BleDevice& device) {
  std::shared_ptr<DeviceStatus>& status = statuses_[&device];
  // The lookup has added an empty pointer for an unknown light, so a filled one means that it is
  // followed already.
  if (status) return *status;
  status = std::make_shared<DeviceStatus>();
  publish(device, *status, connectionPhaseOf(device.linkPhase(), device.accessPhase()));
  connect(&device, &BleDevice::connectionPhaseAnnounced, status.get(),
          [this, &device, status = status.get()](DeviceConnectionPhase phase) {
            publish(device, *status, phase);
          });
  // The key is only an address. If the entry stayed, a later light at the same address would get
  // the status of this one.
  connect(&device, &QObject::destroyed, this, [this](QObject* gone) { statuses_.remove(gone); });
  return *status;
}

void DeviceStatusService::forgetDevice(BleDevice& device) {
  publish(device, watchPresence(device), DeviceConnectionPhase::Offline);
}

void DeviceStatusService::publish(const BleDevice& device, DeviceStatus& status,
                                  DeviceConnectionPhase phase) const {
  status.publish(
      status.linkState().next(phase, device.lastConnectionFailureReason(), clock_.now()));
}

#include "moc_device_status_service.cpp"
