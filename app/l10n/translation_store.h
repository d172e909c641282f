#pragma once

#include <QString>
#include <optional>
#include <span>
#include <vector>

#include "text_table.h"

// A language and perhaps a country: "de", "DE". The script plays no part.
struct LocaleCode {
  QString language;
  QString country;

  // Of what the system calls a language: "zh-Hant-TW", and "C" where nobody has chosen one, which
  // counts as American English.
  static LocaleCode fromTag(const QString& tag);

  // With the codes of today in place of withdrawn ones: Hebrew was "iw" once.
  LocaleCode canonical() const;
  QString toString() const { return country.isEmpty() ? language : language + '_' + country; }
  bool operator==(const LocaleCode&) const = default;
};

// What one locale can say. Either table may be missing.
struct LocaleTexts {
  QLatin1StringView locale;  // "de_DE" or "de"
  const TextTable* sceneNames;
  const TextTable* uiTexts;
};

// All that the program can say, in the order in which the look-up prefers the later.
std::span<const LocaleTexts> mergedTranslations();

// The first language that the user prefers.
LocaleCode systemLocale();

// Finds texts for the user's locale.
class TranslationStore {
 public:
  // A locale that is known already keeps its place and gets the new texts.
  void registerTranslations(std::span<const LocaleTexts> translations);
  void setLocale(const LocaleCode& locale);
  void setFallbackLocale(const LocaleCode& locale);

  const std::optional<LocaleCode>& currentLocale() const { return locale_; }
  bool isRightToLeft() const;

  // The key itself when no table has it.
  QString translate(const QString& key) const;

 private:
  void chooseTables();
  void choose(const LocaleTexts* texts);
  const LocaleTexts* exactly(const QString& locale) const;
  const LocaleTexts* lastOf(const QString& language) const;

  std::vector<LocaleTexts> registered_;
  std::optional<LocaleCode> locale_;
  std::optional<LocaleCode> fallback_;
  std::vector<const TextTable*> tables_;  // In the order of the search.
};

// The store of which all screens read.
TranslationStore& translationStore();

// To be called before the first screen exists.
void initTranslations();
