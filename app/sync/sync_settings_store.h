#pragma once

#include <QStringList>

#include "preferences.h"
#include "sync_palette.h"

// What the person has chosen for music, films and games, kept from one start to the next. Values
// out of range move to its edge, when they are written and when they are read.
class SyncSettingsStore {
 public:
  explicit SyncSettingsStore(Preferences& preferences) : preferences_(preferences) {}

  QStringList loadDeviceIds() const;
  int loadSensitivity() const;       // 1..4
  double loadMaxBrightness() const;  // 0.1..1
  QString loadSelectedPaletteId() const;
  bool loadVideoWithAudio() const;
  // Those that can't be read are left out.
  QList<SyncPalette> loadCustomPalettes() const;

  void saveDeviceIds(const QStringList& ids);
  void saveSensitivity(int level);
  void saveMaxBrightness(double brightness);
  void saveSelectedPaletteId(const QString& id);
  void saveVideoWithAudio(bool isOn);
  void saveCustomPalette(const SyncPalette& palette);  // Takes the place of one with the same id.
  void deleteCustomPalette(const QString& id);

 private:
  void writeCustomPalettes(const QList<SyncPalette>& palettes);

  Preferences& preferences_;
};
