#include "scene_manager.h"

#include <gtest/gtest.h>

#include <QBuffer>
#include <QCoreApplication>
#include <QImage>
#include <QJsonDocument>
#include <QJsonObject>
#include <QProcess>
#include <QThread>

#include "temporary_database.h"

namespace {

QByteArray pictureOf(const QColor& color, QSize size = {8, 8}) {
  QImage image(size, QImage::Format_RGB32);
  image.fill(color);
  QBuffer png;
  image.save(&png, "PNG");
  return png.data();
}

SceneModel sceneOf(const QString& name, int colors = 5) {
  SceneModel scene{.name = name, .colorTemperature = 2681, .brightness = 0.65, .speed = 9};
  for (int i = 0; i < colors; ++i) {
    scene.colors << SceneColorPoint{0.1 * i, 0.3, qRgb(40 * i, 0, 0), 0.5, -0.5};
  }
  return scene;
}

class SceneManagerTest : public testing::Test {
 protected:
  // The program from one start to the next.
  std::unique_ptr<SceneManager> start() {
    database_.reopen();
    auto scenes = std::make_unique<SceneManager>(*database_, thumbnails_, clock_);
    scenes->initialize();
    return scenes;
  }
  // What is shown of a scene: the colour of its picture.
  static QString shown(const SceneManager& scenes, const SceneModel& scene) {
    return QImage(scenes.pictureOf(scene).toLocalFile()).pixelColor(0, 0).name();
  }
  static QStringList namesOf(const SceneManager& scenes) {
    QStringList names;
    for (const SceneModel& scene : scenes.scenes()) names << scene.name;
    return names;
  }

