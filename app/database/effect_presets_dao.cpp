#include "effect_presets_dao.h"

QList<db::EffectPreset> EffectPresetsDao::loadAll() const {
  return database_.select<db::EffectPreset>(
      QStringLiteral("ORDER BY section_sort_order, item_sort_order"));
}

void EffectPresetsDao::upsert(const db::EffectPreset& preset) { database_.upsert(preset); }

void EffectPresetsDao::deleteById(const QString& id) {
  database_.sqlite().execute(QStringLiteral("DELETE FROM effect_presets WHERE id = ?"), {id});
}

void EffectPresetsDao::replaceAll(const QList<db::EffectPreset>& presets) {
  Transaction transaction(database_.sqlite());
  database_.sqlite().execute(QStringLiteral("DELETE FROM effect_presets"));
  for (const db::EffectPreset& preset : presets) database_.insert(preset);
  transaction.commit();
}
