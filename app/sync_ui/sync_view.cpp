/*
 * Turns the state of the desktop sync into texts, numbers and colours for its page. Changes to the
 * session and the list of palettes request refresh(), which rebuilds everything and ends with the
 * colours. Changes to the preview, the brightness or the selected palette request refreshColors()
 * alone, which leaves the lists and texts as they are. The order inside both matters, as later
 * steps read values that earlier ones have stored.
 */
#include "sync_view.h"

#include <algorithm>

#include "color_name.h"
#include "oklab.h"
#include "sync_card_colors.h"
#include "system_settings.h"
#include "translate.h"

namespace {

// Those of one's own are all stored under one Chinese name.
QString nameOf(const SyncPalette& palette) {
  // A palette of one's own is told apart by its colours instead, named one after the other behind
  // a common title.
  if (!palette.isCustom) return palette.name;
  QStringList colors;
  for (const QColor& color : palette.colors) colors << nameOfColor(color);
  return translate(QStringLiteral("own_palette")) + QStringLiteral(": ") +
         colors.join(QStringLiteral(", "));
}

}  // namespace

SyncView::SyncView(std::shared_ptr<DesktopSyncSession> session, DeviceManager& devices,
                   DeviceStatusService& status, Notices& notices)
    : session_(std::move(session)), devices_(devices), status_(status), notices_(notices) {}

void SyncView::onInit() {
  const auto refresh = [this] { refresh_.request(); };
  const auto refreshColors = [this] { refreshColors_.request(); };
  for (const auto changed :
       {&DesktopSyncSession::deviceIdsChanged, &DesktopSyncSession::sourceChanged,
        &DesktopSyncSession::bluetoothChanged, &DesktopSyncSession::lastFrameChanged,
        &DesktopSyncSession::isRunningChanged}) {
    connect(session_.get(), changed, this, refresh);
  }
  const PaletteChoice* const palettes = session_->palettes();
  connect(palettes, &PaletteChoice::allChanged, this, refresh);
  // Another selection changes no tile, so the colours are enough.
  connect(palettes, &PaletteChoice::selectedIdChanged, this, refreshColors);
  for (const auto changed :
       {&DesktopSyncSession::previewColorsChanged, &DesktopSyncSession::previewLevelChanged,
        &DesktopSyncSession::maxBrightnessChanged}) {
    connect(session_.get(), changed, this, refreshColors);
  }
  watch_.followAll(devices_);
  this->refresh();
}

void SyncView::refresh() {
  const DeviceList lights = session_->eligibleLights();
  storeLightCount(int(lights.size()));
  QStringList names;
  for (const auto& light : lights) names << light->name();
  storeLightNames(names.join(QStringLiteral(", ")));
  storeAnyLightOn(std::ranges::any_of(lights, [](const auto& light) { return light->power(); }));
  storeSourceTitle(session_->source() ? session_->source()->title
                                      : translate(QStringLiteral("desktop_screen_no_target")));

  const CaptureSyncState frame = session_->lastFrame();
  // Both must hold, so the figures of a last frame don't stay on the page once the sync has
  // stopped.
  const bool isCapturing = session_->isRunning() && frame.isCapturing;
  storeLoudness(isCapturing ? frame.audioPeak : 0);
  storeStats(isCapturing
                 ? translateWithParams(QStringLiteral("desktop_capture_stats_running"),
                                       {{QStringLiteral("fps"), QString::number(frame.fps, 'f', 0)},
                                        {QStringLiteral("audio"),
                                         QString::number(int(std::lround(frame.audioPeak * 100)))}})
                 : translate(QStringLiteral("desktop_capture_stats_idle")));

  QList<PaletteTile> tiles;
  for (const SyncPalette& palette : session_->palettes()->all()) {
    tiles << PaletteTile{palette.id, nameOf(palette), palette.colors};
  }
  storePalettes(tiles);

  const auto bluetooth = session_->bluetooth();
  storeBluetoothOff(bluetooth == AdapterBluetoothState::Off);
  // Reads the flag that was stored just above, so the two lines can't change places.
  storeProblem(isBluetoothOff() ? QStringLiteral("desktop_rhythm_bt_off")
               : bluetooth == AdapterBluetoothState::Unavailable
                   ? QStringLiteral("desktop_rhythm_bt_unavailable")
                   : QString());
  // Has to come after storeAnyLightOn(), since the glow depends on it.
  refreshColors();
}

void SyncView::refreshColors() {
  QList<QColor> shown = session_->previewColors();
  // The preview comes first, then a blend of the selected palette, then a fixed blue, so there is
  // a colour to show in any case.
  if (shown.isEmpty()) shown = blendPaletteOklab(session_->palettes()->selectedColors(), 3);
  if (shown.isEmpty()) shown = {QColor(35, 141, 255)};
  // A single colour is doubled, so at least two are stored.
  if (shown.size() == 1) shown += shown.first();
  const bool isRunning = session_->isRunning();
  storeColors(shown);
  // No light on means no glow. Otherwise it is the preview's level while the sync runs, and the
  // brightness limit while it doesn't.
  storeGlow(!anyLightOn() ? 0 : isRunning ? session_->previewLevel() : session_->maxBrightness());
  // Uses the glow stored just before. The list is empty unless the sync runs with a light on.
  storeCardColors(isRunning && anyLightOn() ? syncCardColors(shown, glow()) : QList<QColor>());
}

void SyncView::openBluetoothSettings() {
  // If the settings don't open, the user is told so.
  if (!openSystemSettings(SystemSettingsPage::Bluetooth)) {
    notices_.toast(translate(QStringLiteral("widget_guide_open_settings_failed")));
  }
}

#include "moc_sync_view.cpp"
