#include "table.h"

QString textOf(const QVariant& value) {
  if (!value.isValid()) return QStringLiteral("null");
  const QString text = value.toString();
  bool isWhole = false;
  if (value.typeId() == QMetaType::Double) text.toLongLong(&isWhole);
  return isWhole ? text + QLatin1String(".0") : text;
}

namespace {

QString literal(const QVariant& value) {
  if (value.typeId() == QMetaType::Bool) return QString::number(value.toInt());
  if (value.typeId() != QMetaType::QString) return textOf(value);
  return u'\'' + value.toString().replace(u'\'', QLatin1String("''")) + u'\'';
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

QString quoted(const QStringList& names) { return quoted(names.join(QLatin1String("\", \""))); }

QString ColumnDefinition::jsonKey() const {
  QString key;
  bool upper = false;
  for (const QChar letter : name) {
    if (letter != u'_') key += upper ? letter.toUpper() : letter;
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
  if (!keyIsOnColumn) parts << QStringLiteral("PRIMARY KEY (%1)").arg(quoted(primaryKey));
  for (const QStringList& key : uniqueKeys) parts << QStringLiteral("UNIQUE (%1)").arg(quoted(key));
  return QStringLiteral("CREATE TABLE IF NOT EXISTS %1 (%2);")
      .arg(quoted(name), parts.join(QLatin1String(", ")));
}

QString TableDefinition::addColumnSql(const ColumnDefinition& column) const {
  return QStringLiteral("ALTER TABLE %1 ADD COLUMN %2;").arg(quoted(name), column.sql());
}
