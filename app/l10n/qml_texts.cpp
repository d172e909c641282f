/*
 * Makes the text functions callable from QML, converting arguments where the C++ side wants other
 * types.
 */
#include "qml_texts.h"

#include <QJSValueIterator>

#include "color_name.h"
#include "locale_formats.h"
#include "translate.h"
#include "translation_store.h"

QString QmlTexts::text(const QString& key) const { return translate(key); }

QString QmlTexts::withParams(const QString& key, const QJSValue& params) const {
  TextParams values;
  // The iterator starts before the first property, so next() has to run before each read. Names
  // come without "@", which translateWithParams() adds, and a number such as 3 becomes "3".
  for (QJSValueIterator param(params); param.next();) {
    values.append({param.name(), param.value().toString()});
  }
  return translateWithParams(key, values);
}

QString QmlTexts::withArgs(const QString& key, const QStringList& args) const {
  return translateWithArgs(key, args);
}

QString QmlTexts::nameOf(const QColor& color) const { return nameOfColor(color); }

QString QmlTexts::namesOf(const QList<QColor>& colors) const {
  QStringList names;
  for (const QColor& color : colors) {
    const QString name = nameOfColor(color);
    // Compares neighbours only: red, red, blue, red is read as red, blue, red.
    if (names.isEmpty() || names.last() != name) names << name;  // Who hears them waits for each.
  }
  return names.join(QStringLiteral(", "));
}

QString QmlTexts::measure(double value, int decimals) const {
  return formatMeasure(value, decimals);
}

bool QmlTexts::isRightToLeft() const { return translationStore().isRightToLeft(); }

#include "moc_qml_texts.cpp"
