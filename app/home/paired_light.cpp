#include "paired_light.h"

#include "scene_model.h"
#include "tasks.h"
#include "translate.h"

bool isDeviceInMusicMode(BleDevice& device, DeviceStatusService& status) {
  if (device.capabilities().deviceMicrophoneSupport() != CapabilitySupport::Supported) return false;
  if (!status.isDeviceReady(device)) return false;
  const auto settings = device.micSettings();
  const bool isKnown = settings && settings->mode != DeviceMicMode::Unknown;
  return isKnown ? settings->mode == DeviceMicMode::Music : device.isHardwareRhythmActive();
}

PairedLight::PairedLight(std::shared_ptr<BleDevice> device, DeviceStatusService& status,
                         QObject* parent)
    : QObject(parent), device_(std::move(device)), statusService_(status) {
  const auto refresh = [this] { this->refresh(); };
  for (const auto changed :
       {&BleDevice::nameChanged, &BleDevice::powerChanged, &BleDevice::brightnessChanged,
        &BleDevice::displayColorsChanged, &BleDevice::currentSceneChanged,
        &BleDevice::scenePlayingChanged, &BleDevice::sceneSpeedChanged,
        &BleDevice::isCoveredChanged, &BleDevice::micSettingsChanged,
        &BleDevice::isHardwareRhythmActiveChanged, &BleDevice::deviceInfoChanged,
        &BleDevice::updateModelChanged, &BleDevice::isHalfUpdatedChanged,
        &BleDevice::activeFirmwareUpdateChanged}) {
    connect(device_.get(), changed, this, refresh);
  }
  connect(&device_->capabilities(), &DeviceCapabilities::deviceMicrophoneSupportChanged, this,
          refresh);
  connect(&statusService_.watchPresence(*device_), &DeviceStatus::linkStateChanged, this, refresh);
  refresh();
}

void PairedLight::refresh() {
  const DevicePresence presence = statusService_.presenceOf(*device_);
  const auto scene = device_->currentScene();
  storeName(device_->name());
  storeIconNumber(device_->iconCode());
  storePresence(presence.label());
  storeKnown(device_->deviceInfo().has_value());
  const auto offer = device_->updateModel();
  storeOfferedFirmware(offer ? offer->firmware.version : 0);
  storeTakesFirmware(device_->activeFirmwareUpdate().has_value());
  storeReady(presence.isReady());
  storeHalfUpdated(device_->isHalfUpdated() && !ready() && !takesFirmware());
  storeSynced(isDeviceInMusicMode(*device_, statusService_));
  storeOn(ready() && !synced() && device_->power());
  storeBrightness(device_->brightness());
  storeColors(device_->displayColors());
  storeMoving(on() && device_->scenePlaying() && !device_->isCovered());
  const int speed = scene ? scene->scene().speed : device_->sceneSpeed();
  const std::chrono::milliseconds period = sceneColorCycleDuration(speed, int(colors().size()));
  storePeriod(int(period.count()));
  storeStatus(statusText(presence));
  const bool wakes = device_->lightMode() == LightMode::Wakeup;
  const char* const program = wakes ? "programWakeUp" : "programGoToSleep";
  storeProgram(on() && device_->isFading() ? translate(QString::fromLatin1(program)) : QString());
}

QString PairedLight::statusText(const DevicePresence& presence) const {
  // The computer's music leads a light only until somebody taps: its card stays as it is.
  const bool isLed = on() && device_->isCovered();
  if (synced() || isLed) return translate(QStringLiteral("rhythm_synced_status"));
  if (moving()) return translate(QStringLiteral("dynamic_effect_playing"));
  if (on()) return {};
  return ready() ? translate(QStringLiteral("off")) : presence.label();
}

void PairedLight::togglePower() {
  if (ready()) spawn(device_->setPower(!device_->power()), "[PairedDeviceCard]");
}

void PairedLight::setBrightness(double brightness) {
  if (ready()) device_->setBrightness(brightness);
}

#include "moc_paired_light.cpp"
