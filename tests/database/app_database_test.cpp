/*
 * Exercises the database layer on real files: creating the schema, upgrading old files, rescuing
 * damaged ones, nesting transactions, and writing partial or whole rows. AppDatabase opens its
 * file at the first statement, not when it is constructed, so a test can place a file at the path
 * first and see what opening makes of it. Reopening the TemporaryDatabase stands for the next
 * start of the program, and must come before a test reads or replaces the file's bytes.
 */
#include "app_database.h"

#include <gmock/gmock.h>

#include <QFile>

#include "temporary_database.h"

using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

// A NULL in the column arrives as an empty string, so callers cannot tell the two apart.
QStringList firstColumn(Sqlite& sqlite, const QString& sql) {
  QStringList values;
  for (const QVariantList& row : sqlite.select(sql)) values << row[0].toString();
  return values;
}

// Gives one line per column with name, type, NOT NULL mark and default. The ifnull is needed
// because joining text with NULL in SQLite makes the whole line NULL.
QString columnsOf(Sqlite& sqlite, const QString& table) {
  QStringList columns = firstColumn(sqlite,
                                    "SELECT name || ' ' || type || ' ' || \"notnull\" || ' ' || "
                                    "ifnull(dflt_value, '') FROM pragma_table_info('" +
                                        table + "')");
  columns.sort();  // Added columns stand last.
  return columns.join("\n");
}

