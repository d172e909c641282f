/*
 * Runs an EffectPresetCatalogue against a temporary database and checks which presets it offers,
 * and in what order. Each test begins with an empty table that syncBuiltIns fills, and then
 * changes it through save and remove or damages it with plain SQL. What comes of it is mostly read
 * through ids, so a preset in the wrong place fails a test just as a missing one does.
 */
#include "effect_preset_catalogue.h"

#include <gtest/gtest.h>

#include "temporary_database.h"

namespace {

class EffectPresetCatalogueTest : public testing::Test {
 protected:
  // Joins the sections into one list in their own order, so an index tells the place across
  // sections: with three candles in front, index 3 is the first place behind them.
  QStringList ids() const {
    QStringList ids;
    for (const EffectPresetSection& section : catalogue_.sections()) {
      for (const EffectPresetModel& preset : section.presets) ids << preset.id;
    }
    return ids;
  }

  TemporaryDatabase database_;
  SteppedClock clock_;
  LightServices services_{clock_};
  EffectPresetCatalogue catalogue_{*database_, services_};
  // Compared as a list, so the order is part of what is expected: the candles' section first, then
  // the fireplaces'.
  const QStringList builtIn_{"candle-default",   "candle-orange",     "candle-warm-white",
                             "fireplace-custom", "fireplace-default", "fireplace-purple",
                             "fireplace-green"};
};

TEST_F(EffectPresetCatalogueTest, BeginsWithWhatShipsAndThenLeavesTheUsersPresetsAlone) {
  EXPECT_EQ(ids(), QStringList());
  catalogue_.syncBuiltIns();
  EXPECT_EQ(ids(), builtIn_);
  EXPECT_EQ(catalogue_.sections()[1].titleKey, "effect_row_fireplace");

  // One preset fewer and one more: a sync that only looked for missing ids would bring
  // candle-orange back.
  catalogue_.remove("candle-orange");
  EffectPresetModel mine = *catalogue_.builtInPreset("candle-default");
  mine.id = "candle-runtime-5";
  catalogue_.save(mine);
  const QStringList edited = ids();
  catalogue_.syncBuiltIns();
  EXPECT_EQ(ids(), edited);

  // This title in a single row is enough to mark the table as old. The sync then drops
  // candle-runtime-5 too and brings back candle-orange.
  mine.titleKey = "effect_preset_candle_title";
  catalogue_.save(mine);
  catalogue_.syncBuiltIns();
  EXPECT_EQ(ids(), builtIn_) << "a table of the old kind is replaced whole";
}

TEST_F(EffectPresetCatalogueTest, SavesAPresetInItsSectionAndPlace) {
  catalogue_.syncBuiltIns();
  EffectPresetModel preset{.id = "mine", .titleKey = "Mine", .effectType = EffectType::Candle};
  catalogue_.save(preset);
  EXPECT_EQ(ids()[3], "mine") << "behind the other candles";
  catalogue_.save({.id = "glow", .effectType = EffectType::Glow});
  EXPECT_EQ(catalogue_.sections().last().key, "effect");

  const EffectSelection playing{.effectType = EffectType::Candle,
                                .brightness = 100,
                                .speed = 3,
                                .color = PickedColor::create({0.4, 0.5}, {}, Qt::red)};
  // The id stays candle-default, so save overwrites that row and adds none, and the preset keeps
  // its place at the front.
  preset = catalogue_.builtInPreset("candle-default")->withSelection(playing);
  catalogue_.save(preset);
  catalogue_.reload();
  EXPECT_EQ(ids()[0], "candle-default");
  const EffectPresetModel saved = catalogue_.sections()[0].presets[0];
  EXPECT_EQ(saved.defaultBrightness, 100);
  EXPECT_EQ(saved.defaultColor->color(), Qt::red);
  EXPECT_EQ(catalogue_.builtInPreset("candle-default")->defaultBrightness, 66) << "for a reset";
}

TEST_F(EffectPresetCatalogueTest, FallsBackToAPresetThatHasAColor) {
  catalogue_.syncBuiltIns();
  // fireplace-custom comes first in the section, but is passed over.
  EXPECT_EQ(catalogue_.fallbackPreset(EffectType::Fireplace).id, "fireplace-default");
  EXPECT_THROW(catalogue_.fallbackPreset(EffectType::Glow), std::runtime_error);
  // This one has no colour either, yet it is taken, as its type has nothing better to offer.
  catalogue_.save({.id = "glow", .effectType = EffectType::Glow});
  EXPECT_EQ(catalogue_.fallbackPreset(EffectType::Glow).id, "glow");
}

TEST_F(EffectPresetCatalogueTest, KeepsItsPresetsWhenTheTableCannotBeShown) {
  catalogue_.syncBuiltIns();
  for (const char* damage : {"visual_kind = 'torch'", "effect_type_value = 77"}) {
    // Without a WHERE the damage hits every row. The reload has to fail before it touches the list
    // in memory, which ids reads afterwards.
    database_->sqlite().execute(QString("UPDATE effect_presets SET %1").arg(damage));
    EXPECT_THROW(catalogue_.reload(), std::invalid_argument) << damage;
    EXPECT_EQ(ids(), builtIn_) << damage;
    // Only an empty table is filled anew, so the broken rows have to go before the next kind of
    // damage is tried.
    database_->sqlite().execute("DELETE FROM effect_presets");
    catalogue_.syncBuiltIns();
  }
}

TEST_F(EffectPresetCatalogueTest, ACrashWhileSeedingLeavesAnEmptyTable) {
  // ABORT undoes just the statement that fails. Rows from earlier inserts would stay if the
  // seeding were not undone as a whole, and the next sync would take them for a table in use and
  // leave fireplace-green out.
  database_->sqlite().execute(
      "CREATE TRIGGER crash BEFORE INSERT ON effect_presets WHEN NEW.id = 'fireplace-green' "
      "BEGIN SELECT RAISE(ABORT, 'power cut'); END");
  EXPECT_THROW(catalogue_.syncBuiltIns(), SqliteError);
  database_->sqlite().execute("DROP TRIGGER crash");
  catalogue_.syncBuiltIns();
  EXPECT_EQ(ids(), builtIn_) << "the next start fills it again";
}

}  // namespace
