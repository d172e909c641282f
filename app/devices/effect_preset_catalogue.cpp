/*
 * Keeps the effect presets of the database in entries_ and turns them into models for the screens.
 * syncBuiltIns fills the table with the presets that ship with the program; save and remove change
 * single rows. All three end in reload, which checks every row before it replaces entries_. When
 * syncBuiltIns finds nothing to write it does not load either, so reload has to be called before
 * sections or presetsOfType can answer.
 */
#include "effect_preset_catalogue.h"

#include <algorithm>
#include <stdexcept>

namespace {

// Leaves the place within the section and the times open; save fills them in. The section named
// here stays only for an effect type without shipped presets.
db::EffectPreset toEntry(const EffectPresetModel& preset) {
  db::EffectPreset entry{.id = preset.id,
                         .sectionKey = "effect",
                         .sectionTitleKey = "lightEffects",
                         .sectionSortOrder = 99,
                         .titleKey = preset.titleKey,
                         .subtitleKey = preset.subtitleKey,
                         .effectTypeValue = int(preset.effectType),
                         .visualKind = enumName(preset.visualKind),
                         .accentColorValue = preset.accentColor,
                         .defaultBrightness = preset.defaultBrightness,
                         .defaultSpeed = preset.defaultSpeed,
                         .temperature = preset.temperature,
                         .isCustomColorEntry = preset.isCustomColorEntry};
  // An effect that ships with presets has a section of its own.
  for (const db::EffectPreset& builtIn : builtInEffectPresets()) {
    if (builtIn.effectTypeValue != entry.effectTypeValue) continue;
    entry.sectionKey = builtIn.sectionKey;
    entry.sectionTitleKey = builtIn.sectionTitleKey;
    entry.sectionSortOrder = builtIn.sectionSortOrder;
  }
  // The three values are set together or not at all, and toModel gives back a colour only when x
  // and y are there.
  if (preset.defaultColor) {
    entry.defaultColorRgbValue = preset.defaultColor->point.rgbValue;
    entry.defaultColorX = preset.defaultColor->point.cieX;
    entry.defaultColorY = preset.defaultColor->point.cieY;
  }
  return entry;
}

// Throws for a row that no screen could show.
void checkEntry(const db::EffectPreset& entry) {
  if (!QMetaEnum::fromType<EffectType>().valueToKey(entry.effectTypeValue)) {
    throw std::invalid_argument(
        "Invalid argument (effectTypeValue): Unsupported effect type value: " +
        std::to_string(entry.effectTypeValue));
  }
  // toModel uses the result of this lookup without a test, so a name that is not known must be
  // stopped here.
  if (!enumFromName<EffectVisualKind>(entry.visualKind)) {
    throw std::invalid_argument("Invalid argument (name): No enum value with that name: " +
                                entry.visualKind.toStdString());
  }
}

}  // namespace

EffectPresetCatalogue::EffectPresetCatalogue(AppDatabase& database, const LightServices& services)
    : dao_(database), services_(services) {}

void EffectPresetCatalogue::syncBuiltIns() {
  const QList<db::EffectPreset> stored = dao_.loadAll();
  const auto hasOldKey = [](const db::EffectPreset& entry) {
    return entry.titleKey.startsWith(QStringLiteral("effect_preset_")) ||
           entry.sectionTitleKey.startsWith(QStringLiteral("effect_preset_section_"));
  };
  // One row with a key of the old form is enough to write the table again; an empty table has
  // none, and is tested on its own.
  if (!stored.isEmpty() && std::none_of(stored.begin(), stored.end(), hasOldKey)) return;
  QList<db::EffectPreset> presets = builtInEffectPresets();
  const qint64 now = services_.clock.now().toMSecsSinceEpoch();
  for (db::EffectPreset& preset : presets) preset.createdAt = preset.updatedAt = now;
  dao_.replaceAll(presets);
  reload();
}

void EffectPresetCatalogue::reload() {
  const QList<db::EffectPreset> entries = dao_.loadAll();
  // Goes through all rows before entries_ changes: one bad row throws, and the last good list
  // stays in use.
  for (const db::EffectPreset& entry : entries) checkEntry(entry);
  entries_ = entries;
}

QList<EffectPresetSection> EffectPresetCatalogue::sections() const {
  QList<EffectPresetSection> sections;
  for (const db::EffectPreset& entry : entries_) {
    // A section stands where its first row stands. Rows of the sections a, b, a give a with two
    // presets, then b with one.
    const auto known = std::find_if(sections.begin(), sections.end(), [&](const auto& section) {
      return section.key == entry.sectionKey;
    });
    if (known != sections.end()) {
      known->presets.append(toModel(entry));
    } else {
      sections.append({entry.sectionKey, entry.sectionTitleKey, {toModel(entry)}});
    }
  }
  return sections;
}

