#include "desktop_sync_session.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "color_maths.h"
#include "desktop_permission.h"
#include "light_channels.h"
#include "log.h"
#include "oklab.h"
#include "pulsewell_native_ffi.h"
#include "translate.h"

namespace {

using namespace std::chrono_literals;

constexpr Clock::Milliseconds kRefreshInterval = 100ms;
constexpr Clock::Milliseconds kPauseBeforeLights = 240ms;

CapabilitySupport rhythmSupportOf(const BleDevice& light) {
  return light.capabilities().phoneMicrophoneRhythmSupport();
}

PulsewellFixture engineFixture(const SpatialFixture& fixture) {
  PulsewellFixture record{.device_id = {},
                          .segment_count = fixture.segmentCount,
                          .start_x = float(fixture.startX),
                          .start_y = float(fixture.startY),
                          .start_z = float(fixture.startZ),
                          .end_x = float(fixture.endX),
                          .end_y = float(fixture.endY),
                          .end_z = float(fixture.endZ)};
  const QByteArray id = fixture.deviceId.toLatin1().left(sizeof record.device_id - 1);
  std::memcpy(record.device_id, id.constData(), size_t(id.size()));
  return record;
}

}  // namespace

DesktopSyncSession::DesktopSyncSession(Services services)
    : services_(std::move(services)),
      settings_(services_.preferences),
      processor_(services_.clock, services_.renderer, services_.rhythmEngine,
                 [this] {
                   const DeviceList lights = followingLights();
                   QList<double> dimmed;
                   for (const auto& light : lights) dimmed << wantedBrightness(*light);
                   return SyncFrameProcessor::Stage{.mode = mode(),
                                                    .lights = lights,
                                                    .dimmed = dimmed,
                                                    .layout = layout(),
                                                    .brightness = maxBrightness(),
                                                    .followsAudio = videoWithAudio()};
                 }),
      borrowed_(services_.loans, LightLoans::ByHand::Counts),
      lightsWanted_(services_.clock) {}

DesktopSyncSession::~DesktopSyncSession() = default;

void DesktopSyncSession::onInit() {
  watchBluetooth();
  storePermission(capturePermissionOf(systemVersionText()));
  if (permission() == CapturePermissionStatus::Granted) selectDefaultDisplay();
  connect(&services_.capture, &DesktopCaptureClient::frameEvents, this,
          &DesktopSyncSession::receive);
  connect(&processor_, &SyncFrameProcessor::previewed, this,
          [this](const SyncFrameProcessor::Preview& preview) {
            storePreviewColors(preview.colors);
            storePreviewLevel(preview.level);
          });
  loadSettings();
  spawn(loadLayout(), "[DesktopSyncSession]");
}

void DesktopSyncSession::onClose() {
  services_.capture.disconnect(this);
  processor_.disconnect(this);
  lightsWanted_.stop();
  if (isRunning()) stop();
}

DeviceList DesktopSyncSession::eligibleLights() const {
  DeviceList lights = services_.devices.devices();
  lights.removeIf([this](const std::shared_ptr<BleDevice>& light) {
    return !deviceIds().contains(light->deviceId()) ||
           rhythmSupportOf(*light) != CapabilitySupport::Supported ||
           !services_.deviceStatus.isDeviceReady(*light);
  });
  return lights;
}

// Some join later: they were out of reach.
DeviceList DesktopSyncSession::followingLights() {
  DeviceList lights = eligibleLights();
  lights.removeIf([this](const auto& light) {
    const QString& id = light->deviceId();
    if (!followers_.contains(id)) {
      if (!borrowed_.borrow(*light)) return true;
      followers_[id].brightness = borrowed_.before(id).brightness;
    }
    bool& wasOn = followers_[id].wasOn;
    wasOn |= light->power();
    return (wasOn && !light->power()) || !borrowed_.has(*light);  // Somebody has switched it off.
  });
  return lights;
}

// Music is as bright as its own page says, whatever the light showed before. But who dims the light
// meanwhile, on another page, wants that of the music.
double DesktopSyncSession::wantedBrightness(const BleDevice& light) {
  Follower& follower = followers_[light.deviceId()];
  const double brightness = borrowed_.before(light.deviceId()).brightness;
  follower.isDimmed |= brightness != follower.brightness;
  return follower.isDimmed ? brightness : 1;
}

// ---- Start and stop

void DesktopSyncSession::toggleSync(bool on) {
  if (!isBusy() && on != isRunning()) spawn(toggle(on), "[DesktopSyncSession]");
}