  TemporaryDatabase database_;
  SteppedClock clock_;
  QTemporaryDir folder_;
  SceneThumbnailCache thumbnails_{[this] { return QDir(folder_.path()); }};
};

TEST_F(SceneManagerTest, KeepsASceneAsItWasSaved) {
  SceneModel wanted = sceneOf("  Adrift ");
  wanted.activeDeviceIds = {"a", "b"};
  wanted.slotOrder = {3, 1, 2, 5, 4};
  const SceneModel saved = start()->createCustomScene(wanted);
  EXPECT_EQ(saved.name, "Adrift");
  EXPECT_EQ(saved.id, 100);
  EXPECT_EQ(saved.sortOrder, 1);
  EXPECT_EQ(saved.iconKey, "100");
  EXPECT_EQ(saved.sceneType, SceneType::Gradient);
  EXPECT_EQ(start()->scenes(), SceneList({saved}));
}

TEST_F(SceneManagerTest, CompletesWhatLightsWouldNotUnderstand) {
  const struct {
    const char* what;
    int colors;
    std::optional<int> presetId;
    SceneType type;
    int keptColors;
  } cases[] = {
      {"one colour is a gradient of five copies", 1, {}, SceneType::Gradient, 5},
      {"two are filled up", 2, {}, SceneType::Gradient, 5},
      {"more than five are too many", 7, {}, SceneType::Gradient, 5},
      {"a program of the lights stays one", 1, 6, SceneType::Preset, 1},
      {"no program has several colours", 3, 6, SceneType::Gradient, 5},
  };
  const auto scenes = start();
  for (const auto& c : cases) {
    SceneModel wanted = sceneOf(c.what, c.colors);
    wanted.presetId = c.presetId;
    const SceneModel saved = scenes->createCustomScene(wanted);
    EXPECT_EQ(saved.sceneType, c.type) << c.what;
    ASSERT_EQ(saved.colors.size(), c.keptColors) << c.what;
    EXPECT_EQ(saved.colors.last(), wanted.colors[std::min(c.keptColors, c.colors) - 1]) << c.what;
  }
  for (const auto& spoil : std::initializer_list<void (*)(SceneModel&)>{
           [](SceneModel& scene) { scene.name = "  "; },
           [](SceneModel& scene) { scene.colors.clear(); },
           [](SceneModel& scene) { scene.brightness = 0.00009; },
           [](SceneModel& scene) { scene.brightness = std::nan(""); },
           [](SceneModel& scene) { scene.speed = 13; }}) {
    SceneModel wanted = sceneOf("Spoilt");
    spoil(wanted);
    EXPECT_THROW(scenes->createCustomScene(wanted), std::invalid_argument);
  }
  EXPECT_EQ(start()->scenes().size(), std::size(cases));
}

TEST_F(SceneManagerTest, LeavesARowAloneThatNobodyUnderstands) {
  auto scenes = start();
  for (const char* name : {"One", "Two", "Odd"}) scenes->createCustomScene(sceneOf(name));
  database_->sqlite().execute("UPDATE scenes SET scene_type = 'x' WHERE name = 'Odd'");
  database_->sqlite().execute("UPDATE scenes SET active_device_ids = '[' WHERE name = 'Two'");
  scenes = start();
  EXPECT_EQ(namesOf(*scenes), QStringList({"One", "Two"}));
  EXPECT_EQ(scenes->createCustomScene(sceneOf("Next")).id, 103);
  EXPECT_EQ(database_->select<db::Scene>("WHERE name = 'Odd'").size(), 1);
}

TEST_F(SceneManagerTest, ChangesNothingThatCanNotBeWritten) {
  auto scenes = start();
  for (const char* name : {"One", "Two", "Three"}) scenes->createCustomScene(sceneOf(name));
  const SceneList before = scenes->scenes();
  SceneModel renamed = before[0];
  renamed.name = "Other";
  const std::pair<const char*, std::function<void()>> changes[] = {
      {"INSERT", [&] { scenes->createCustomScene(sceneOf("Four")); }},
      {"UPDATE", [&] { scenes->updateScene(renamed); }},
      {"UPDATE",
       [&] {
         scenes->reorderScenes({102, 100, 101});
       }},
      {"DELETE", [&] {
         scenes->deleteScenes({100, 101});
       }}};
  using namespace std::string_literals;
  for (const auto& [event, change] : changes) {  // Of two that are deleted, the second fails.
    database_->sqlite().execute(QStringLiteral("CREATE TRIGGER full BEFORE %1 ON scenes WHEN "
                                               "(SELECT count(*) FROM scenes) %2 BEGIN SELECT "
                                               "RAISE(ABORT, 'disk full'); END")
                                    .arg(event, event == "DELETE"s ? "= 2" : "> 2"));
    EXPECT_THROW(change(), SqliteError) << event;
    EXPECT_EQ(scenes->scenes(), before) << event;
    database_->sqlite().execute("DROP TRIGGER full");
  }
  scenes = start();
  EXPECT_EQ(scenes->scenes(), before);

  scenes->reorderScenes({102, 100, 101});
  scenes->deleteScene(100);
  EXPECT_EQ(namesOf(*start()), QStringList({"Three", "Two"}));
}

TEST_F(SceneManagerTest, EveryPictureBelongsToItsScene) {
  const auto scenes = start();
  SceneModel red = scenes->createCustomScene(sceneOf("Red"), pictureOf(Qt::red));
  const SceneModel copy = scenes->saveSceneAs(red, "Red 2");
  const QUrl address = scenes->pictureOf(red);
  red = scenes->updateScene(red);
  EXPECT_EQ(shown(*scenes, red), "#ff0000") << "without a new one it keeps the old one";
  QThread::msleep(2);  // A file knows its time to the millisecond.
  scenes->updateScene(red, pictureOf(Qt::blue));
  EXPECT_EQ(shown(*scenes, red), "#0000ff");
  EXPECT_NE(scenes->pictureOf(red), address) << "or QML would show the old one";
  EXPECT_EQ(shown(*scenes, copy), "#ff0000");

  scenes->deleteScene(copy.id);
  scenes->deleteScene(red.id);
  thumbnails_.prepare("100", pictureOf(Qt::green), 7);
  thumbnails_.finishSaving({{"100", 7}});  // As if it had outlived its scene.
  const SceneModel next = scenes->createCustomScene(sceneOf("Next"));
  EXPECT_EQ(next.id, 100);
  EXPECT_EQ(scenes->pictureOf(next), QUrl());
}

TEST_F(SceneManagerTest, SurvivesItsSuddenEnd) {
  QSet<QStringList> seen;
  for (int kill = 0; kill < 12; ++kill) {
    QProcess user;
    user.start(QCoreApplication::applicationDirPath() + "/restless_scenes",
               {database_.file(), folder_.path()});
    while (!user.readAllStandardOutput().contains("busy")) ASSERT_TRUE(user.waitForReadyRead());
    QThread::usleep(1000 + 1700 * kill);
    user.kill();
    ASSERT_TRUE(user.waitForFinished());
    ASSERT_EQ(user.exitStatus(), QProcess::CrashExit);

    const auto scenes = start();
    int last = 0;
    for (const SceneModel& scene : scenes->scenes()) {
      EXPECT_EQ(scene.colors.size(), 5);
      EXPECT_GT(scene.sortOrder, std::exchange(last, scene.sortOrder));
      EXPECT_EQ(shown(*scenes, scene), scene.name);
    }
    EXPECT_GE(scenes->scenes().size(), 4);
    seen << namesOf(*scenes);
  }
  EXPECT_GT(seen.size(), 3) << "it did nothing";
}

TEST(SquareThumbnail, IsTheMiddleOfAPicture) {
  QImage photo(300, 200, QImage::Format_RGB32);
  photo.fill(Qt::red);
  for (int x = 50; x < 250; ++x) {
    for (int y = 0; y < 200; ++y) photo.setPixelColor(x, y, Qt::green);
  }
  QBuffer file;
  photo.save(&file, "PNG");
  const QImage thumbnail = QImage::fromData(makeSquareThumbnail(file.data(), 200));
  EXPECT_EQ(thumbnail.size(), QSize(200, 200));
  for (const QPoint corner : {QPoint(1, 1), QPoint(198, 198)}) {
    EXPECT_EQ(thumbnail.pixelColor(corner), QColor(Qt::green));
  }
  const QByteArray drawing =
      "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 8 8'>"
      "<path d='M0 0h4v8H0z' fill='#f00'/><path d='M4 0h4v8H4z' fill='#00f'/></svg>";
  const QImage sharp = QImage::fromData(makeSquareThumbnail(drawing, 200));
  EXPECT_EQ(sharp.pixelColor(98, 100), QColor(Qt::red)) << "not an enlarged drawing of 8 pixels";
  EXPECT_THROW(makeSquareThumbnail("no picture", 200), std::runtime_error);
}

// Programs that save space write only the number of each colour.
TEST(SquareThumbnail, HasTheColorsOfAPictureWithFewOfThem) {
  for (const QImage::Format format : {QImage::Format_Mono, QImage::Format_Indexed8}) {
    QImage picture(500, 500, format);
    picture.setColorTable({qRgb(0, 140, 255), qRgb(255, 0, 0)});
    picture.fill(0);
    for (int y = 0; y < 500; ++y) {
      for (int x = 0; x < 250; ++x) picture.setPixel(x, y, 1);
    }
    QBuffer file;
    picture.save(&file, "PNG");
    const QImage thumbnail = QImage::fromData(makeSquareThumbnail(file.data(), 200));
    for (int y = 5; y < 200; y += 10) {
      for (int x = 5; x < 200; x += 10) {
        if (x == 95) continue;  // Where they meet.
        ASSERT_EQ(thumbnail.pixelColor(x, y).name(), x < 100 ? "#ff0000" : "#008cff") << format;
      }
    }
  }
}

}  // namespace