QList<EffectPresetModel> EffectPresetCatalogue::presetsOfType(EffectType type) const {
  QList<EffectPresetModel> presets;
  for (const db::EffectPreset& entry : entries_) {
    if (entry.effectTypeValue == int(type)) presets.append(toModel(entry));
  }
  return presets;
}

// The pointer leads into entries_ and is good only until the next reload, which is why save is
// done with it before that.
const db::EffectPreset* EffectPresetCatalogue::findEntry(const QString& id) const {
  const auto entry = std::find_if(entries_.begin(), entries_.end(),
                                  [&](const auto& entry) { return entry.id == id; });
  return entry == entries_.end() ? nullptr : &*entry;
}

void EffectPresetCatalogue::save(const EffectPresetModel& preset) {
  db::EffectPreset entry = toEntry(preset);
  const db::EffectPreset* known = findEntry(preset.id);
  // A known preset keeps its place; a new one goes behind the others of its effect type.
  entry.itemSortOrder = known ? known->itemSortOrder : nextItemSortOrder(preset.effectType);
  entry.createdAt = entry.updatedAt = services_.clock.now().toMSecsSinceEpoch();
  dao_.upsert(entry);
  reload();
}

void EffectPresetCatalogue::remove(const QString& id) {
  dao_.deleteById(id);
  reload();
}

std::optional<EffectPresetModel> EffectPresetCatalogue::builtInPreset(const QString& id) const {
  // Looks at the shipped list and not at the table, so a preset that was changed or removed is
  // still found as it was delivered.
  for (const db::EffectPreset& entry : builtInEffectPresets()) {
    if (entry.id == id) return asShipped(entry);
  }
  return std::nullopt;
}

EffectPresetModel EffectPresetCatalogue::fallbackPreset(EffectType type) const {
  for (const db::EffectPreset& entry : builtInEffectPresets()) {
    // A shipped preset with a fixed look goes first. Only when the type has none does the first
    // one in the catalogue count, whatever its kind, and without that there is an error.
    if (entry.effectTypeValue == int(type) && !entry.isCustomColorEntry) return asShipped(entry);
  }
  const QList<EffectPresetModel> presets = presetsOfType(type);
  if (!presets.isEmpty()) return presets.first();
  throw std::runtime_error("No fallback preset found for " + enumName(type).toStdString());
}

int EffectPresetCatalogue::nextItemSortOrder(EffectType type) const {
  // Orders 1, 2 and 5 give 6, and a type without presets starts at 1.
  int last = 0;
  for (const db::EffectPreset& entry : entries_) {
    if (entry.effectTypeValue == int(type)) last = std::max(last, entry.itemSortOrder);
  }
  return last + 1;
}

// Works on a copy of the entry, so the caller's stays whole. Without the stored RGB value, toModel
// keeps the one that comes with the colour made from x and y.
EffectPresetModel EffectPresetCatalogue::asShipped(db::EffectPreset entry) const {
  entry.defaultColorRgbValue.reset();  // The accent of the card; the light's own colour is xy.
  return toModel(entry);
}

EffectPresetModel EffectPresetCatalogue::toModel(const db::EffectPreset& entry) const {
  EffectPresetModel model{.id = entry.id,
                          .titleKey = entry.titleKey,
                          .subtitleKey = entry.subtitleKey,
                          .effectType = EffectType(entry.effectTypeValue),
                          .visualKind = *enumFromName<EffectVisualKind>(entry.visualKind),
                          .accentColor = entry.accentColorValue,
                          .defaultBrightness = entry.defaultBrightness,
                          .defaultSpeed = entry.defaultSpeed,
                          .temperature = entry.temperature,
                          .isCustomColorEntry = entry.isCustomColorEntry};
  // Both coordinates are needed; an RGB value alone makes no colour.
  if (entry.defaultColorX && entry.defaultColorY) {
    model.defaultColor = services_.pickedColorFromXy({*entry.defaultColorX, *entry.defaultColorY});
    // The stored value wins over the one derived from x and y, so a saved colour looks the same
    // when it is loaded.
    if (entry.defaultColorRgbValue)
      model.defaultColor->point.rgbValue = *entry.defaultColorRgbValue;
  }
  return model;
}
