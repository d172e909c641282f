/*
 * Writes numbers and days through QLocale, in the language that the program shows and not that of
 * the system. Each function asks shownLocale() anew, and the patterns for days are texts of the
 * translations.
 */
#include "locale_formats.h"

#include <QLocale>

#include "translate.h"
#include "translation_store.h"

namespace {

QLocale shownLocale() {
  const auto& locale = translationStore().currentLocale();
  // Until a language is set, everything is written as in the United States.
  if (!locale) return {QLocale::English, QLocale::UnitedStates};
  // The digits that all other numbers of the program have.
  if (locale->language == u"ar") return {QLocale::Arabic, QLocale::UnitedArabEmirates};
  return QLocale(locale->toString());
}

}  // namespace

QString formatNumber(double value, int decimals) {
  return shownLocale().toString(value, 'f', decimals);
}

QString formatMeasure(double value, int decimals) {
  QLocale locale = shownLocale();
  // Set on a local copy, so formatNumber() keeps its marks between thousands.
  locale.setNumberOptions(QLocale::OmitGroupSeparator);
  return locale.toString(value, 'f', decimals);
}

QString shortDay(QDate day) {
  return shownLocale().toString(day, translate(QStringLiteral("day_pattern_in_numbers")));
}

QString namedDay(QDate day) {
  return shownLocale().toString(day, translate(QStringLiteral("day_pattern_with_month_name")));
}

QString shortWeekday(QDate day) {
  const auto& locale = translationStore().currentLocale();
  if (locale && locale->language == u"zh") {
    // Qt counts Monday as 1 and Sunday as 7, so Thursday, 4, takes the character at 3 and gives
    // "周四". The day must be valid: an invalid one counts as 0.
    return QStringLiteral("周") + QStringView(u"一二三四五六日")[day.dayOfWeek() - 1];
  }
  return shownLocale().dayName(day.dayOfWeek(), QLocale::ShortFormat);
}
