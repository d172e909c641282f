#include "sync_view.h"

#include <algorithm>

#include "translate.h"

SyncView::SyncView(std::shared_ptr<DesktopSyncSession> session, DeviceManager& devices,
                   DeviceStatusService& status)
    : session_(std::move(session)), devices_(devices), status_(status) {}

void SyncView::onInit() {
  const auto refresh = [this] { refresh_.request(); };
  for (const auto changed :
       {&DesktopSyncSession::deviceIdsChanged, &DesktopSyncSession::sourceChanged,
        &DesktopSyncSession::palettesChanged, &DesktopSyncSession::bluetoothChanged,
        &DesktopSyncSession::lastFrameChanged, &DesktopSyncSession::isRunningChanged}) {
    connect(session_.get(), changed, this, refresh);
  }
  connect(&devices_, &DeviceManager::devicesChanged, this, [this] { followLights(); });
  followLights();
  this->refresh();
}

void SyncView::followLights() {
  lightWatch_ = std::make_unique<QObject>();
  const auto refresh = [this] { refresh_.request(); };
  for (const auto& light : devices_.devices()) {
    connect(light.get(), &BleDevice::powerChanged, lightWatch_.get(), refresh);
    connect(&light->capabilities(), &DeviceCapabilities::phoneMicrophoneRhythmSupportChanged,
            lightWatch_.get(), refresh);
    connect(&status_.watchPresence(*light), &DeviceStatus::linkStateChanged, lightWatch_.get(),
            refresh);
  }
  refresh_.request();
}

void SyncView::refresh() {
  const DeviceList lights = session_->eligibleLights();
  storeLightCount(int(lights.size()));
  storeAnyLightOn(std::ranges::any_of(lights, [](const auto& light) { return light->power(); }));
  storeSourceTitle(session_->source() ? session_->source()->title
                                      : translate(QStringLiteral("desktop_screen_no_target")));

  const CaptureSyncState frame = session_->lastFrame();
  storeLoudness(frame.isCapturing ? frame.audioPeak : 0);
  storeStats(frame.isCapturing
                 ? translateWithParams(QStringLiteral("desktop_capture_stats_running"),
                                       {{QStringLiteral("fps"), QString::number(frame.fps, 'f', 0)},
                                        {QStringLiteral("audio"),
                                         QString::number(int(std::lround(frame.audioPeak * 100)))}})
                 : translate(QStringLiteral("desktop_capture_stats_idle")));

  QList<PaletteTile> tiles;
  for (const SyncPalette& palette : session_->palettes()) {
    tiles << PaletteTile{palette.id, palette.name, palette.colors};
  }
  storePalettes(tiles);

  const auto bluetooth = session_->bluetooth();
  storeProblem(bluetooth == AdapterBluetoothState::Unavailable
                   ? QStringLiteral("desktop_bt_no_hardware")
               : bluetooth == AdapterBluetoothState::Off ? QStringLiteral("desktop_bt_off")
                                                         : QString());
}

QList<SyncOption> lightOptions(DeviceManager& devices, DeviceStatusService& status,
                               const QStringList& chosen) {
  QList<SyncOption> options;
  for (const auto& light : devices.devices()) {
    if (light->capabilities().phoneMicrophoneRhythmSupport() != CapabilitySupport::Supported) {
      continue;
    }
    const DevicePresence presence = status.presenceOf(*light);
    if (!presence.isReady()) continue;
    options << SyncOption{light->deviceId(), light->name(), presence.label(),
                          chosen.contains(light->deviceId())};
  }
  return options;
}

#include "moc_sync_view.cpp"
