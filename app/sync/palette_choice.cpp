#include "palette_choice.h"

#include <QPointer>
#include <algorithm>

#include "color_maths.h"
#include "desktop_capture_client.h"
#include "device_capabilities.h"
#include "oklab.h"

PaletteChoice::PaletteChoice(Preferences& preferences, const DesktopCaptureClient& capture,
                             Editor editor)
    : settings_(preferences), capture_(capture), editor_(std::move(editor)) {
  refresh();
}

void PaletteChoice::refresh() {
  QList<SyncPalette> palettes = SyncPalette::presets();
  for (const SyncPalette& palette : settings_.loadCustomPalettes()) {
    const auto isSame = [&](const SyncPalette& other) { return other.id == palette.id; };
    if (std::ranges::none_of(palettes, isSame)) palettes.append(palette);
  }
  storeAll(palettes);
}

void PaletteChoice::select(const QString& id) {
  storeSelectedId(id);
  pushToCapture();
  emit selected();
}

void PaletteChoice::edit(const QString& id) {
  spawn(openEditor(paletteWithId(id)), "[PaletteChoice]");
}

QCoro::Task<void> PaletteChoice::openEditor(std::optional<SyncPalette> palette) {
  const QPointer self(this);
  const auto edited = co_await editor_(palette);
  if (!edited || !self) co_return;
  if (edited->isDeleted) co_return deletePalette(edited->palette.id);
  settings_.saveCustomPalette(edited->palette);
  refresh();
  select(palette ? selectedId() : edited->palette.id);
}

void PaletteChoice::deletePalette(const QString& id) {
  settings_.deleteCustomPalette(id);
  refresh();
  select(selectedId() == id ? all().first().id : selectedId());
}

std::optional<SyncPalette> PaletteChoice::paletteWithId(const QString& id) const {
  for (const SyncPalette& palette : all()) {
    if (palette.id == id) return palette;
  }
  return std::nullopt;
}

QList<QColor> PaletteChoice::selectedColors() const {
  const auto palette = paletteWithId(selectedId());
  return palette ? palette->colors : blendPaletteOklab({0xFF238DFF, 0xFF2DFFB0, 0xFFFF4563}, 3);
}

void PaletteChoice::pushToCapture() const {
  const QList<QColor> colors = selectedColors();
  QList<XyPoint> points;
  if (!paletteWithId(selectedId())) {
    points.append({0.4, 0.4});
  } else {
    for (const QColor& color : colors) points.append(rgbToXy(RgbColor::of(color)));
    while (!points.isEmpty() && points.size() < kLightColors) points.append(points.last());
  }
  capture_.setRhythmPalette(points, colors);
}

#include "moc_palette_choice.cpp"
