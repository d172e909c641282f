#include "device_row.h"

db::Device toRow(const BleDevice& device, int sortOrder, const QDateTime& now) {
  const DeviceCapabilities& can = device.capabilities();
  return {.id = device.deviceId(),
          .name = device.name(),
          .deviceIcon = device.iconCode(),
          .sortOrder = sortOrder,
          .protocolVersion = can.protocolVersion(),
          .deviceMicrophoneAvailability = int(can.deviceMicrophoneSupport()),
          .phoneMicrophoneRhythmAvailability = int(can.phoneMicrophoneRhythmSupport()),
          .colorPointCount = can.colorPointCount(),
          .deviceType = can.deviceType(),
          .supports2ByteBrightness = can.supports2ByteBrightness(),
          .powerStatsAvailability = int(can.powerStatsSupport()),
          .lightStripLengthAvailability = int(can.lightStripLengthSupport()),
          .rhythmSegmentCount = can.rhythmSegmentCount(),
          .createdAt = now.toMSecsSinceEpoch(),
          .updatedAt = now.toMSecsSinceEpoch()};
}

void restoreCapabilities(const db::Device& row, DeviceCapabilities& capabilities) {
  const auto support = [](int stored) { return enumFromValue(stored, CapabilitySupport::Unknown); };
  capabilities.setProtocolVersion(row.protocolVersion);
  capabilities.setDeviceMicrophoneSupport(support(row.deviceMicrophoneAvailability));
  capabilities.setPhoneMicrophoneRhythmSupport(support(row.phoneMicrophoneRhythmAvailability));
  capabilities.storeColorPointCount(row.colorPointCount);
  capabilities.storeDeviceType(row.deviceType);
  if (row.supports2ByteBrightness) {
    capabilities.setBrightnessEncoding(BrightnessEncoding::TwoBytes);
  }
  capabilities.setPowerStatsSupport(support(row.powerStatsAvailability));
  capabilities.setLightStripLengthSupport(support(row.lightStripLengthAvailability));
  capabilities.storeRhythmSegmentCount(row.rhythmSegmentCount);
}
