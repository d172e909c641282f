/*
 * Fetches texts from the translation store and fills their placeholders in.
 */
#include "translate.h"

#include "translation_store.h"

QString translate(const QString& key) { return translationStore().translate(key); }

QString translateWithParams(const QString& key, const TextParams& params) {
  QString text = translate(key);
  // Replaces every occurrence, also at the start of a longer name: "@name" would match within
  // "@names", so the longer one must come first.
  for (const auto& [name, value] : params) text.replace('@' + name, value);
  return text;
}

QString translateWithArgs(const QString& key, const QStringList& args) {
  static const QString kPlaceholder = QStringLiteral("%s");
  QString text = translate(key);
  for (const QString& arg : args) {
    const qsizetype place = text.indexOf(kPlaceholder);
    // Arguments beyond the last "%s" are dropped.
    if (place >= 0) text.replace(place, kPlaceholder.size(), arg);
  }
  return text;
}
