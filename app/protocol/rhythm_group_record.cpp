#include "rhythm_group_record.h"

#include "ble_device.h"
#include "log.h"

namespace {

constexpr int kMusicRunsFlag = 0x04;

bool leadsGroup(const RhythmGroupState& status) {
  return status.networkRole == RhythmGroupNetworkRole::PrivateLeader ||
         (status.networkRole == RhythmGroupNetworkRole::ExternalGateway &&
          status.musicRole == RhythmGroupMusicRole::Leader);
}

}  // namespace

void RhythmGroupRecord::receive(const QByteArray& notification) {
  try {
    const RhythmGroupState status = parseRhythmGroupStatus(notification);
    DeviceCapabilities& capabilities = device_.capabilities();
    if (status.isCleared()) {
      capabilities.setRhythmGroupSupport(CapabilitySupport::Unsupported);
      store(std::nullopt);
      emit services_.rhythmGroupForgotten(device_.deviceId());
      emit answered(status);
      return;
    }
    if (status.eui.isValid()) capabilities.setRhythmGroupSupport(CapabilitySupport::Supported);
    apply(status);
  } catch (const RhythmGroupParseException& error) {
    appLog(QStringLiteral("[BleDevice] rhythmGroup bare notification parse failed id=%1 error=%2")
               .arg(device_.deviceId(), QString::fromUtf8(error.what())));
    emit unreadable(error);
  }
}

void RhythmGroupRecord::apply(const RhythmGroupState& status) {
  store(status);
  const bool ownMusic =
      device_.micSettings() && device_.micSettings()->mode == DeviceMicMode::Music;
  if (leadsGroup(status) && !(status.flags & kMusicRunsFlag) && !ownMusic) {
    emit services_.hardwareRhythmStoppedHook(&device_);
  }
  emit answered(status);
}

void RhythmGroupRecord::store(const std::optional<RhythmGroupState>& status) {
  storeSnapshot({status, device_.sessionEpoch(), snapshot().sequence + 1, services_.clock.now()});
}

#include "moc_rhythm_group_record.cpp"
