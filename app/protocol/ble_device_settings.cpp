// How a light behaves, apart from what it shows.
#include "ble_device.h"
#include "command_requests.h"
#include "light_session.h"
#include "log.h"

using namespace std::chrono_literals;

namespace {

// Shown at once. What the light does not take springs back, unless it has changed again since.
template <typename Value>
QCoro::Task<void> change(BleDevice& light, LightServices& services,
                         QBindable<std::type_identity_t<Value>> shown, Value wanted,
                         BlePacket request) {
  const Value before = shown.value();
  shown.setValue(wanted);
  const Failure failure = co_await failureOf(light.session().send(std::move(request)));
  if (!failure) co_return;
  if (shown.value() == wanted) shown.setValue(before);
  emit services.changeRefused(light.deviceId());
  std::rethrow_exception(failure.error);
}

}  // namespace

QCoro::Task<void> BleDevice::updateSwitchType(SwitchType type) {
  const auto alive = shared_from_this();
  if (!capabilities_.hasSwitchType()) {
    appLog(QStringLiteral(
        "[BleDevice] updateSwitchType - deviceType is not 4, cannot update switch type"));
    co_return;
  }
  const std::optional<SwitchType> wanted = type;
  co_await change(*this, services_, &switchType_, wanted, switchTypeRequest(type));
  appLog(QStringLiteral("[BleDevice] updateSwitchType - updated switch type to ") + enumText(type));
}

QCoro::Task<void> BleDevice::setLightStripTotalLength(int length) {
  const auto alive = shared_from_this();
  appLog(QStringLiteral("[BleDevice] setLightStripTotalLength: %1 pixels").arg(length));
  co_await change(*this, services_, &lightStripLength_, length, stripLengthRequest(length));
}

QCoro::Task<void> BleDevice::setPowerOnSettings(PowerOnSettings settings) {
  const auto alive = shared_from_this();
  co_await change(*this, services_, &powerOnSettings_, settings, powerReactionRequest(settings));
}

QCoro::Task<void> BleDevice::saveFadeTimes(int whenTurnedOn, int whenTurnedOff) {
  const auto alive = shared_from_this();
  if (whenTurnedOn != turnOnFadeTime()) {
    co_await change(*this, services_, &turnOnFadeTime_, whenTurnedOn,
                    fadeTimeRequest(true, whenTurnedOn));
  }
  if (whenTurnedOff != secondFadeTime()) {
    co_await change(*this, services_, &secondFadeTime_, whenTurnedOff,
                    fadeTimeRequest(false, whenTurnedOff));
  }
}

QCoro::Task<void> BleDevice::setFirmwareType(FirmwareType type) {
  const auto alive = shared_from_this();
  if (isMock()) {
    appLog(
        QStringLiteral("[BleDevice] Mock设备固件类型设置: %1 -> %2").arg(name(), enumText(type)));
    co_return;
  }
  appLog(QStringLiteral("[BleDevice] setFirmwareType type=") + enumText(type));
  co_await session_->send(setFirmwareTypeRequest(type));
}

QCoro::Task<void> BleDevice::resetDevice() {
  const auto alive = shared_from_this();
  if (accessPhase() != BleAccessPhase::Authorized) co_return;
  if (isMock()) {
    appLog(QStringLiteral("[BleDevice] Mock设备重置: ") + name());
    co_return;
  }
  appLog(QStringLiteral("[BleDevice] resetDevice"));
  co_await session_->send(resetDeviceRequest(services_.settings.resetValue));
}

void BleDevice::beginFirmwareUpdate(const FirmwareUpdateTarget& target) {
  if (activeFirmwareUpdate()) {
    throw std::logic_error("Firmware update already active for " + deviceId_.toStdString());
  }
  storeActiveFirmwareUpdate(target);
  clearNeedsReconnect();
  appLog(QStringLiteral("[BleDevice] beginFirmwareUpdate %1 (%2): %3")
             .arg(name(), deviceId_, target.toString()));
}

void BleDevice::endFirmwareUpdate() {
  if (!activeFirmwareUpdate()) return;
  const QString target = activeFirmwareUpdate()->toString();
  storeActiveFirmwareUpdate(std::nullopt);
  appLog(
      QStringLiteral("[BleDevice] endFirmwareUpdate %1 (%2): %3").arg(name(), deviceId_, target));
  markNeedsReconnect();
  emit connectionPhaseAnnounced(connectionPhaseOf(linkPhase(), accessPhase()));
}

QCoro::Task<DeviceInfo> BleDevice::queryVersion(bool ofBootLoader) {
  const auto alive = shared_from_this();
  const CommandType question = ofBootLoader ? CommandType::GetBootVer : CommandType::DeviceVersion;
  Deferred<DeviceInfo> answer;
  const auto watch = connect(session_.get(), &LightSession::packetReceived, this,
                             [=, this](const BlePacket& packet) mutable {
                               const auto info = ofBootLoader ? bootInfo() : deviceInfo();
                               if (packet.command() == question && info) answer.complete(*info);
                             });
  const auto unwatch = qScopeGuard([watch] { disconnect(watch); });
  co_await session_->send(readRequest(question));
  co_return co_await withTimeout(services_.clock, 12s, answer.future(),
                                 "The light did not tell its version");
}
