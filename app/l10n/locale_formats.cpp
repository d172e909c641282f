#include "locale_formats.h"

#include <QLocale>

#include "translation_store.h"

namespace {

QLocale shownLocale() {
  const auto& locale = translationStore().currentLocale();
  if (!locale) return {QLocale::English, QLocale::UnitedStates};
  // The digits that all other numbers of the program have.
  if (locale->language == u"ar") return {QLocale::Arabic, QLocale::UnitedArabEmirates};
  return QLocale(locale->toString());
}

struct DayPatterns {
  QStringView language, inNumbers, named;
};

const DayPatterns& dayPatterns(QStringView language) {
  static constexpr DayPatterns all[] = {
      {u"en", u"M/d", u"MMM d"},  {u"de", u"d.M.", u"d. MMM"}, {u"fr", u"dd/MM", u"d MMM"},
      {u"es", u"d/M", u"d MMM"},  {u"ar", u"d/M", u"d MMM"},   {u"ru", u"dd.MM", u"d MMM"},
      {u"ja", u"M/d", u"M月d日"}, {u"zh", u"M/d", u"M月d日"},  {u"ko", u"M. d.", u"M월 d일"},
  };
  for (const DayPatterns& patterns : all) {
    if (patterns.language == language) return patterns;
  }
  return all[0];
}

QString formatDay(QDate day, QStringView DayPatterns::*pattern) {
  const auto& locale = translationStore().currentLocale();
  const DayPatterns& patterns = dayPatterns(locale ? QStringView(locale->language) : u"en");
  return shownLocale().toString(day, patterns.*pattern);
}

}  // namespace

QString formatNumber(double value, int decimals) {
  return shownLocale().toString(value, 'f', decimals);
}

QString shortDay(QDate day) { return formatDay(day, &DayPatterns::inNumbers); }
QString namedDay(QDate day) { return formatDay(day, &DayPatterns::named); }

QString shortWeekday(QDate day) {
  const auto& locale = translationStore().currentLocale();
  if (locale && locale->language == u"zh") {
    return QStringLiteral("周") + QStringView(u"一二三四五六日")[day.dayOfWeek() - 1];
  }
  return shownLocale().dayName(day.dayOfWeek(), QLocale::ShortFormat);
}
