#include "translation_store.h"

#include <QHash>
#include <QLocale>
#include <QStringList>
#include <algorithm>

#include "log.h"

LocaleCode LocaleCode::fromTag(const QString& tag) {
  const QStringList parts = tag.split('-');
  if (parts.first().size() < 2) return {"en", "US"};
  const auto isCountry = [](const QString& part) { return part.size() < 4; };
  const auto country = std::find_if(parts.begin() + 1, parts.end(), isCountry);
  return {parts.first(), country == parts.end() ? QString() : *country};
}

LocaleCode LocaleCode::canonical() const {
  static const QHash<QString, QString> kLanguages = {
      {"iw", "he"}, {"in", "id"}, {"ji", "yi"}, {"jw", "jv"}, {"mo", "ro"}};
  static const QHash<QString, QString> kCountries = {{"BU", "MM"}, {"DD", "DE"}, {"FX", "FR"},
                                                     {"TP", "TL"}, {"YD", "YE"}, {"ZR", "CD"}};
  return {kLanguages.value(language, language), kCountries.value(country, country)};
}

LocaleCode systemLocale() { return LocaleCode::fromTag(QLocale::system().uiLanguages().value(0)); }

void TranslationStore::registerTranslations(std::span<const LocaleTexts> translations) {
  for (const LocaleTexts& texts : translations) {
    const auto known = std::ranges::find(registered_, texts.locale, &LocaleTexts::locale);
    if (known != registered_.end()) {
      *known = texts;
    } else {
      registered_.push_back(texts);
    }
  }
  chooseTables();
}

void TranslationStore::setLocale(const LocaleCode& locale) {
  locale_ = locale;
  chooseTables();
}

void TranslationStore::setFallbackLocale(const LocaleCode& locale) {
  fallback_ = locale;
  chooseTables();
}

bool TranslationStore::isRightToLeft() const {
  static const QStringList kRightToLeft = {"ar", "fa", "he", "ps", "ur"};
  return locale_ && kRightToLeft.contains(locale_->canonical().language);
}

QString TranslationStore::translate(const QString& key) const {
  for (const TextTable* table : tables_) {
    const QString text = table->find(key);
    if (!text.isNull()) return text;
  }
  return key;
}

// Where a text is looked for is settled once a locale, not once a text.
void TranslationStore::chooseTables() {
  tables_.clear();
  if (!locale_) return;
  const QString language = locale_->canonical().language;
  if (!locale_->country.isEmpty()) choose(exactly(language + '_' + locale_->country));
  choose(lastOf(language));
  if (!fallback_) return;
  choose(exactly(fallback_->toString()));
  choose(exactly(fallback_->language));
}

void TranslationStore::choose(const LocaleTexts* texts) {
  if (!texts) return;
  for (const TextTable* table : {texts->sceneNames, texts->uiTexts}) {
    if (table && !std::ranges::count(tables_, table)) tables_.push_back(table);
  }
}

const LocaleTexts* TranslationStore::exactly(const QString& locale) const {
  const auto found = std::ranges::find(registered_, locale, &LocaleTexts::locale);
  return found == registered_.end() ? nullptr : &*found;
}

const LocaleTexts* TranslationStore::lastOf(const QString& language) const {
  const auto found = std::find_if(registered_.rbegin(), registered_.rend(), [&](const auto& texts) {
    return QString(texts.locale).section('_', 0, 0) == language;
  });
  return found == registered_.rend() ? nullptr : &*found;
}

TranslationStore& translationStore() {
  static TranslationStore store;
  return store;
}

void initTranslations() {
  TranslationStore& store = translationStore();
  store.registerTranslations(mergedTranslations());
  store.setLocale(systemLocale());
  store.setFallbackLocale({"en", "US"});
  appLog(QStringLiteral("翻译框架已提前初始化：") + store.currentLocale()->toString());
}
