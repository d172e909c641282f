/*
 * Checks how the sync settings pass between the store and the preferences, by writing raw values
 * on one side and reading them on the other. The last test does the same for the cached state of a
 * light's rhythm group.
 */
#include "sync_settings_store.h"

#include <gmock/gmock.h>

#include <QTemporaryDir>

#include "rhythm_group_cache.h"

class SyncSettingsStoreTest : public testing::Test {
 protected:
  QTemporaryDir folder;
  Preferences preferences{folder.filePath("preferences.json")};
  SyncSettingsStore store{preferences};
};

TEST_F(SyncSettingsStoreTest, StaysWithinItsBounds) {
  // Values are bounded in both directions: 0 and 0.05 are raised when they are loaded, and 9 is
  // already cut to 4 when it is saved.
  preferences.set("music_sync_sensitivity", 0);
  preferences.set("music_sync_max_brightness", 0.05);
  EXPECT_EQ(store.loadSensitivity(), 1);
  EXPECT_EQ(store.loadMaxBrightness(), 0.1);
  store.saveSensitivity(9);
  EXPECT_EQ(preferences.integer("music_sync_sensitivity"), 4);
}

TEST_F(SyncSettingsStoreTest, TakesTheLightsOfThePhoneWhereNoneWereChosen) {
  preferences.set("music_sync_selected_device_ids", QStringList{"C"});
  preferences.set("music_sync_phone_device_ids", QStringList{"A"});
  EXPECT_EQ(store.loadDeviceIds(), QStringList{"A"});
  // An empty list that was saved must differ from no list at all, or the phone's lights would come
  // back.
  store.saveDeviceIds({});
  EXPECT_EQ(store.loadDeviceIds(), QStringList()) << "None is a choice, too";
}

TEST_F(SyncSettingsStoreTest, KeepsPalettesOfOnesOwn) {
  // Only the third entry is a usable palette. Its color 4294901760 is 0xFFFF0000, opaque red with
  // the alpha in front.
  preferences.set("music_sync_custom_palettes",
                  QStringList{"no palette", R"({"id":"preset_sunset","name":"","colors":[]})",
                              R"({"id":"mine","name":"Mine","colors":[4294901760]})"});
  const SyncPalette mine{.id = "mine", .name = "Mine", .colors = {Qt::red}};
  EXPECT_EQ(store.loadCustomPalettes(), QList{mine});

  const SyncPalette other{.id = "other", .name = "Other", .colors = {Qt::blue, Qt::white}};
  const SyncPalette changed{.id = "mine", .name = "Mine", .colors = {Qt::green}};
  store.saveCustomPalette(other);
  store.saveCustomPalette(changed);
  // A palette with a known id is replaced where it stands, so the changed one stays in front of
  // the one saved before it.
  EXPECT_EQ(store.loadCustomPalettes(), (QList{changed, other}));
  store.deleteCustomPalette("mine");
  EXPECT_EQ(store.loadCustomPalettes(), QList{other});
}

TEST(RhythmGroupCache, ForgetsOneLight) {
  const QTemporaryDir folder;
  Preferences preferences(folder.filePath("preferences.json"));
  const QString key = "f3_rhythm_group_state_cache_v1";
  const struct {
    const char* what;
    // The spaces in the second case show that the text is left alone if there is nothing to
    // forget; writing the JSON anew would alter them.
    QString before, after;
  } cases[] = {
      {"the others stay", R"({"lamp":{"count":2},"strip":{"count":3}})",
       R"({"strip":{"count":3}})"},
      {"it was never there", R"({ "strip": 1 })", R"({ "strip": 1 })"},
      {"nobody can read it", "{lamp", "{lamp"},
  };
  for (const auto& c : cases) {
    preferences.set(key, c.before);
    forgetRhythmGroupCache(preferences, "lamp");
    EXPECT_EQ(preferences.text(key), c.after) << c.what;
  }
}
