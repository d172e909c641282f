#pragma once

#include "app_database.h"

class EffectPresetsDao {
 public:
  explicit EffectPresetsDao(AppDatabase& database) : database_(database) {}

  // By section, then by place in the section.
  QList<db::EffectPreset> loadAll() const;
  void upsert(const db::EffectPreset& preset);
  void deleteById(const QString& id);
  // Afterwards there are these and no others.
  void replaceAll(const QList<db::EffectPreset>& presets);

 private:
  AppDatabase& database_;
};