// A file that cannot be opened reads as empty, so a missing copy fails a comparison with real
// content.
QByteArray contentOf(const QString& path) {
  QFile file(path);
  return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

// The statements that made the file of each version out of the one before.
void writeOldFile(const QString& path, int version) {
  // Entry i leads from version i to i + 1, so version 3 runs entries 0 to 2. There are eight
  // entries, and version must not exceed that. A schema change needs a new entry at the end. The
  // areas table is taken from the current definition, so a new column there also appears in the
  // old files from version 5 on.
  const QStringList history[] = {
      {"CREATE TABLE scenes (id INTEGER NOT NULL PRIMARY KEY, name TEXT NOT NULL, scene_type TEXT "
       "NOT NULL, brightness REAL NOT NULL, sort_order INTEGER NOT NULL, icon_key TEXT, speed "
       "INTEGER NOT NULL DEFAULT 0, auto_play INTEGER NOT NULL DEFAULT 0, preset_id INTEGER, "
       "color_temperature INTEGER NOT NULL, created_at INTEGER NOT NULL, updated_at INTEGER NOT "
       "NULL)",
       "CREATE TABLE devices (id TEXT NOT NULL PRIMARY KEY, name TEXT NOT NULL, device_icon "
       "INTEGER "
       "NOT NULL, sort_order INTEGER NOT NULL, created_at INTEGER NOT NULL, updated_at INTEGER NOT "
       "NULL)",
       "INSERT INTO devices VALUES ('A1:B2', 'Desk', 3, 1, 10, 20)",
       "INSERT INTO scenes (id, name, scene_type, brightness, sort_order, color_temperature, "
       "created_at, updated_at) VALUES (100, 'Dusk', 'gradient', 0.5, 1, 2700, 10, 20)"},
      {"ALTER TABLE scenes ADD COLUMN active_device_ids TEXT"},
      {"ALTER TABLE devices ADD COLUMN protocol_version INTEGER"},
      {"ALTER TABLE devices ADD COLUMN device_microphone_availability INTEGER NOT NULL DEFAULT 0",
       "ALTER TABLE devices ADD COLUMN phone_microphone_rhythm_availability INTEGER NOT NULL "
       "DEFAULT "
       "0",
       "ALTER TABLE devices ADD COLUMN color_point_count INTEGER NOT NULL DEFAULT 1",
       "ALTER TABLE devices ADD COLUMN device_type INTEGER",
       "ALTER TABLE devices ADD COLUMN supports2_byte_brightness INTEGER NOT NULL DEFAULT 0",
       "ALTER TABLE devices ADD COLUMN power_stats_availability INTEGER NOT NULL DEFAULT 0",
       "ALTER TABLE devices ADD COLUMN light_strip_length_availability INTEGER NOT NULL DEFAULT 0"},
      {db::tableOf<db::Area>().createSql(),
       "ALTER TABLE devices ADD COLUMN area_id TEXT REFERENCES areas (id)"},
      {"CREATE TABLE desktop_rhythm_layout_placements (session_id TEXT NOT NULL, device_id TEXT "
       "NOT "
       "NULL, position_x REAL NOT NULL, position_y REAL NOT NULL, position_z REAL NOT NULL, "
       "mounting_pose TEXT NOT NULL, planar_heading TEXT NOT NULL, is_cable_near INTEGER NOT NULL, "
       "updated_at INTEGER NOT NULL, PRIMARY KEY (session_id, device_id))"},
      {"ALTER TABLE devices ADD COLUMN rhythm_segment_count INTEGER NOT NULL DEFAULT 1"},
      {"ALTER TABLE desktop_rhythm_layout_placements ADD COLUMN channel_locations_json TEXT NOT "
       "NULL DEFAULT '[]'"},
  };
  Sqlite sqlite(path);
  for (int step = 0; step < version; ++step) {
    for (const QString& sql : history[step]) sqlite.execute(sql);
  }
  // Without this the file would carry 0, the number of a new database, whatever tables it holds.
  sqlite.execute(QString("PRAGMA user_version = %1").arg(version));
}

TEST(AppDatabase, CreatesItsTablesAtTheFirstStatement) {
  TemporaryDatabase database;
  EXPECT_FALSE(QFile::exists(database.file()));
  Sqlite& sqlite = database->sqlite();
  EXPECT_EQ(sqlite.select("PRAGMA user_version")[0][0], 8);
  // Names beginning with sqlite_ belong to SQLite itself, such as the sequence table that
  // AUTOINCREMENT brings. The rowid gives the order of creation, in which areas stands before
  // devices and scenes before scene_colors, so that a table follows the one it refers to.
  EXPECT_EQ(firstColumn(sqlite,
                        "SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT "
                        "LIKE 'sqlite_%' ORDER BY rowid"),
            QStringList({"areas", "scenes", "scene_colors", "devices", "program_schedules",
                         "effect_presets", "desktop_rhythm_layout_placements"}));
  // Compared as a whole, because column order, NULL marks and the UNIQUE pair all become part of
  // the stored schema.
  EXPECT_EQ(db::tableOf<db::SceneColor>().createSql(),
            R"(CREATE TABLE IF NOT EXISTS "scene_colors" ("id" INTEGER NOT NULL )"
            R"(PRIMARY KEY AUTOINCREMENT, "scene_id" INTEGER NOT NULL REFERENCES scenes (id), )"
            R"("position" INTEGER NOT NULL, "display_order" INTEGER NULL, "cie_x" REAL NOT NULL, )"
            R"("cie_y" REAL NOT NULL, "rgb_value" INTEGER NOT NULL, "normalized_x" REAL NOT NULL, )"
            R"("normalized_y" REAL NOT NULL, UNIQUE ("scene_id", "position"));)");
  EXPECT_THAT(db::tableOf<db::Area>().createSql().toStdString(),
              HasSubstr(R"("brightness" REAL NOT NULL DEFAULT 1.0, "selected_palette_id" TEXT NOT )"
                        R"(NULL DEFAULT 'preset_sunset',)"));
  EXPECT_THAT(db::tableOf<db::Device>().createSql().toStdString(),
              HasSubstr(R"("supports2_byte_brightness" INTEGER NOT NULL DEFAULT 0 CHECK )"
                        R"(("supports2_byte_brightness" IN (0, 1)),)"));
}

TEST(AppDatabase, BringsEveryEarlierFileUpToDateAndKeepsItsRows) {
  // Serves as the pattern: a new database whose columns each upgraded file must match.
  TemporaryDatabase fresh;
  for (int version = 1; version <= 8; ++version) {  // The last one needs no change.
    SCOPED_TRACE(version);
    TemporaryDatabase old;
    writeOldFile(old.file(), version);
    // This first statement opens the old file and so runs the upgrade.
    const QList<db::Device> devices = old->select<db::Device>();
    ASSERT_EQ(devices.size(), 1);
    // Fields not named here take the defaults of the struct, so those must agree with the defaults
    // that the ALTER statements give to existing rows, such as 1 for colorPointCount.
    EXPECT_EQ(devices[0], (db::Device{.id = "A1:B2",
                                      .name = "Desk",
                                      .deviceIcon = 3,
                                      .sortOrder = 1,
                                      .createdAt = 10,
                                      .updatedAt = 20}));
    EXPECT_EQ(old->select<db::Scene>()[0].name, "Dusk");
    for (const char* table : {"areas", "scenes", "devices", "desktop_rhythm_layout_placements"}) {
      EXPECT_EQ(columnsOf(old->sqlite(), table), columnsOf(fresh->sqlite(), table)) << table;
    }
    EXPECT_EQ(old->sqlite().select("PRAGMA user_version")[0][0], 8);
  }
}

TEST(AppDatabase, KeepsTheTablesOfALaterVersion) {
  TemporaryDatabase database;
  // Imitates a file written by a later version, with a column and a version number unknown here.
  // The column must survive, while the number goes back to 8.
  database->sqlite().execute("ALTER TABLE areas ADD COLUMN floor INTEGER");
  database->sqlite().execute("PRAGMA user_version = 9");
  database.reopen();
  EXPECT_THAT(columnsOf(database->sqlite(), "areas").toStdString(), HasSubstr("floor"));
  EXPECT_EQ(database->sqlite().select("PRAGMA user_version")[0][0], 8);
}

TEST(AppDatabase, RefusesReferencesToWhatIsNotThere) {
  TemporaryDatabase database;
  // SQLite checks foreign keys only on connections that ask for it, so this also proves that
  // opening the database switches the check on.
  EXPECT_THAT([&] { database->insert(db::Device{.id = "a", .name = "", .areaId = "cellar"}); },
              ThrowsMessage<SqliteError>(HasSubstr("FOREIGN KEY")));
  EXPECT_THAT([&] { database->insert(db::SceneColor{.sceneId = 5}); },
              ThrowsMessage<SqliteError>(HasSubstr("FOREIGN KEY")));
}

TEST(AppDatabase, KeepsADamagedFileAsideAndWhatCanBeReadOfIt) {
  TemporaryDatabase healthy;
  // Enough rows to spread over many pages, so that damage in one place leaves rows elsewhere to be
  // rescued.
  constexpr int count = 600;
  for (int i = 0; i < count; ++i) {
    const QString id = QString::number(i);
    // The room goes in first, since the light refers to it.
    healthy->insert(db::Area{.id = id, .name = QString(100, 'x')});
    healthy->insert(db::Device{.id = id, .name = "Lamp " + id, .areaId = id});
  }
  // Closes the connection so that the bytes read next are the complete file.
  healthy.reopen();
  const QByteArray whole = contentOf(healthy.file());
  const auto overwritten = [&](int from, int length) {
    // Replaces bytes one for one, so the pages behind the damage keep their offsets.
    return QByteArray(whole).replace(from, length, QByteArray(length, '?'));
  };
  // Bytes 0 to 99 are SQLite's file header. The bounds are deliberately loose: of 600 lights at
  // least 300 must survive the cut and 450 the hole, and where nothing can be demanded the bound
  // is 0.
  const struct {
    const char* what;
    QByteArray content;
    int least;  // Lights that are still there.
  } cases[] = {
      {"no database at all", QByteArray("once upon a time ").repeated(100), 0},
      {"its head is lost", overwritten(0, 100), 0},
      {"cut off", whole.left(whole.size() * 3 / 4), count / 2},
      {"a hole in the middle", overwritten(int(whole.size() / 2), 8192), count * 3 / 4},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    TemporaryDatabase database;
    // The second round damages the rescued file at the same path again. The name ".broken" is
    // taken by then, so the new copy must go to ".broken2" and not replace the first.
    for (const char* aside : {".broken", ".broken2"}) {
      QFile file(database.file());
      ASSERT_TRUE(file.open(QIODevice::WriteOnly));
      file.write(c.content);
      file.close();
      const QList<db::Device> lights = database->select<db::Device>();
      EXPECT_GE(lights.size(), c.least);
      // Fewer rows may come back, but none with mixed-up content.
      for (const db::Device& light : lights) EXPECT_EQ(light.name, "Lamp " + light.id);
      EXPECT_EQ(contentOf(database.file() + aside), c.content);

      database->insert(db::Area{.id = "new", .name = "Attic"});
      // A rescued light may have pointed to a room that was lost; no such dangling reference may
      // remain.
      EXPECT_TRUE(database->sqlite().select("PRAGMA foreign_key_check").isEmpty());
      database.reopen();
      // The rescued file must open as a sound one, without losing anything more.
      EXPECT_EQ(database->select<db::Device>(), lights) << "after the next start";
      // Lets go of the file before the next round overwrites it.
      database.reopen();
    }
  }
}

TEST(AppDatabase, TriesAgainWhenTheFileCouldNotBeOpened) {
  QTemporaryDir folder;
  const QString inTheWay = folder.filePath("data");
  // A plain file stands where the database needs a folder, so opening has to fail.
  ASSERT_TRUE(QFile(inTheWay).open(QIODevice::WriteOnly));
  AppDatabase database([&] { return inTheWay + "/vantrel_app.db"; });
  EXPECT_THAT([&] { database.sqlite(); },
              ThrowsMessage<SqliteError>(HasSubstr("unable to open database file")));
  QFile::remove(inTheWay);
  // The failure must not be remembered. With the plain file gone there is no folder "data" either,
  // so opening also has to create it.
  EXPECT_NO_THROW(database.sqlite());
}

TEST(Transaction, UndoesEverythingUnlessItIsCommitted) {
  TemporaryDatabase database;
  const auto names = [&] { return firstColumn(database->sqlite(), "SELECT name FROM areas"); };
  try {
    Transaction outer(database->sqlite());
    {
      Transaction inner(database->sqlite());
      database->insert(db::Area{.id = "a", .name = "committed within"});
      // A commit within another transaction is only provisional: the row is visible at once, but
      // still falls with the outer one.
      inner.commit();
    }
    EXPECT_EQ(names().size(), 1);
    // The id "a" is taken, so this throws before the outer commit is reached. Unwinding then
    // destroys the outer transaction, which takes back the inner row as well.
    database->insert(db::Area{.id = "a", .name = "taken"});
    outer.commit();
  } catch (const SqliteError&) {
  }
  EXPECT_EQ(names(), QStringList());

  Transaction outer(database->sqlite());
  database->insert(db::Area{.id = "a", .name = "stays"});
  {
    // Leaving the block without a commit undoes only "b"; the outer transaction stays usable and
    // keeps "a".
    Transaction inner(database->sqlite());
    database->insert(db::Area{.id = "b", .name = "goes"});
  }
  outer.commit();
  EXPECT_EQ(names(), QStringList({"stays"}));
}

TEST(Companion, WritesWhatItHoldsAndLeavesTheRest) {
  TemporaryDatabase database;
  const auto rowOf = [&](const char* id) {
    // value(0) gives a default row when nothing matches, so a missing row shows up as a failed
    // comparison, not as a crash.
    return database->select<db::Device>(QStringLiteral("WHERE id = ?"), {id}).value(0);
  };
  database->insert(DevicesCompanion()
                       .with(&db::Device::id, "a")
                       .with(&db::Device::name, "Desk")
                       .with(&db::Device::deviceIcon, 3)
                       .with(&db::Device::sortOrder, 1)
                       .with(&db::Device::deviceType, 1)
                       .with(&db::Device::createdAt, 10)
                       .with(&db::Device::updatedAt, 10));
  EXPECT_EQ(rowOf("a").colorPointCount, 1) << "the table's own default";
  // Setting a field to nullopt writes NULL, whereas a field never set, such as deviceIcon, is left
  // out of the statement and keeps its 3.
  const auto changes = DevicesCompanion()
                           .with(&db::Device::name, "Shelf")
                           .with(&db::Device::deviceType, std::nullopt);
  EXPECT_EQ(database->update(changes, QStringLiteral("WHERE id = ?"), {"a"}), 1);
  EXPECT_EQ(rowOf("a").name, "Shelf");
  EXPECT_EQ(rowOf("a").deviceType, std::nullopt);
  EXPECT_EQ(rowOf("a").deviceIcon, 3);
  // An UPDATE without columns would not be valid SQL, so an empty companion changes no rows and
  // reports 0.
  EXPECT_EQ(database->update(DevicesCompanion(), QStringLiteral("WHERE id = ?"), {"a"}), 0);

  try {
    // Both missing columns are reported in one error, and createdAt, which was given, is listed
    // among the values instead.
    database->insert(AreasCompanion().with(&db::Area::id, "attic").with(&db::Area::createdAt, 1));
    FAIL() << "it has no name";
  } catch (const InvalidRowDataError& error) {
    EXPECT_STREQ(error.what(),
                 "Sorry, areas(id: attic, createdAt: 1) cannot be used for that because: \n"
                 "• name: This value was required, but isn't present\n"
                 "• updatedAt: This value was required, but isn't present\n");
  }
  EXPECT_TRUE(database->select<db::Area>().isEmpty());
}

TEST(Table, WritesARowForOthers) {
  // 0xffff0000 is 4294901760, too large for a signed 32-bit integer, so it must travel through
  // JSON and text as a wider number.
  const db::SceneColor color{.sceneId = 5, .cieX = 0.5, .rgbValue = 0xffff0000};
  const Table<db::SceneColor>& table = db::tableOf<db::SceneColor>();
  const QJsonObject json = table.toJsonMap(color);
  EXPECT_EQ(json["rgbValue"].toInteger(), 0xffff0000);
  EXPECT_EQ(json["cieX"], 0.5);
  // An empty field is written as an explicit null; leaving the key out would fail here.
  EXPECT_TRUE(json.contains("displayOrder") && json["displayOrder"].isNull());
  EXPECT_EQ(table.toText(color).toStdString(),
            "SceneColor(id: null, sceneId: 5, position: 0, displayOrder: null, cieX: 0.5, "
            "cieY: 0.0, rgbValue: 4294901760, normalizedX: 0.0, normalizedY: 0.0)");
}

}  // namespace
