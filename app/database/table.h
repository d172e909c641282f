#pragma once

#include <QJsonObject>
#include <QString>
#include <QStringList>
#include <QVariant>
#include <any>
#include <functional>
#include <optional>
#include <stdexcept>
#include <type_traits>
#include <vector>

// What a column is beyond its name and type.
struct ColumnTraits {
  bool hasDefault = false;
  bool autoIncrement = false;
  QString clause;
};

// The database's default is what a fresh row in C++ starts with.
inline const ColumnTraits byDefault{.hasDefault = true};
inline const ColumnTraits autoIncrement{.autoIncrement = true,
                                        .clause = QStringLiteral("PRIMARY KEY AUTOINCREMENT")};
inline ColumnTraits references(const char* table) {
  return {.clause = QStringLiteral("REFERENCES %1 (id)").arg(QLatin1String(table))};
}

struct ColumnDefinition {
  enum class Kind { Text, Integer, Real, Boolean };

  QString name;
  Kind kind;
  bool nullable;
  ColumnTraits traits;
  QVariant defaultValue;

  // "sort_order" is called "sortOrder" outside the database.
  QString jsonKey() const;
  // As it stands in CREATE TABLE and ADD COLUMN.
  QString sql() const;
};

struct TableDefinition {
  QString name;
  QStringList primaryKey;
  QList<QStringList> uniqueKeys;
  QList<ColumnDefinition> columns;

  QString createSql() const;
  QString addColumnSql(const ColumnDefinition& column) const;
};

QString quoted(const QString& name);
QString quoted(const QStringList& names);

// For people: "null", "true", "1.0".
QString textOf(const QVariant& value);

namespace database_detail {

template <typename T>
struct Nullable : std::false_type {
  using Value = T;
};
template <typename T>
struct Nullable<std::optional<T>> : std::true_type {
  using Value = T;
};

template <typename T>
constexpr ColumnDefinition::Kind kindOf() {
  using Kind = ColumnDefinition::Kind;
  if constexpr (std::is_same_v<T, QString>) return Kind::Text;
  if constexpr (std::is_same_v<T, bool>) return Kind::Boolean;
  if constexpr (std::is_floating_point_v<T>) return Kind::Real;
  return Kind::Integer;
}

}  // namespace database_detail

// Nothing becomes NULL.
template <typename Value>
QVariant toSql(const std::optional<Value>& value) {
  return value ? QVariant::fromValue(*value) : QVariant();
}

// A column and the member of `Row` that holds its value. A std::optional may be NULL, or is a
// number that the database gives.
template <typename Row>
struct Column : ColumnDefinition {
  template <typename Member>
  Column(const char* name, Member Row::*member, const ColumnTraits& traits = {})
      : ColumnDefinition{
            QLatin1String(name),
            database_detail::kindOf<typename database_detail::Nullable<Member>::Value>(),
            database_detail::Nullable<Member>::value && !traits.autoIncrement, traits} {
    place = member;
    get = [member](const Row& row) -> QVariant {
      if constexpr (database_detail::Nullable<Member>::value) {
        return toSql(row.*member);
      } else {
        return QVariant::fromValue(row.*member);
      }
    };
    set = [member](Row& row, const QVariant& value) {
      using Value = typename database_detail::Nullable<Member>::Value;
      if (value.isValid()) row.*member = value.value<Value>();
    };
    if (traits.hasDefault) defaultValue = get(Row{});
  }

  std::any place;  // The pointer to the member.
  std::function<QVariant(const Row&)> get;
  std::function<void(Row&, const QVariant&)> set;
};

// The one description of a table: its statements and the way between its rows and C++ follow from
// it.
template <typename Row>
class Table : public TableDefinition {
 public:
  Table(const char* name, const QStringList& primaryKey, std::vector<Column<Row>> members,
        const QList<QStringList>& uniqueKeys = {})
      : TableDefinition{QLatin1String(name), primaryKey, uniqueKeys, {}},
        members_(std::move(members)) {
    for (const Column<Row>& column : members_) columns.append(column);
  }

  template <typename Member>
  int columnOf(Member Row::*member) const {
    const auto found = std::find_if(members_.begin(), members_.end(), [&](const auto& column) {
      const auto* known = std::any_cast<Member Row::*>(&column.place);
      return known && *known == member;
    });
    if (found == members_.end()) throw std::logic_error("A member without a column");
    return int(found - members_.begin());
  }

  // In column order.
  QVariantList toValues(const Row& row) const {
    QVariantList values;
    for (const Column<Row>& column : members_) values.append(column.get(row));
    return values;
  }

  Row fromValues(const QVariantList& values) const {
    Row row;
    for (size_t i = 0; i < members_.size(); ++i) {
      if (!values[i].isValid() && !members_[i].nullable) {
        throw std::runtime_error(qPrintable(name + "." + members_[i].name + " is NULL"));
      }
      members_[i].set(row, values[i]);
    }
    return row;
  }

  // "Device(id: A1, name: Desk, ...)", for failed tests.
  QString toText(const Row& row) const {
    QStringList fields;
    for (const Column<Row>& column : members_) {
      fields << column.jsonKey() + QLatin1String(": ") + textOf(column.get(row));
    }
    const QString type = QLatin1String(QMetaType::fromType<Row>().name());
    return QStringLiteral("%1(%2)").arg(type.section(u':', -1), fields.join(QLatin1String(", ")));
  }

  // By the names that its columns have outside the database.
  QJsonObject toJsonMap(const Row& row) const {
    QJsonObject json;
    for (const Column<Row>& column : members_) {
      json[column.jsonKey()] = QJsonValue::fromVariant(column.get(row));
    }
    return json;
  }

 private:
  std::vector<Column<Row>> members_;
};