QCoro::Task<void> DesktopSyncSession::toggle(bool on) {
  const auto alive = keepAlive();
  storeBusy(true);
  Failure failure;
  if (on) {
    failure = co_await failureOf(start());
  } else {
    stop();
  }
  storeBusy(false);
  if (!failure) co_return;
  appLog(QStringLiteral("[DesktopSyncSession] ") + failure.text());
  notify("desktop_rhythm_start_failed", "desktop_rhythm_start_failed_desc");
}

QCoro::Task<void> DesktopSyncSession::start() {
  storeStopReason({});
  if (eligibleLights().isEmpty()) co_return askForLights();
  if (permission() != CapturePermissionStatus::Granted) co_return tellMissingPermission();
  co_await services_.pages.lightsRestored(deviceIds());
  if (isClosed()) co_return;
  const bool isMusic = mode() == SyncMode::Music;
  if (!isMusic) {
    co_await loadLayout();
    if (isClosed()) co_return;
    selectDefaultDisplay();
  }
  const auto target =
      isMusic ? std::optional(CaptureSource{.targetType = CaptureTargetType::AudioOnly}) : source();
  DesktopCaptureClient& capture = services_.capture;
  capture.configureGraphicsAudioBaseScale(mode() == SyncMode::Game ? 0.85 : 1.0);
  const auto startWith = [&](bool hasSound) {
    return capture.startCapture(target ? target->targetType : CaptureTargetType::Display,
                                target ? target->id : 0, hasSound);
  };
  // Where the sound can't be recorded, lights can still follow the screen.
  if (!startWith(true) && (isMusic || !startWith(false))) {
    notify("desktop_rhythm_start_failed", "desktop_rhythm_start_failed_desc");
    co_return;
  }
  // It may have gone while we waited, when there was nothing to stop yet.
  if (!hasBluetooth()) {
    capture.stopCapture();
    notify("desktop_rhythm_sync_stopped", "desktop_rhythm_sync_stopped_bt_off");
    co_return;
  }
  pushPalette();
  pushLights();
  processor_.start();
  storeRunning(true);
}

void DesktopSyncSession::askForLights() {
  emit lightsWanted();
  services_.notices.hide();
  services_.notices.toast(translate(QStringLiteral("desktop_rhythm_select_lights_first")));
  lightsWanted_.start(kPauseBeforeLights, [this] { chooseDevices(); });
}

void DesktopSyncSession::tellMissingPermission() {
  if (capturePermissionOf(systemVersionText()) == CapturePermissionStatus::Granted) {
    notify("desktop_rhythm_grant_permission_first", "desktop_rhythm_grant_permission_desc");
  } else {
    notify("desktop_rhythm_win_unsupported_title", "desktop_rhythm_win_unsupported_desc");
  }
}

void DesktopSyncSession::stop() {
  processor_.stop();
  borrowed_.giveBack();
  followers_.clear();
  storeRunning(false);
  storePreviewColors({});
  storePreviewLevel(0);
  services_.capture.stopCapture();
}

void DesktopSyncSession::stopBecause(const char* reason) {
  stop();
  notify("desktop_rhythm_sync_stopped", reason);
}

// ---- What it is told meanwhile

void DesktopSyncSession::receive(const CaptureSyncState& state) {
  const double rise = state.audioPeak - std::exchange(lastPeak_, state.audioPeak);
  const Clock::Milliseconds now = services_.clock.elapsed();
  if (!lastRefresh_ || now - *lastRefresh_ >= kRefreshInterval) {
    lastRefresh_ = now;
    storePeakRise(std::clamp(rise, 0.0, 1.0));
    storeLastFrame(state);
  }
  if (!isRunning() || isBusy()) return;
  if (!followers_.isEmpty() && borrowed_.ids().isEmpty()) {
    stop();  // As the person wants it: the page alone says so.
    return storeStopReason(QStringLiteral("desktop_rhythm_sync_stopped_lights"));
  }
  if (state.isCapturing) return processor_.receive(state);
  // The headset was unplugged, or the window closed.
  const bool isSoundGone = mode() == SyncMode::Music || isSourceThere();
  if (!isSoundGone) storeSource({});
  const char* const reason =
      isSoundGone ? "desktop_rhythm_sync_stopped_sound" : "desktop_screen_no_target";
  stopBecause(reason);
  storeStopReason(QString::fromLatin1(reason));
}

bool DesktopSyncSession::isSourceThere() const {
  if (!source()) return true;  // The whole screen.
  const QList<CaptureSource> sources = services_.capture.getAvailableSources();
  return std::any_of(sources.begin(), sources.end(), [this](const CaptureSource& other) {
    return other.id == source()->id && other.targetType == source()->targetType;
  });
}

