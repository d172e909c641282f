/*
 * Runs a sync from the person's choices to its end. toggleSync() spawns toggle(), which marks the
 * session busy while start() waits for pages, begins the capture and then starts the processor.
 * Capture events arrive in receive(), which updates what the pages show and hands frames to the
 * processor; the processor calls stage() for the lights, layout and brightness to use. Every way a
 * running sync ends goes through stop(), which gives the lights back. Since a session can close
 * during a wait, the tasks keep it alive and check isClosed() afterwards.
 */
#include "desktop_sync_session.h"

#include <QGuiApplication>
#include <QScreen>
#include <algorithm>

#include "desktop_permission.h"
#include "log.h"
#include "rhythm_fixtures.h"
#include "translate.h"

namespace {

using namespace std::chrono_literals;

constexpr Clock::Milliseconds kRefreshInterval = 100ms;
constexpr Clock::Milliseconds kPauseBeforeLights = 240ms;

// Judges by the system version alone, without asking the plug-in.
bool canCaptureHere() {
  return capturePermissionOf(systemVersionText()) == CapturePermissionStatus::Granted;
}

CapabilitySupport rhythmSupportOf(const BleDevice& light) {
  return light.capabilities().phoneMicrophoneRhythmSupport();
}

}  // namespace

// The parameter is moved from at once, so the later members are built from services_. It must stay
// declared before them.
DesktopSyncSession::DesktopSyncSession(Services services)
    : services_(std::move(services)),
      settings_(services_.preferences),
      palettes_(services_.preferences, services_.capture, services_.pages.editPalette),
      following_(services_.loans, services_.clock),
      processor_(services_.clock, services_.renderer, services_.rhythmEngine,
                 [this] { return stage(); }),
      lightsWanted_(services_.clock) {}

DesktopSyncSession::~DesktopSyncSession() = default;

void DesktopSyncSession::onInit() {
  watchBluetooth();
  if (canCaptureHere()) selectDefaultDisplay();
  for (const QScreen* screen : QGuiApplication::screens()) {  // Its title says how large it is.
    connect(screen, &QScreen::geometryChanged, this, [this] {
      // This renews the title and bounds of the chosen source. One that is not listed at the
      // moment is kept.
      if (const auto listed = sourceAsListed()) storeSource(listed);
    });
  }
  connect(&services_.capture, &DesktopCaptureClient::frameEvents, this,
          &DesktopSyncSession::receive);
  connect(&processor_, &SyncFrameProcessor::previewed, this,
          [this](const SyncFrameProcessor::Preview& preview) {
            storePreviewColors(preview.colors);
            storePreviewLevel(preview.level);
          });
  connect(&palettes_, &PaletteChoice::selected, this, &DesktopSyncSession::applySettings);
  // This pushes the lights with the layout known so far. The task below pushes them again once the
  // stored layout has arrived.
  loadSettings();
  spawn(loadLayout(), "[DesktopSyncSession]");
}

void DesktopSyncSession::onClose() {
  // Disconnected first, so that stopping brings no more frames or previews into a closing session.
  // The timer is stopped too, or it could still open the sheet for lights.
  services_.capture.disconnect(this);
  processor_.disconnect(this);
  lightsWanted_.stop();
  if (isRunning()) stop();
}

DeviceList DesktopSyncSession::eligibleLights() const {
  DeviceList lights = services_.devices.devices();
  // Support must be confirmed here, whereas loadSettings() drops only lights known to be
  // unsupported. A light in between stays chosen but does not take part.
  lights.removeIf([this](const std::shared_ptr<BleDevice>& light) {
    return !deviceIds().contains(light->deviceId()) ||
           rhythmSupportOf(*light) != CapabilitySupport::Supported ||
           !services_.deviceStatus.isDeviceReady(*light);
  });
  return lights;
}

SyncFrameProcessor::Stage DesktopSyncSession::stage() {
  const DeviceList lights = following_.among(eligibleLights());
  // Comes before the stage is filled in, because it may change maxBrightness(), which the stage
  // then carries.
  showBrightness(following_.brightnessFrom(maxBrightness(), lights));
  QList<double> dimmed;
  // Same order and length as the lights: the share at index 2 belongs to the light at index 2.
  for (const auto& light : lights) dimmed << following_.shareOf(*light);
  return {.mode = mode(),
          .lights = lights,
          .dimmed = dimmed,
          .layout = layout(),
          .brightness = maxBrightness(),
          .followsAudio = videoWithAudio()};
}

// ---- Start and stop

void DesktopSyncSession::toggleSync(bool on) {
  // A request made while busy, or for the state it is already in, is dropped and not queued.
  if (!isBusy() && on != isRunning()) spawn(toggle(on), "[DesktopSyncSession]");
}

