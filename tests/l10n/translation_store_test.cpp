/*
 * Checks which text a store gives for a key under a given locale, and how locales are read from
 * system tags. The lookup takes one entry for the language, then the English fallback, and in the
 * end returns the key itself. Tests build their own stores, so no locale carries over from one to
 * another.
 */
#include "translation_store.h"

#include <gtest/gtest.h>

using namespace Qt::Literals::StringLiterals;

namespace {

TranslationStore storeFor(const LocaleCode& locale) {
  TranslationStore store;
  store.registerTranslations(mergedTranslations());
  store.setLocale(locale);
  store.setFallbackLocale({"en", "US"});
  return store;
}

TEST(TranslationStore, SpeaksTheUsersLanguageOrThenEnglish) {
  // Interface texts and scene names can come from different languages: zh_SG gets English texts
  // but traditional Chinese scene names, and cs_CZ English texts with Czech scene names.
  const struct {
    LocaleCode locale;
    const TextTable& texts;
    // Null where the scene name is expected back unchanged.
    const TextTable* sceneNames;
  } cases[] = {
      {{"de", "DE"}, ui_texts::german, &scene_names::german},
      {{"de", "AT"}, ui_texts::german, &scene_names::german},
      {{"fr", ""}, ui_texts::french, &scene_names::french},
      {{"ja", "JP"}, ui_texts::japanese, &scene_names::japanese},
      {{"en", "GB"}, ui_texts::english, nullptr},
      {{"ar", "SA"}, ui_texts::arabic, nullptr},
      {{"zh", "CN"}, ui_texts::simplifiedChinese, &scene_names::simplifiedChinese},
      {{"zh", "HK"}, ui_texts::traditionalChinese, &scene_names::traditionalChinese},
      {{"zh", "SG"}, ui_texts::english, &scene_names::traditionalChinese},
      {{"cs", "CZ"}, ui_texts::english, &scene_names::czech},
      {{"pt", "BR"}, ui_texts::english, nullptr},
      {{"hu", "HU"}, ui_texts::english, nullptr},
  };
  for (const auto& c : cases) {
    const TranslationStore store = storeFor(c.locale);
    const QString scene = "City of love ";
    EXPECT_EQ(store.translate("delete"), c.texts.find(u"delete"))
        << c.locale.toString().toStdString();
    EXPECT_EQ(store.translate(scene), c.sceneNames ? c.sceneNames->find(scene) : scene)
        << c.locale.toString().toStdString();
    EXPECT_EQ(store.translate("My own scene"), "My own scene");
  }
}

TEST(TranslationStore, KnowsThePlantLightsByTheirLongNamesToo) {
  const TranslationStore simplified = storeFor({"zh", "CN"});
  const TranslationStore traditional = storeFor({"zh", "TW"});
  const TranslationStore english = storeFor({"en", "US"});
  EXPECT_EQ(simplified.translate("日常生长补光"), "日常补光");
  EXPECT_EQ(traditional.translate("日常生长补光"), "日常生长补光") << "not in these characters";
  EXPECT_EQ(traditional.translate("光合作用倍增"), "光合倍增") << "written alike in both";
  EXPECT_EQ(simplified.translate("Growth Supplement"), "日常补光");
  EXPECT_EQ(english.translate("Growth Supplement"), "Daily Light");
  // English renames its own key above but leaves the Chinese long name as it is.
  EXPECT_EQ(english.translate("日常生长补光"), "日常生长补光");
}

TEST(TranslationStore, ChoosesTheLastEntryOfALanguageBeforeItLooksForTheKey) {
  // Static, so that the pointers and views in the entries stay valid while the store uses them.
  static constexpr QStringView keys[] = {u"a", u"b"};
  static constexpr QStringView first[] = {u"first a", u"first b"};
  // No text for b, so that a second look at the first entry would show.
  static constexpr QStringView last[] = {u"last a", {}};
  static constexpr TextTable firstTable = {keys, first}, lastTable = {keys, last};
  const LocaleTexts both[] = {{"xx_AA"_L1, nullptr, &firstTable},
                              {"xx_BB"_L1, nullptr, &lastTable}};

  TranslationStore store;
  store.registerTranslations(both);
  EXPECT_EQ(store.translate("a"), "a") << "no locale yet";
  // CC matches neither entry, so the language alone decides and xx_BB, the last, is taken.
  store.setLocale({"xx", "CC"});
  EXPECT_EQ(store.translate("a"), "last a");
  EXPECT_EQ(store.translate("b"), "b") << "the first entry would have it";
  // Had this moved xx_AA to the end, a would now read "first a".
  store.registerTranslations(std::span(both).first(1));
  EXPECT_EQ(store.translate("a"), "last a") << "what is known already keeps its place";
}

TEST(TranslationStore, RunsArabicAndItsNeighboursFromTheRight) {
  // iw is the older code for he, Hebrew.
  for (const char* language : {"ar", "fa", "he", "iw", "ur"}) {
    EXPECT_TRUE(storeFor({language, ""}).isRightToLeft()) << language;
  }
  EXPECT_FALSE(storeFor({"de", "DE"}).isRightToLeft());
  EXPECT_FALSE(TranslationStore().isRightToLeft());
}

TEST(LocaleCode, ReadsWhatTheSystemSays) {
  // The script in the middle is dropped and the region kept, even as a number: zh-Hant-TW gives
  // zh_TW, zh-Hans just zh. C and an empty tag name no language and become en_US.
  const struct {
    const char* tag;
    const char* locale;
  } cases[] = {{"de-DE", "de_DE"}, {"zh-Hant-TW", "zh_TW"}, {"zh-Hans", "zh"}, {"es-419", "es_419"},
               {"fr", "fr"},       {"C", "en_US"},          {"", "en_US"}};
  for (const auto& c : cases) EXPECT_EQ(LocaleCode::fromTag(c.tag).toString(), c.locale) << c.tag;
}

}  // namespace
