#include "scene_library_repository.h"

#include <gmock/gmock.h>

#include <QFile>
#include <QImage>
#include <QJsonDocument>
#include <QTemporaryDir>
#include <QTest>

#include "built_in_scenes.h"
#include "color_bridge.h"
#include "preset_scenes.h"
#include "scene_library_json.h"
#include "scene_library_offer.h"
#include "translation_store.h"

using testing::ElementsAre;

namespace {

QJsonArray jsonOf(const char* text) { return QJsonDocument::fromJson(text).array(); }

const QJsonArray seasons = jsonOf(R"([
  {"group_id": "seasons", "group_name": "Seasons", "sort_order": 1, "scenes": [
    {"scene_id": "s2", "scene_name": "Autumn", "sort_order": 2, "brightness": 0.5,
     "color_temperature": 400, "colors": [[0.6, 0.35], [0.5, 0.4]]},
    {"scene_id": "s1", "scene_name": "Spring", "sort_order": 1, "auto_play": true,
     "colors": [[0.7, 0.3], [0.3], ["a", 0.2], [0.31, 0.32, 99]],
     "copyright": {"author": "Ada"}}]}])");

class SceneLibraryTest : public testing::Test {
 protected:
  SceneLibraryTest() {
    initTranslations();
    translationStore().setLocale({"en", "GB"});
  }

  // The program from one start to the next.
  struct Run {
    explicit Run(SceneLibraryTest& test)
        : server(
              test.clock_, [&test] { return test.address_; }, test.colorPointFromXy_),
          library({.clock = test.clock_,
                   .server = server,
                   .colorPointFromXy = test.colorPointFromXy_,
                   .presetScenes =
                       [&test] {
                         return presetLibraryScenes([&test](const QColor& color) {
                           return test.colors_.mapper.colorToColorPoint(color);
                         });
                       },
                   .cacheFile =
                       [&test] {
                         if (test.isFolderGone_) throw std::runtime_error("Cannot create it");
                         return test.cacheFile_;
                       }}) {}

    SceneLibrarySnapshot refresh() {
      const QFuture<SceneLibrarySnapshot> newest = library.refresh();
      EXPECT_TRUE(QTest::qWaitFor([&] { return newest.isFinished(); }, 60'000));
      return newest.result();
    }

    SceneLibraryApiClient server;
    SceneLibraryRepository library;
  };

  static QStringList idsOf(const SceneLibrarySnapshot& snapshot) {
    QStringList ids;
    for (const SceneGroup& group : snapshot.groups) ids << group.groupId;
    return ids;
  }
  QByteArray cache() const {
    QFile file(cacheFile_);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
  }
  void setCache(const QByteArray& text) {
    QFile file(cacheFile_);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(text);
  }

  SystemClock clock_;
  ColorBridge colors_;
  const ColorPointFromXy colorPointFromXy_ = [this](XyPoint xy) {
    return colors_.mapper.pickedColorFromXy(xy);
  };
  QTemporaryDir folder_;
  const QString cacheFile_ = folder_.filePath("library.json");
  bool isFolderGone_ = false;  // It was on another computer.
  VendorServer vendor_;
  QUrl address_{vendor_.url() + "/api/v1/scenes/groups"};
};

const QStringList ownGroups{"default", "extreme", "cultural", "dark", "natural"};

TEST_F(SceneLibraryTest, WhatShipsIsComplete) {
  int count = 0;
  for (const SceneGroup& group : builtInSceneGroups(colorPointFromXy_)) {
    for (const LibraryScene& scene : group.scenes) {
      ++count;
      EXPECT_EQ(scene.colors.size(), 5) << qPrintable(scene.name);
      EXPECT_EQ(scene.category, group.groupId) << qPrintable(scene.name);
      EXPECT_TRUE(kelvinForSceneName(scene.name) != 4000 || scene.name == "Phantom")
          << qPrintable(scene.name);
      const QImage picture(":/qt/qml/Vantrel/scene_ui/kit/images/" + scene.localImageName);
      EXPECT_EQ(picture.size(), QSize(800, 660)) << qPrintable(scene.name);
    }
  }
  EXPECT_EQ(count, 84);
}

TEST_F(SceneLibraryTest, ReadsWhatTheServerSends) {
  const QList<SceneGroup> groups = parseRemoteSceneGroups({{"groups", seasons}}, colorPointFromXy_);
  ASSERT_EQ(groups.size(), 1);
  ASSERT_EQ(groups[0].scenes.size(), 2);
  const LibraryScene& spring = groups[0].scenes[0];
  EXPECT_EQ(spring.name, "Spring");
  EXPECT_EQ(spring.author, "Ada");
  EXPECT_EQ(spring.colorTemperature(), 4000);
  ASSERT_EQ(spring.colors.size(), 2);
  EXPECT_EQ(spring.colors[0].xy(), (XyPoint{0.6915, 0.3038})) << "no light shows (0.7, 0.3)";
  EXPECT_EQ(groups[0].scenes[1].colorTemperature(), 2500) << "told in mired";

  const std::pair<const char*, int> answers[] = {
      {R"([])", 0},
      {R"([7, {"scenes": 7}, {"scenes": []}])", 0},
      {R"([{"scenes": [7, {"colors": 7}, {"colors": []}, {"colors": [[0.3]]}]}])", 0},
      {R"([{"group_id": "b", "sort_order": 2, "scenes": [{"colors": [[0.3, 0.3]]}]},
           {"group_id": "a", "sort_order": 1, "scenes": [{"colors": [[0.3, 0.3]]}]}])",
       2}};
  for (const auto& [json, count] : answers) {
    const auto found = parseRemoteSceneGroups({{"groups", jsonOf(json)}}, colorPointFromXy_);
    EXPECT_EQ(found.size(), count) << json;
    if (count > 0) {
      EXPECT_EQ(found[0].groupId, "a");
    }
  }
  const auto odd = jsonOf(R"([{"scenes": [{"colors": [[0.3, 0.3]], "brightness": "high"}]}])");
  EXPECT_THROW(parseRemoteSceneGroups({{"groups", odd}}, colorPointFromXy_), std::invalid_argument);
}

