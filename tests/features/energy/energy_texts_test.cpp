/*
 * Checks how energy is written and drawn: figures and days in the manner of each language, and the
 * scale of the axis beside the bars. The texts follow the locale in the translation store, which
 * the tests set before each case. The axis is computed from the largest bar alone.
 */
#include <gmock/gmock.h>

#include "energy_axis.h"
#include "locale_formats.h"
#include "translation_store.h"

namespace {

class EnergyTexts : public testing::Test {
 protected:
  EnergyTexts() { initTranslations(); }
  // The store is shared by the whole process, so without this a later test would inherit the last
  // language of the table.
  ~EnergyTexts() override { translationStore().setLocale({"en", {}}); }
};

TEST_F(EnergyTexts, WriteFiguresAsTheLanguageDoes) {
  // Smaller figures get more decimals: one from 100 on, two at 5, three at 0.5 and four below
  // 0.01. The number of decimals is chosen before rounding, so 99.999 keeps two and becomes
  // "100.00". Negative, infinite and undefined values give "--".
  const struct {
    LocaleCode locale;
    double kwh;
    QString text;
  } cases[] = {
      {{"en", "US"}, 100, "100.0"},    {{"en", "US"}, 99.999, "100.00"},
      {{"en", "US"}, 5, "5.00"},       {{"en", "US"}, 0.5, "0.500"},
      {{"en", "US"}, 0.01, "0.010"},   {{"en", "US"}, 0.0099, "0.0099"},
      {{"en", "US"}, -0.5, "--"},      {{"en", "US"}, qQNaN(), "--"},
      {{"en", "US"}, qInf(), "--"},    {{"de", "DE"}, 1234.5, "1.234,5"},
      {{"ar", {}}, 1234.5, "1,234.5"},
  };
  for (const auto& [locale, kwh, text] : cases) {
    translationStore().setLocale(locale);
    EXPECT_EQ(formatEnergyKwh(kwh), text) << qPrintable(locale.toString());
  }
}

TEST_F(EnergyTexts, WriteDaysWithoutTheirYear) {
  const QDate saturday(2026, 12, 26);
  const struct {
    LocaleCode locale;
    QString inNumbers, named;
  } cases[] = {
      {{"en", {}}, "12/26", "Dec 26 Sat"},      {{"zh", "CN"}, "12/26", "12月26日 周六"},
      {{"zh", "TW"}, "12/26", "12月26日 周六"}, {{"ja", {}}, "12/26", "12月26日 土"},
      {{"ko", {}}, "12. 26.", "12월 26일 토"},  {{"de", {}}, "26.12.", "26. Dez. Sa."},
      {{"fr", {}}, "26/12", "26 déc. sam."},    {{"es", {}}, "26/12", "26 dic sáb"},
      {{"ru", {}}, "26.12", "26 дек. сб"},      {{"ar", {}}, "26/12", "26 ديسمبر السبت"},
  };
  for (const auto& [locale, inNumbers, named] : cases) {
    translationStore().setLocale(locale);
    EXPECT_EQ(shortDay(saturday), inNumbers) << qPrintable(locale.toString());
    EXPECT_EQ(namedDay(saturday) + ' ' + shortWeekday(saturday), named)
        << qPrintable(locale.toString());
  }
}

TEST(EnergyAxis, CountsInRoundStepsAndKeepsRoomAboveTheLargestBar) {
  // The maximum is a whole number of steps above the largest bar, and the ticks include zero: 123
  // takes steps of 50 up to 150, which makes four. A bar that would end on a tick gets one more
  // step, as 30 does with 40. Zero and negative values share a smallest axis.
  const struct {
    double largest, step, maximum;
    qsizetype ticks;
    int decimals;
  } cases[] = {
      {-1, 0.05, 0.1, 3, 2}, {0, 0.05, 0.1, 3, 2},     {2.4, 1, 3, 4, 0},
      {1.5, 0.5, 2, 5, 1},   {1, 0.3, 1.2, 5, 1},      {123, 50, 150, 4, 0},
      {30, 10, 40, 5, 0},    {0.12, 0.03, 0.15, 6, 2}, {0.004, 0.002, 0.006, 4, 3},
  };
  for (const auto& [largest, step, maximum, ticks, decimals] : cases) {
    const EnergyAxisScale axis = computeEnergyAxis(largest);
    EXPECT_DOUBLE_EQ(axis.step, step) << largest;
    EXPECT_DOUBLE_EQ(axis.maximum, maximum) << largest;
    EXPECT_EQ(axis.ticks.size(), ticks) << largest;
    EXPECT_EQ(axisLabelDecimals(axis.step), decimals) << largest;
  }
  // ElementsAre compares exactly, so each tick must be the double nearest to its decimal number.
  // Adding 0.03 again and again would drift away from that.
  EXPECT_THAT(computeEnergyAxis(0.12).ticks, testing::ElementsAre(0, 0.03, 0.06, 0.09, 0.12, 0.15))
      << "without the dust of adding up";
}

}  // namespace