void DesktopSyncSession::watchBluetooth() {
  const auto follow = [this] {
    storeBluetooth(services_.bluetooth.state());
    if (isRunning() && !hasBluetooth()) stopBecause("desktop_rhythm_sync_stopped_bt_off");
  };
  connect(&services_.bluetooth, &BluetoothAvailabilityGate::stateChanged, this, follow);
  follow();
}

bool DesktopSyncSession::hasBluetooth() const {
  return bluetooth() != AdapterBluetoothState::Off &&
         bluetooth() != AdapterBluetoothState::Unavailable;
}

// ---- Lights, room and source

void DesktopSyncSession::chooseDevices() {
  if (isRunning() || isBusy()) return notify("Tip", "rhythmActiveLockedPrompt");
  spawn(pickLights(), "[DesktopSyncSession]");
}

QCoro::Task<void> DesktopSyncSession::pickLights() {
  const auto alive = keepAlive();
  const auto choice = co_await services_.pages.chooseLights(deviceIds());
  if (!choice || isClosed()) co_return;
  storeDeviceIds(choice->deviceIds);
  saveSettings();
  if (!choice->editsLayout) co_return;
  QStringList ids;
  for (const auto& light : eligibleLights()) ids.append(light->deviceId());
  co_await services_.pages.lightsRestored(ids);
  if (isClosed()) co_return;
  co_await services_.pages.editLayout(ids, mode());
  co_await loadLayout();
}

QCoro::Task<void> DesktopSyncSession::loadLayout() {
  const auto alive = keepAlive();
  const SpatialLayoutRecord layout = co_await services_.pages.loadLayout();
  if (isClosed()) co_return;
  storeLayout(layout);
  pushLights();
}

void DesktopSyncSession::chooseSource() {
  if (!isRunning() && !isBusy()) spawn(pickSource(), "[DesktopSyncSession]");
}

QCoro::Task<void> DesktopSyncSession::pickSource() {
  const auto alive = keepAlive();
  const auto chosen =
      co_await services_.pages.chooseSource(services_.capture.getAvailableSources());
  if (chosen && !isClosed() && !isRunning() && !isBusy()) storeSource(chosen);
}

void DesktopSyncSession::selectDefaultDisplay() {
  if (source()) return;
  const QList<CaptureSource> sources = services_.capture.getAvailableSources();
  const auto display = std::find_if(sources.begin(), sources.end(), [](const auto& source) {
    return source.targetType == CaptureTargetType::Display;
  });
  if (display != sources.end()) {
    storeSource(*display);
  } else if (!sources.isEmpty()) {
    storeSource(sources.first());
  }
}

void DesktopSyncSession::setLightsOn(bool isOn) {
  if (isBusy()) return;
  for (const auto& light : eligibleLights()) spawn(light->setPower(isOn), "[DesktopSyncSession]");
}

// ---- Settings

void DesktopSyncSession::loadSettings() {
  QStringList ids = settings_.loadDeviceIds();
  ids.removeIf([this](const QString& id) {
    const auto light = services_.devices.findById(id);
    return !light || rhythmSupportOf(*light) == CapabilitySupport::Unsupported;
  });
  storeDeviceIds(ids);
  storeSensitivity(settings_.loadSensitivity());
  storeMaxBrightness(settings_.loadMaxBrightness());
  storePaletteId(settings_.loadSelectedPaletteId());
  storeVideoWithAudio(settings_.loadVideoWithAudio());
  QList<SyncPalette> palettes = SyncPalette::presets();
  for (const SyncPalette& palette : settings_.loadCustomPalettes()) {
    const auto isSame = [&](const SyncPalette& other) { return other.id == palette.id; };
    if (std::none_of(palettes.begin(), palettes.end(), isSame)) palettes.append(palette);
  }
  storePalettes(palettes);

  services_.capture.setAudioSensitivity(sensitivity());
  services_.capture.setRhythmMasterBrightness(maxBrightness());
  pushLights();
  pushPalette();
}

void DesktopSyncSession::saveSettings() {
  settings_.saveSensitivity(sensitivity());
  settings_.saveMaxBrightness(maxBrightness());
  settings_.saveSelectedPaletteId(paletteId());
  settings_.saveDeviceIds(deviceIds());
  settings_.saveVideoWithAudio(videoWithAudio());
  services_.capture.setAudioSensitivity(sensitivity());
  pushLights();
}