QCoro::Task<void> DesktopSyncSession::toggle(bool on) {
  const auto alive = keepAlive();
  storeBusy(true);
  Failure failure;
  if (on) {
    // An exception becomes a value here, so the busy mark is cleared after a failed start too. The
    // cases where start() itself tells the person and returns are no failures and bring no second
    // message.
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
  if (!canCaptureHere()) {
    co_return notify("desktop_rhythm_win_unsupported_title", "desktop_rhythm_win_unsupported_desc");
  }
  co_await services_.pages.lightsRestored(deviceIds());
  if (isClosed()) co_return;
  // Music needs neither a room nor a screen. For the other modes the layout is read afresh, and a
  // source is picked if none is chosen.
  if (mode() != SyncMode::Music) {
    co_await loadLayout();
    if (isClosed()) co_return;
    selectDefaultDisplay();
  }
  if (!startCapture()) {
    co_return notify("desktop_rhythm_start_failed", "desktop_rhythm_start_failed_desc");
  }
  // It may have gone while we waited, when there was nothing to stop yet.
  if (!hasBluetooth()) {
    services_.capture.stopCapture();
    co_return notify("desktop_rhythm_sync_stopped", "desktop_rhythm_sync_stopped_bt_off");
  }
  palettes_.pushToCapture();
  pushLights();
  processor_.start();
  // Set last, because receive() passes frames on only while running. There is no wait between the
  // capture's start and this line.
  storeRunning(true);
}

void DesktopSyncSession::askForLights() {
  emit lightsWanted();
  services_.notices.hide();
  services_.notices.toast(translate(QStringLiteral("desktop_rhythm_select_lights_first")));
  // chooseDevices() refuses while the session is busy, and this runs inside toggle(), so the sheet
  // can't be opened directly. It follows 240 ms after the signal.
  lightsWanted_.start(kPauseBeforeLights, [this] { chooseDevices(); });
}

bool DesktopSyncSession::startCapture() const {
  const DesktopCaptureClient& capture = services_.capture;
  // Sent before every start, so the 0.85 of a game does not linger in a later music sync.
  capture.configureGraphicsAudioBaseScale(mode() == SyncMode::Game ? 0.85 : 1.0);
  if (mode() == SyncMode::Music) return capture.startCapture(CaptureTargetType::AudioOnly, 0);
  const CaptureSource target = source().value_or(CaptureSource());
  // Where the sound can't be recorded, lights can still follow the screen.
  return capture.startCapture(target.targetType, target.id, true) ||
         capture.startCapture(target.targetType, target.id, false);
}

void DesktopSyncSession::stop() {
  // The inner call runs first: the processor has stopped by the time the lights are given back,
  // and its result tells giveBack() what it needs.
  following_.giveBack(processor_.stop());
  storeRunning(false);
  storePreviewColors({});
  storePreviewLevel(0);
  services_.capture.stopCapture();
  showBrightness(settings_.loadMaxBrightness());  // Somebody may have dimmed only this film.
}

void DesktopSyncSession::stopBecause(const char* reason) {
  stop();
  notify("desktop_rhythm_sync_stopped", reason);
}

// ---- What it is told meanwhile

void DesktopSyncSession::receive(const CaptureSyncState& state) {
  // Measured against the previous event, even one that the refresh below skips. Peaks of 0.2 and
  // then 0.7 give a rise of 0.5; a fall from 0.7 to 0.3 gives -0.4 and is shown as 0.
  const double rise = state.audioPeak - std::exchange(lastPeak_, state.audioPeak);
  const Clock::Milliseconds now = services_.clock.elapsed();
  // The first event is shown at once. After one at 1000 ms, an event at 1060 ms is skipped and one
  // at 1100 ms is shown. The processor still gets the skipped ones.
  if (!lastRefresh_ || now - *lastRefresh_ >= kRefreshInterval) {
    lastRefresh_ = now;
    storePeakRise(std::clamp(rise, 0.0, 1.0));
    storeLastFrame(state);
  }
  if (!isRunning() || isBusy()) return;
  if (following_.areAllTaken(eligibleLights())) {
    stop();  // As the person wants it: the page alone says so.
    return storeStopReason(QStringLiteral("desktop_rhythm_sync_stopped_lights"));
  }
  state.isCapturing ? processor_.receive(state) : onCaptureEnd();
}

// The headset was unplugged, or the window closed.
void DesktopSyncSession::onCaptureEnd() {
  // With a source that is still listed, the picture can't be why the capture ended, so the sound
  // is named. Only a source missing from the list counts as closed.
  const bool isSoundGone = mode() == SyncMode::Music || !source() || sourceAsListed();
  // Cleared so that the next start can pick a default display; selectDefaultDisplay() leaves an
  // existing choice alone.
  if (!isSoundGone) storeSource({});
  const char* const reason =
      isSoundGone ? "desktop_rhythm_sync_stopped_sound" : "desktop_screen_no_target";
  stopBecause(reason);
  storeStopReason(QString::fromLatin1(reason));
}

std::optional<CaptureSource> DesktopSyncSession::sourceAsListed() const {
  const QList<CaptureSource> sources = services_.capture.getAvailableSources();
  const auto listed = std::ranges::find_if(sources, [this](const CaptureSource& other) {
    // Id and type must both match. The result is the entry as listed now, with its present title
    // and bounds.
    return source() && other.id == source()->id && other.targetType == source()->targetType;
  });
  return listed == sources.end() ? std::nullopt : std::optional(*listed);
}

void DesktopSyncSession::watchBluetooth() {
  const auto follow = [this] {
    storeBluetooth(services_.bluetooth.state());
    if (isRunning() && !hasBluetooth()) stopBecause("desktop_rhythm_sync_stopped_bt_off");
  };
  connect(&services_.bluetooth, &BluetoothAvailabilityGate::stateChanged, this, follow);
  // The signal tells only of changes, so the present state is fetched once by hand.
  follow();
}

bool DesktopSyncSession::hasBluetooth() const {
  // An unknown state differs from both values and so counts as having Bluetooth: a start is not
  // held up before the first report.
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
  // Saves the new choice and pushes the lights, even if the person does not go on to the room.
  applySettings();
  if (!choice->editsLayout) co_return;
  QStringList ids;
  for (const auto& light : eligibleLights()) ids.append(light->deviceId());
  co_await services_.pages.lightsRestored(ids);
  if (isClosed()) co_return;
  co_await services_.pages.editLayout(ids, mode());
  // Read again after the editor closes, whatever was done there; this also pushes the lights with
  // their new places.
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
  // Checked again because a sync may have begun while the page was open, and its source must not
  // change under it.
  if (chosen && !isClosed() && !isRunning() && !isBusy()) storeSource(chosen);
}

void DesktopSyncSession::selectDefaultDisplay() {
  if (source()) return;
  const QList<CaptureSource> sources = services_.capture.getAvailableSources();
  const auto display = std::find_if(sources.begin(), sources.end(), [](const auto& source) {
    return source.targetType == CaptureTargetType::Display;
  });
  // A screen is preferred to a window. If nothing is listed the source stays empty, and
  // startCapture() falls back to a default CaptureSource.
  if (display != sources.end()) {
    storeSource(*display);
  } else if (!sources.isEmpty()) {
    storeSource(sources.first());
  }
}

void DesktopSyncSession::setLightsOn(bool isOn) {
  if (isBusy()) return;
  // Each light gets its own task and none is waited for, so a slow one does not hold up the rest.
  for (const auto& light : eligibleLights()) spawn(light->setPower(isOn), "[DesktopSyncSession]");
}

// ---- Settings

void DesktopSyncSession::loadSettings() {
  QStringList ids = settings_.loadDeviceIds();
  ids.removeIf([this](const QString& id) {
    const auto light = services_.devices.findById(id);
    // Ids dropped here vanish from the stored settings only when applySettings() next saves.
    return !light || rhythmSupportOf(*light) == CapabilitySupport::Unsupported;
  });
  storeDeviceIds(ids);
  storeSensitivity(settings_.loadSensitivity());
  storeMaxBrightness(settings_.loadMaxBrightness());
  palettes_.storeSelectedId(settings_.loadSelectedPaletteId());
  storeVideoWithAudio(settings_.loadVideoWithAudio());

  services_.capture.setAudioSensitivity(sensitivity());
  services_.capture.setRhythmMasterBrightness(maxBrightness());
  pushLights();
  palettes_.pushToCapture();
}

// Leaves out the master brightness, which showBrightness() sends whenever it changes.
void DesktopSyncSession::applySettings() {
  settings_.saveSensitivity(sensitivity());
  settings_.saveMaxBrightness(maxBrightness());
  settings_.saveSelectedPaletteId(palettes_.selectedId());
  settings_.saveDeviceIds(deviceIds());
  settings_.saveVideoWithAudio(videoWithAudio());
  services_.capture.setAudioSensitivity(sensitivity());
  pushLights();
}

void DesktopSyncSession::pushLights() {
  // Needed after each change of the chosen lights or the layout, since the capture and the rhythm
  // engine are told only here.
  pushRhythmFixtures(eligibleLights(), layout(), services_.capture, services_.rhythmEngine);
}

void DesktopSyncSession::setMode(SyncMode mode) {
  if (!isRunning() && !isBusy()) storeMode(mode);
}

void DesktopSyncSession::setSensitivity(int level) {
  storeSensitivity(std::clamp(level, 1, 4));
  applySettings();
}

void DesktopSyncSession::setMaxBrightness(double brightness) {
  // The lower end is 0.1, so a slider at 0 dims the lights but does not turn them dark.
  showBrightness(std::clamp(brightness, 0.1, 1.0));
}

void DesktopSyncSession::showBrightness(double brightness) {
  // stage() comes through here with each request of the processor, so an unchanged value must cost
  // no call to the plug-in.
  if (brightness == maxBrightness()) return;
  storeMaxBrightness(brightness);
  services_.capture.setRhythmMasterBrightness(brightness);
}

void DesktopSyncSession::setVideoWithAudio(bool isOn) {
  storeVideoWithAudio(isOn);
  applySettings();
}

void DesktopSyncSession::notify(const char* title, const char* message) {
  services_.notices.notify(translate(QString::fromLatin1(title)),
                           translate(QString::fromLatin1(message)), true);
}

#include "moc_desktop_sync_session.cpp"
