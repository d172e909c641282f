/*
 * Turns table descriptions into SQL text. createSql() joins the columns' sql() with the keys, and
 * addColumnSql() uses the same sql(), so a column added later reads just like one made with its
 * table.
 */
#include "table.h"

namespace {

QString literal(const QVariant& value) {
  switch (value.typeId()) {
    case QMetaType::QString:
      // A quote inside the text is doubled, as SQL wants: it's becomes 'it''s'.
      return u'\'' + value.toString().replace(u'\'', QLatin1String("''")) + u'\'';
    case QMetaType::Bool:
      return value.toBool() ? QStringLiteral("1") : QStringLiteral("0");
    case QMetaType::Double: {
      const QString text = value.toString();
      // A double of 1 prints as "1" and becomes "1.0", so that it reads as a real number.
      return text.contains(u'.') ? text : text + QLatin1String(".0");
    }
    default:
      return value.toString();
  }
}

QString typeName(ColumnDefinition::Kind kind) {
  switch (kind) {
    case ColumnDefinition::Kind::Text:
      return QStringLiteral("TEXT");
    case ColumnDefinition::Kind::Real:
      return QStringLiteral("REAL");
    default:
      return QStringLiteral("INTEGER");
  }
}

}  // namespace

QString quoted(const QString& name) { return u'"' + name + u'"'; }

// The inner quotes come from the join, the outer ones from quoted(): a and b give "a", "b".
QString quoted(const QStringList& names) { return quoted(names.join(QLatin1String("\", \""))); }

QString ColumnDefinition::jsonKey() const {
  QString key;
  bool upper = false;
  for (const QChar letter : name) {
    if (letter != u'_') key += upper ? letter.toUpper() : letter;
    // An underscore is dropped and only marks the next letter for upper case.
    upper = letter == u'_';
  }
  return key;
}

QString ColumnDefinition::sql() const {
  QString text = quoted(name) + u' ' + typeName(kind);
  text += nullable ? QLatin1String(" NULL") : QLatin1String(" NOT NULL");
  if (traits.hasDefault) text += QLatin1String(" DEFAULT ") + literal(defaultValue);
  if (kind == Kind::Boolean) text += QStringLiteral(" CHECK (%1 IN (0, 1))").arg(quoted(name));
  if (!traits.clause.isEmpty()) text += u' ' + traits.clause;
  return text;
}

QString TableDefinition::createSql() const {
  QStringList parts;
  bool keyIsOnColumn = false;
  for (const ColumnDefinition& column : columns) {
    parts << column.sql();
    keyIsOnColumn |= column.traits.autoIncrement;
  }
  // A table can have only one PRIMARY KEY, and an autoIncrement column already brings it in its
  // clause.
  if (!keyIsOnColumn) parts << QStringLiteral("PRIMARY KEY (%1)").arg(quoted(primaryKey));
  for (const QStringList& key : uniqueKeys) parts << QStringLiteral("UNIQUE (%1)").arg(quoted(key));
  return QStringLiteral("CREATE TABLE IF NOT EXISTS %1 (%2);")
      .arg(quoted(name), parts.join(QLatin1String(", ")));
}

QString TableDefinition::addColumnSql(const ColumnDefinition& column) const {
  return QStringLiteral("ALTER TABLE %1 ADD COLUMN %2;").arg(quoted(name), column.sql());
}
