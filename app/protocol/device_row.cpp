#include "device_row.h"

#include "light_abilities.h"

db::Device toRow(const BleDevice& device, int sortOrder, const QDateTime& now) {
  const DeviceCapabilities& can = device.capabilities();
  db::Device row{.id = device.deviceId(),
                 .name = device.name(),
                 .deviceIcon = device.iconCode(),
                 .sortOrder = sortOrder,
                 .protocolVersion = can.protocolVersion(),
                 .deviceMicrophoneAvailability = int(can.deviceMicrophoneSupport()),
                 .phoneMicrophoneRhythmAvailability = int(can.phoneMicrophoneRhythmSupport()),
                 .colorPointCount = can.colorPointCount(),
                 .deviceType = can.deviceType(),
                 .supports2ByteBrightness = can.supports2ByteBrightness(),
                 .rhythmSegmentCount = can.rhythmSegmentCount(),
                 .createdAt = now.toMSecsSinceEpoch(),
                 .updatedAt = now.toMSecsSinceEpoch()};
  for (const LightAbility& ability : lightAbilities()) {
    if (ability.column) row.*ability.column = int((can.*ability.support)());
  }
  return row;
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
  capabilities.storeRhythmSegmentCount(row.rhythmSegmentCount);
  for (const LightAbility& ability : lightAbilities()) {
    if (ability.column) (capabilities.*ability.setSupport)(support(row.*ability.column));
  }
}