// For the vendor's rhythm engine, where it is installed. Our own capture has no use for it.
void DesktopSyncSession::pushLights() {
  const DeviceList lights = eligibleLights();
  services_.capture.setRhythmSegmentCount(
      lights.isEmpty() ? 3 : lights.first()->capabilities().rhythmSegmentCount());
  if (lights.isEmpty()) return;
  QList<SpatialFixture> fixtures;
  std::vector<PulsewellFixture> engineFixtures;
  for (int index = 0; index < lights.size(); ++index) {
    const BleDevice& light = *lights[index];
    const LightEnds ends = endsOf(layout(), light.deviceId(), index);
    fixtures.append({.deviceId = light.deviceId(),
                     .segmentCount = light.capabilities().rhythmSegmentCount(),
                     .startX = ends.start.x,
                     .startY = ends.start.y,
                     .startZ = ends.start.z,
                     .endX = ends.end.x,
                     .endY = ends.end.y,
                     .endZ = ends.end.z});
    engineFixtures.push_back(engineFixture(fixtures.last()));
  }
  services_.rhythmEngine.setSpatialFixtures(engineFixtures);
  services_.capture.setSpatialFixtures(fixtures);
}

void DesktopSyncSession::setMode(SyncMode mode) {
  if (!isRunning() && !isBusy()) storeMode(mode);
}

void DesktopSyncSession::setSensitivity(int level) {
  storeSensitivity(std::clamp(level, 1, 4));
  saveSettings();
}

void DesktopSyncSession::setMaxBrightness(double brightness) {
  storeMaxBrightness(std::clamp(brightness, 0.1, 1.0));
  services_.capture.setRhythmMasterBrightness(maxBrightness());
}

void DesktopSyncSession::setVideoWithAudio(bool isOn) {
  storeVideoWithAudio(isOn);
  saveSettings();
}

// ---- Palettes

void DesktopSyncSession::selectPalette(const QString& id) {
  storePaletteId(id);
  pushPalette();
  saveSettings();
}

void DesktopSyncSession::editPalette(const QString& id) {
  spawn(edit(paletteWithId(id)), "[DesktopSyncSession]");
}

QCoro::Task<void> DesktopSyncSession::edit(std::optional<SyncPalette> palette) {
  const auto alive = keepAlive();
  const auto edited = co_await services_.pages.editPalette(palette);
  if (!edited || isClosed()) co_return;
  if (edited->isDeleted) {
    deletePalette(edited->palette.id);
  } else if (palette) {
    changePalette(edited->palette);
  } else {
    addPalette(edited->palette);
  }
}

void DesktopSyncSession::addPalette(const SyncPalette& palette) {
  settings_.saveCustomPalette(palette);
  QList<SyncPalette> others = palettes();
  others.removeIf([&](const SyncPalette& other) { return other.id == palette.id; });
  storePalettes(others << palette);
  selectPalette(palette.id);
}

void DesktopSyncSession::changePalette(const SyncPalette& palette) {
  settings_.saveCustomPalette(palette);
  QList<SyncPalette> changed = palettes();
  const auto same = std::find_if(changed.begin(), changed.end(),
                                 [&](const SyncPalette& other) { return other.id == palette.id; });
  if (same == changed.end()) {
    changed.append(palette);
  } else {
    *same = palette;
  }
  storePalettes(changed);
  selectPalette(paletteId());
}

void DesktopSyncSession::deletePalette(const QString& id) {
  settings_.deleteCustomPalette(id);
  QList<SyncPalette> rest = palettes();
  rest.removeIf([&](const SyncPalette& palette) { return palette.id == id; });
  storePalettes(rest);
  const QString first = rest.isEmpty() ? SyncPalette::presets().first().id : rest.first().id;
  selectPalette(paletteId() == id ? first : paletteId());
}

std::optional<SyncPalette> DesktopSyncSession::paletteWithId(const QString& id) const {
  for (const SyncPalette& palette : palettes()) {
    if (palette.id == id) return palette;
  }
  return std::nullopt;
}

QList<QColor> DesktopSyncSession::selectedPaletteColors() const {
  const auto palette = paletteWithId(paletteId());
  return palette ? palette->colors : blendPaletteOklab({0xFF238DFF, 0xFF2DFFB0, 0xFFFF4563}, 3);
}

void DesktopSyncSession::pushPalette() {
  const QList<QColor> colors = selectedPaletteColors();
  QList<XyPoint> points;
  if (!paletteWithId(paletteId())) {
    points.append({0.4, 0.4});
  } else {
    for (const QColor& color : colors) points.append(rgbToXy(RgbColor::of(color)));
    while (!points.isEmpty() && points.size() < kLightColors) points.append(points.last());
  }
  services_.capture.setRhythmPalette(points, colors);
}

void DesktopSyncSession::notify(const char* title, const char* message) {
  services_.notices.notify(translate(QString::fromLatin1(title)),
                           translate(QString::fromLatin1(message)), true);
}

#include "moc_desktop_sync_session.cpp"
