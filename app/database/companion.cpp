#include "companion.h"

InvalidRowDataError::InvalidRowDataError(const QString& row, const QStringList& failures)
    : std::runtime_error([&] {
        QString text = QStringLiteral("Sorry, %1 cannot be used for that because: \n").arg(row);
        for (const QString& failure : failures) text += QStringLiteral("• %1\n").arg(failure);
        return text.toStdString();
      }()) {}

QStringList verifyRowValues(const TableDefinition& table, const std::map<int, QVariant>& values,
                            bool forInsert) {
  QStringList failures;
  for (int i = 0; i < table.columns.size(); ++i) {
    const ColumnDefinition& column = table.columns[i];
    const auto given = values.find(i);
    const bool isNumbered =
        column.traits.autoIncrement || (column.kind == ColumnDefinition::Kind::Integer &&
                                        table.primaryKey == QStringList(column.name));
    if (column.nullable || isNumbered) continue;
    if (given != values.end()) {
      if (!given->second.isValid()) {
        failures << column.jsonKey() +
                        QStringLiteral(
                            ": This column is not nullable and doesn't have a default "
                            "value. Null fields thus can't be inserted.");
      }
    } else if (forInsert && !column.traits.hasDefault) {
      failures << column.jsonKey() + QStringLiteral(": This value was required, but isn't present");
    }
  }
  return failures;
}
