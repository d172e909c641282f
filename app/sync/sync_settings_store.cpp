/*
 * Keeps the choices for syncing with music and video in the preferences, each under its own key.
 * Numbers are brought into range both when saved and when loaded, so a stored value outside it
 * does no harm to callers. Custom palettes are one list of JSON texts, which each change loads,
 * alters and writes back whole.
 */
#include "sync_settings_store.h"

#include <QJsonDocument>
#include <algorithm>

namespace {

const QString kDeviceIds = QStringLiteral("music_sync_desktop_device_ids");
const QString kSensitivity = QStringLiteral("music_sync_sensitivity");
const QString kMaxBrightness = QStringLiteral("music_sync_max_brightness");
const QString kPaletteId = QStringLiteral("music_sync_selected_palette_id");
const QString kPalettes = QStringLiteral("music_sync_custom_palettes");
const QString kVideoWithAudio = QStringLiteral("music_sync_video_with_audio");

// Levels run from 1 to 4: 0 becomes 1 and 9 becomes 4.
int validSensitivity(int level) { return std::clamp(level, 1, 4); }
// Never below a tenth, so a brightness of 0 is kept as 0.1.
double validBrightness(double brightness) { return std::clamp(brightness, 0.1, 1.0); }

}  // namespace

QStringList SyncSettingsStore::loadDeviceIds() const {
  // The lights of the phone's page, where nobody has chosen any here.
  for (const QString& key : {kDeviceIds, QStringLiteral("music_sync_phone_device_ids"),
                             QStringLiteral("music_sync_selected_device_ids")}) {
    // The first key that exists decides, even if its list is empty; the later ones are then not
    // looked at.
    if (preferences_.contains(key)) return preferences_.texts(key);
  }
  return {};
}

int SyncSettingsStore::loadSensitivity() const {
  return validSensitivity(preferences_.integer(kSensitivity, 2));
}

double SyncSettingsStore::loadMaxBrightness() const {
  return validBrightness(preferences_.number(kMaxBrightness, 1));
}

QString SyncSettingsStore::loadSelectedPaletteId() const {
  // Given as stored, without a look at whether such a palette exists. Deleting a custom palette
  // leaves this id as it is.
  return preferences_.text(kPaletteId, SyncPalette::presets().first().id);
}

bool SyncSettingsStore::loadVideoWithAudio() const {
  return preferences_.boolean(kVideoWithAudio, true);
}

QList<SyncPalette> SyncSettingsStore::loadCustomPalettes() const {
  QList<SyncPalette> palettes;
  for (const QString& text : preferences_.texts(kPalettes)) {
    // Text that is no JSON gives an empty object, which fromJson turns down, so a broken entry is
    // passed over and the others still load.
    const auto palette = SyncPalette::fromJson(QJsonDocument::fromJson(text.toUtf8()).object());
    if (palette && !SyncPalette::isPresetId(palette->id)) palettes.append(*palette);
  }
  return palettes;
}

void SyncSettingsStore::saveDeviceIds(const QStringList& ids) { preferences_.set(kDeviceIds, ids); }

void SyncSettingsStore::saveSensitivity(int level) {
  preferences_.set(kSensitivity, validSensitivity(level));
}

void SyncSettingsStore::saveMaxBrightness(double brightness) {
  preferences_.set(kMaxBrightness, validBrightness(brightness));
}

void SyncSettingsStore::saveSelectedPaletteId(const QString& id) {
  preferences_.set(kPaletteId, id);
}

void SyncSettingsStore::saveVideoWithAudio(bool isOn) { preferences_.set(kVideoWithAudio, isOn); }

void SyncSettingsStore::saveCustomPalette(const SyncPalette& palette) {
  QList<SyncPalette> palettes = loadCustomPalettes();
  // A palette with a known id takes the old one's place in the list; a new one goes to the end.
  const auto same = std::find_if(palettes.begin(), palettes.end(),
                                 [&](const SyncPalette& other) { return other.id == palette.id; });
  if (same == palettes.end()) {
    palettes.append(palette);
  } else {
    *same = palette;
  }
  writeCustomPalettes(palettes);
}

void SyncSettingsStore::deleteCustomPalette(const QString& id) {
  QList<SyncPalette> palettes = loadCustomPalettes();
  palettes.removeIf([&](const SyncPalette& palette) { return palette.id == id; });
  writeCustomPalettes(palettes);
}

// Replaces the whole list, so entries that loadCustomPalettes passed over are gone after the next
// save or delete.
void SyncSettingsStore::writeCustomPalettes(const QList<SyncPalette>& palettes) {
  QStringList texts;
  for (const SyncPalette& palette : palettes) {
    texts.append(QJsonDocument(palette.toJson()).toJson(QJsonDocument::Compact));
  }
  preferences_.set(kPalettes, texts);
}
