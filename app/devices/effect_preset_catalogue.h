#pragma once

#include "effect_preset.h"
#include "effect_presets_dao.h"
#include "light_services.h"

// The effect presets: those that ship and those that the user saved. Screens see none before the
// first reload.
class EffectPresetCatalogue {
 public:
  EffectPresetCatalogue(AppDatabase& database, const LightServices& services);

  // Once at the start: fills an empty table. One of the time when presets had other text keys is
  // replaced whole.
  void syncBuiltIns();
  // Throws std::invalid_argument, and keeps what it had, when the table holds what no screen could
  // show.
  void reload();

  QList<EffectPresetSection> sections() const;
  QList<EffectPresetModel> presetsOfType(EffectType type) const;
  const db::EffectPreset* findEntry(const QString& id) const;

  // A known preset keeps its place, a new one goes behind the others of its effect.
  void save(const EffectPresetModel& preset);
  void remove(const QString& id);

  // As they ship, whatever the user made of them.
  std::optional<EffectPresetModel> builtInPreset(const QString& id) const;
  bool isBuiltIn(const QString& id) const { return builtInPreset(id).has_value(); }
  // What plays on when the chosen preset is deleted.
  EffectPresetModel fallbackPreset(EffectType type) const;

 private:
  EffectPresetModel toModel(const db::EffectPreset& entry) const;
  EffectPresetModel asShipped(db::EffectPreset entry) const;
  int nextItemSortOrder(EffectType type) const;

  EffectPresetsDao dao_;
  const LightServices& services_;
  QList<db::EffectPreset> entries_;
};
