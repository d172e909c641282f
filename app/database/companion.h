#pragma once

#include <map>

#include "rows.h"

// Some columns of a row, for a statement that leaves the others alone:
//   DevicesCompanion().with(&db::Device::sortOrder, 3).with(&db::Device::updatedAt, now)
template <typename Row>
class Companion {
 public:
  Companion() = default;
  // All columns but those that the database numbers by itself.
  explicit Companion(const Row& row) {
    const Table<Row>& table = db::tableOf<Row>();
    const QVariantList values = table.toValues(row);
    for (int i = 0; i < values.size(); ++i) {
      if (values[i].isValid() || table.columns[i].nullable) values_[i] = values[i];
    }
  }

  template <typename Member>
  Companion& with(Member Row::*member, const std::type_identity_t<Member>& value) {
    Row row;
    row.*member = value;
    const Table<Row>& table = db::tableOf<Row>();
    const int column = table.columnOf(member);
    values_[column] = table.toValues(row)[column];
    return *this;
  }

  template <typename Member>
  Companion& without(Member Row::*member) {
    values_.erase(db::tableOf<Row>().columnOf(member));
    return *this;
  }

  // By the place of their column.
  const std::map<int, QVariant>& values() const { return values_; }

 private:
  std::map<int, QVariant> values_;
};

using AreasCompanion = Companion<db::Area>;
using ScenesCompanion = Companion<db::Scene>;
using SceneColorsCompanion = Companion<db::SceneColor>;
using DevicesCompanion = Companion<db::Device>;
using ProgramSchedulesCompanion = Companion<db::ProgramSchedule>;
using EffectPresetsCompanion = Companion<db::EffectPreset>;
using DesktopRhythmLayoutPlacementsCompanion = Companion<db::DesktopRhythmLayoutPlacement>;

// A row that lacks what its table asks for. Nothing was written.
class InvalidRowDataError : public std::runtime_error {
 public:
  InvalidRowDataError(const QString& row, const QStringList& failures);
};

// What is wrong with the values, a line for each column: "name: …". An update may leave out columns
// that an insert needs.
QStringList verifyRowValues(const TableDefinition& table, const std::map<int, QVariant>& values,
                            bool forInsert);