TEST_F(SceneLibraryTest, AsksForWhatIsNewOnly) {
  offerSceneLibrary(vendor_, "v1", seasons);
  const SceneLibrarySnapshot first = Run(*this).refresh();
  EXPECT_EQ(first.source, SceneLibrarySource::Remote);
  const WebServer::Request asked = vendor_.requests().last();
  EXPECT_EQ(asked.query.queryItemValue("lang"), "en-GB");
  EXPECT_EQ(asked.headers.value("accept"), "application/json");
  EXPECT_FALSE(asked.headers.contains("if-none-match"));
  const QByteArray written = cache();

  Run second(*this);
  EXPECT_EQ(second.library.loadSnapshot().groups, first.groups) << "without the network";
  EXPECT_EQ(second.refresh().groups, first.groups);
  EXPECT_EQ(vendor_.requests().last().headers.value("if-none-match"), "v1");
  EXPECT_EQ(cache(), written);

  offerSceneLibrary(vendor_, "v2", jsonOf(R"([{"scenes": [{"colors": [[0.3, 0.3]]}]}])"));
  EXPECT_EQ(second.refresh().version, "v2");
  EXPECT_NE(cache(), written);
}

TEST_F(SceneLibraryTest, ThereIsAlwaysALibrary) {
  // Good scenes, but no library has so many.
  const auto groupsOf = [](int scenes, int colors) {
    const QByteArray scene =
        R"({"colors": [)" + QByteArray("[0.3, 0.3],").repeated(colors).chopped(1) + "]},";
    return R"({"groups": [{"group_id": "many", "scenes": [)" + scene.repeated(scenes).chopped(1) +
           "]}]}";
  };
  const auto answerOf = [&](int scenes, int colors) {
    return WebServer::Reply{.body = R"({"code": 1, "data": )" + groupsOf(scenes, colors) + '}'};
  };
  offerSceneLibrary(vendor_, "v1", seasons);
  Run(*this).refresh();
  const QByteArray good = cache();
  const auto answerWith = [this](const WebServer::Reply& reply) {
    vendor_.answer("/api/v1/scenes/groups", [reply](const auto&) { return reply; });
  };
  const struct {
    const char* what;
    QByteArray cache;
    WebServer::Reply answer;
    QStringList groups;
  } cases[] = {
      {"the server fails", good, {.status = 500}, {"seasons"}},
      {"its answer is no library", good, {.body = "<html>"}, {"seasons"}},
      {"it refuses", good, {.body = R"({"code": 7, "message": "no"})"}, {"seasons"}},
      {"it hangs up", good, {.manner = WebServer::Reply::Manner::HangsUp}, {"seasons"}},
      {"half a file", good.left(good.size() / 2), {.status = 500}, ownGroups},
      {"an empty file", {}, {.status = 500}, ownGroups},
      {"another file", R"({"groups": [{"scenes": [{"name": 7}]}]})", {.status = 500}, ownGroups},
      {"nothing new of what is lost", "{}", {.status = 304}, ownGroups},
      {"thousands of scenes", good, answerOf(5001, 1), {"seasons"}},
      {"thousands of colours", good, answerOf(1, 50'001), {"seasons"}},
      {"thousands in the file", groupsOf(5001, 1), {.status = 500}, ownGroups},
  };
  for (const auto& c : cases) {
    setCache(c.cache);
    answerWith(c.answer);
    Run run(*this);
    EXPECT_EQ(idsOf(run.library.loadSnapshot()), c.groups) << c.what;
    EXPECT_EQ(idsOf(run.refresh()), c.groups) << c.what;
    EXPECT_EQ(cache(), c.cache) << c.what;
  }
  offerSceneLibrary(vendor_, "v2", seasons);
  isFolderGone_ = true;
  Run run(*this);
  EXPECT_EQ(idsOf(run.library.loadSnapshot()), ownGroups);
  EXPECT_EQ(idsOf(run.refresh()), QStringList("seasons"));
  address_.clear();
  EXPECT_EQ(idsOf(Run(*this).refresh()), ownGroups) << "there is no server";
}

TEST_F(SceneLibraryTest, TheNewestAnswerCounts) {
  int asked = 0;
  vendor_.answer("/api/v1/scenes/groups", [&](const auto&) -> WebServer::Reply {
    return {.body = QByteArray(R"({"code": 1, "data": {"version": "v)") +
                    QByteArray::number(++asked) +
                    R"(", "groups": [{"scenes": [{"colors": [[0.3, 0.3]]}]}]}})"};
  });
  Run run(*this);
  const QFuture<SceneLibrarySnapshot> first = run.library.refresh();
  const SceneLibrarySnapshot newest = run.refresh();
  ASSERT_TRUE(QTest::qWaitFor([&] { return first.isFinished(); }, 60'000));
  EXPECT_EQ(first.result().version, newest.version);
  EXPECT_EQ(run.library.loadSnapshot().version, newest.version);
}

}  // namespace
