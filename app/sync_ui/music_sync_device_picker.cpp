/*
 * Lets somebody choose lights for music and shows the choice on the lights themselves. Each entry
 * listens to its light and that light's status and stores what it finds. Changes of readiness,
 * capability or selection make the picker work out anew the count and what the sheet may do. A tap
 * goes through toggle, which checks it, flips the selection and asks for a preview colour.
 */
#include "music_sync_device_picker.h"

#include <algorithm>

#include "enum_names.h"
#include "log.h"
#include "spatial_placement.h"
#include "translate.h"

namespace {

constexpr QRgb kSelected = qRgb(0, 122, 255), kUnselected = qRgb(255, 45, 85);

void logAvailability(const BleDevice& light) {
  const DeviceCapabilities& can = light.capabilities();
  const QString phone = enumName(can.phoneMicrophoneRhythmSupport());
  // All values go into one arg call, so a percent sign in a light's name isn't taken for a place
  // to fill. The phone support fills both places marked %3.
  appLog(QStringLiteral("[MusicSync][PickerFilter] id=%1 name=%2 mode=phone availability=%3 "
                        "deviceMic=%4 phoneRhythm=%3")
             .arg(light.deviceId(), light.name(), phone, enumName(can.deviceMicrophoneSupport())));
}

}  // namespace

SyncPickerLight::SyncPickerLight(std::shared_ptr<BleDevice> light, DeviceStatusService& status,
                                 QObject* parent)
    : QObject(parent), light_(std::move(light)), status_(status) {
  const auto refresh = [this] { this->refresh(); };
  connect(light_.get(), &BleDevice::nameChanged, this, refresh);
  connect(light_.get(), &BleDevice::deviceInfoChanged, this, refresh);
  for (const auto changed : {&DeviceCapabilities::phoneMicrophoneRhythmSupportChanged,
                             &DeviceCapabilities::lightStripLengthSupportChanged}) {
    connect(&light_->capabilities(), changed, this, refresh);
  }
  connect(&status_.watchPresence(*light_), &DeviceStatus::linkStateChanged, this, refresh);
  refresh();
}

void SyncPickerLight::refresh() {
  storeName(light_->name());
  storeKind(isStrip(*light_) ? DeviceCategory::LightStrip : DeviceCategory::Bulb);
  const bool isAtScreen = isMadeForScreens(*light_);
  // The monitor picture is used only for a screen light whose icon number is below 1. Otherwise it
  // stays empty.
  storePicture(isAtScreen && iconNumber() < 1 ? QStringLiteral("monitor") : QString());
  storeReady(status_.isDeviceReady(*light_));
  // Support that isn't known yet counts as not capable.
  storeCapable(light_->capabilities().phoneMicrophoneRhythmSupport() ==
               CapabilitySupport::Supported);
}

MusicSyncDevicePicker::MusicSyncDevicePicker(const QStringList& chosen, const DeviceList& devices,
                                             DeviceStatusService& status, Notices& notices,
                                             std::shared_ptr<MusicSyncPreviewSession> previews)
    : notices_(notices), previews_(std::move(previews)) {
  for (const auto& device : devices) {
    logAvailability(*device);
    auto* const light = new SyncPickerLight(device, status, this);
    lights_.append(light);
    // Only a light known to be unsupported loses its earlier choice. One still unknown stays
    // selected, and result() includes it once it turns out to be capable.
    const bool isEligible =
        device->capabilities().phoneMicrophoneRhythmSupport() != CapabilitySupport::Unsupported;
    // Set before the connections below, so that refresh runs once over the full list instead of
    // during its making.
    light->storeSelected(isEligible && chosen.contains(light->deviceId()));
    for (const auto changed : {&SyncPickerLight::readyChanged, &SyncPickerLight::capableChanged,
                               &SyncPickerLight::selectedChanged}) {
      connect(light, changed, this, [this] { refresh(); });
    }
  }
  refresh();
}

void MusicSyncDevicePicker::onReady() {
  for (const SyncPickerLight* light : std::as_const(lights_)) {
    // preview() also passes over lights that aren't capable or ready.
    if (light->isOn()) preview(*light);
  }
}

void MusicSyncDevicePicker::toggle(SyncPickerLight* light) {
  if (!light->capable()) return;
  // This check and the next apply to selecting only, so a light that has gone offline can still be
  // taken out.
  if (!light->selected() && !light->ready()) {
    return notices_.toast(translate(QStringLiteral("rhythm_picker_offline_tip")));
  }
  // The count includes selected lights that aren't capable, so these take up places too. With
  // three selected, a fourth tap only brings the tip.
  if (!light->selected() && count() >= most()) {
    return notices_.toast(translate(QStringLiteral("rhythm_picker_max_phone_tip")));
  }
  light->storeSelected(!light->selected());
  // Comes after the flip, since the colour is picked by the new selection.
  preview(*light);
}

void MusicSyncDevicePicker::preview(const SyncPickerLight& light) {
  if (!light.capable() || !light.ready()) return;
  previews_->requestPreviewColor(QColor(light.selected() ? kSelected : kUnselected),
                                 light.deviceId());
}

QVariant MusicSyncDevicePicker::result(bool editsLayout) const {
  MusicSyncPickerResult result{.deviceIds = {}, .editsLayout = editsLayout};
  for (const SyncPickerLight* light : lights_) {
    if (light->selected() && light->capable()) result.deviceIds << light->deviceId();
  }
  return QVariant::fromValue(result);
}

// Saving needs one selected and capable light, editing the layout one that is ready as well. With
// a single such light that is offline, count is 1, canSave true and canEditLayout false.
void MusicSyncDevicePicker::refresh() {
  const auto isChosen = [](const auto& light) { return light->selected() && light->capable(); };
  storeCount(int(std::ranges::count_if(lights_, [](const auto& l) { return l->selected(); })));
  storeCanSave(std::ranges::any_of(lights_, isChosen));
  storeCanEditLayout(std::ranges::any_of(
      lights_, [&](const auto& light) { return isChosen(light) && light->ready(); }));
}

#include "moc_music_sync_device_picker.cpp"
