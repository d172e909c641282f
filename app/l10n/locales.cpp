/*
 * Ties each locale tag to two tables, one with scene names and one with the texts of the screens.
 * A null pointer stands for a table that the row doesn't have: "en_US", "en", "ar_AE" and "ar"
 * come without scene names, and the rows from "cs" down without screen texts. Several tags can
 * share a table, as "de_DE" and "de" do. Tags with a hyphen and with an underscore are rows of
 * their own, such as "zh-Hans" and "zh_Hans", so a change to one has to be made to the other.
 */
#include "translation_store.h"

using namespace Qt::Literals::StringLiterals;

namespace {

namespace names = scene_names;
namespace texts = ui_texts;

// Of the entries of one language, a locale with an unlisted country reads the last: German in
// Austria the row "de", Chinese in Singapore the row "zh_Hant". English, Arabic and Portuguese
// show the English scene names, which are the keys themselves.
constexpr LocaleTexts kLocales[] = {
    {"zh_CN"_L1, &names::simplifiedChinese, &texts::simplifiedChinese},
    {"zh"_L1, &names::simplifiedChinese, &texts::simplifiedChinese},
    {"zh_TW"_L1, &names::traditionalChinese, &texts::traditionalChinese},
    {"zh_HK"_L1, &names::traditionalChinese, &texts::traditionalChinese},
    {"zh_MO"_L1, &names::traditionalChinese, &texts::traditionalChinese},
    {"en_US"_L1, nullptr, &texts::english},
    {"en"_L1, nullptr, &texts::english},
    {"ja_JP"_L1, &names::japanese, &texts::japanese},
    {"ja"_L1, &names::japanese, &texts::japanese},
    {"ar_AE"_L1, nullptr, &texts::arabic},
    {"ar"_L1, nullptr, &texts::arabic},
    {"ko_KR"_L1, &names::korean, &texts::korean},
    {"ko"_L1, &names::korean, &texts::korean},
    {"de_DE"_L1, &names::german, &texts::german},
    {"de"_L1, &names::german, &texts::german},
    {"fr_FR"_L1, &names::french, &texts::french},
    {"fr"_L1, &names::french, &texts::french},
    {"es_ES"_L1, &names::spanish, &texts::spanish},
    {"es"_L1, &names::spanish, &texts::spanish},
    {"ru_RU"_L1, &names::russian, &texts::russian},
    {"ru"_L1, &names::russian, &texts::russian},
    {"cs"_L1, &names::czech, nullptr},
    {"da"_L1, &names::danish, nullptr},
    {"en-GB"_L1, &names::britishEnglish, nullptr},
    {"en-US"_L1, &names::americanEnglish, nullptr},
    {"fi"_L1, &names::finnish, nullptr},
    {"it"_L1, &names::italian, nullptr},
    {"nb"_L1, &names::norwegian, nullptr},
    {"nl"_L1, &names::dutch, nullptr},
    {"pl"_L1, &names::polish, nullptr},
    {"pt-BR"_L1, &names::brazilianPortuguese, nullptr},
    {"sv"_L1, &names::swedish, nullptr},
    {"tr"_L1, &names::turkish, nullptr},
    {"zh-Hans"_L1, &names::simplifiedChinese, nullptr},
    {"zh-Hant"_L1, &names::traditionalChinese, nullptr},
    {"zh_Hans"_L1, &names::simplifiedChinese, nullptr},
    {"zh_Hant"_L1, &names::traditionalChinese, nullptr},
};

}  // namespace

// The array has static storage, so the span stays valid as long as the program runs. It holds only
// the addresses of the tables, which lets it be constexpr although they are defined elsewhere.
std::span<const LocaleTexts> mergedTranslations() { return kLocales; }
