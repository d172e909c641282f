/*
 * Drives the controller of the scene library page against a simulated home with one colour bulb:
 * what the library lists, what keeping a scene writes to database and folder, and what the lamp
 * shows once a preview has ended. The fixture's container makes the controller on demand and can
 * drop it again, which is how a test leaves the page. The lamp moves on when a test advances the
 * home's clock, whereas saved pictures come from the global thread pool and through the real event
 * loop.
 */
#include "scene_pod_controller.h"

#include <gmock/gmock.h>

#include <QImage>
#include <QSemaphore>
#include <QThreadPool>

#include "../../scenes/scenes_at_home.h"
#include "built_in_scenes.h"
#include "preset_scenes.h"
#include "translation_store.h"

using namespace std::chrono_literals;

namespace {

class ScenePodTest : public testing::Test {
 protected:
  ScenePodTest() {
    initTranslations();
    translationStore().setLocale({"en", {}});
    openPage();
  }

  void openPage() {
    // The lambda runs when page() first asks for the controller, so openPage() is needed again
    // after remove() and before the next page(), which dereferences what it finds.
    container_.lazy<ScenePodController>([this] {
      return makeController<ScenePodController>(
          ScenePodController::Services{.library = library_,
                                       .covers = covers_,
                                       .previews = home_.previews,
                                       .scenes = home_.scenes,
                                       .runtime = home_.runtime});
    });
  }

  ScenePodController& page() { return *container_.find<ScenePodController>(); }
  // An unknown name gives an empty scene instead of a failure, so a misspelt one shows up only in
  // later expectations.
  LibraryScene scene(const QString& name) {
    for (const LibraryScene& scene : page().allLibraryScenes()) {
      if (scene.name == name) return scene;
    }
    return {};
  }
  // Taps twice while the first save is still held up, expects nullopt for the second and returns
  // the result of the first.
  std::optional<SceneModel> keep(const LibraryScene& scene) {
    // The first picture is not made before the second tap, however slow this computer is.
    QThreadPool& workers = *QThreadPool::globalInstance();
    // With one thread, the waiting task below occupies the whole pool, and what the save queues
    // there stands behind it.
    workers.setMaxThreadCount(1);
    QSemaphore isTappedTwice;
    workers.start([&isTappedTwice] { isTappedTwice.acquire(); });
    const auto saved = toFuture(page().saveTemplateToMyScenes(scene));
    const auto second = toFuture(page().saveTemplateToMyScenes(scene));
    // Must come before the wait for the first save, or the single worker would stay blocked.
    isTappedTwice.release();
    EXPECT_EQ(second.result(), std::nullopt) << "two taps keep one scene";
    while (!saved.isFinished()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    // The pool belongs to the whole process, so later tests need their threads back.
    workers.setMaxThreadCount(QThread::idealThreadCount());
    return saved.result();
  }

  // Server, repository, covers and controller borrow from the members above them. Members go in
  // reverse order, so the container and its controller are gone before anything they refer to.
  ScenesAtHome home_{{colorBulb(1)}};
  SceneLibraryApiClient server_{home_.clock, [] { return QUrl(); },
                                home_.services.pickedColorFromXy};
  SceneLibraryRepository library_{
      {.clock = home_.clock,
       .server = server_,
       .colorPointFromXy = home_.services.pickedColorFromXy,
       .presetScenes =
           [this] {
             return presetLibraryScenes([this](const QColor& color) {
               return home_.colors.mapper.colorToColorPoint(color);
             });
           },
       .cacheFile = [this] { return home_.folder.filePath("library.json"); }}};
  LibraryCovers covers_{home_.clock};
  Container container_;
};

TEST_F(ScenePodTest, HasAllScenesFromTheStart) {
  QStringList ids;
  for (const SceneGroup& group : page().groups()) ids << group.groupId;
  EXPECT_EQ(ids, QStringList({"default", "extreme", "cultural", "dark", "natural", "plant"}));
  EXPECT_EQ(page().allLibraryScenes().size(), 93);
}

TEST_F(ScenePodTest, KeepsASceneWithItsPicture) {
  const auto saved = keep(scene("Adrift"));
  ASSERT_TRUE(saved);
  // This is the first scene kept here. Its id 100 comes back as the icon key and in the name of
  // the picture file.
  const db::Scene row = home_.database->select<db::Scene>().at(0);
  EXPECT_EQ(row.id, 100);
  EXPECT_EQ(row.name, "Adrift");
  EXPECT_EQ(row.sceneType, "gradient");
  EXPECT_EQ(row.brightness, 0.65);
  EXPECT_EQ(row.sortOrder, 1);
  EXPECT_EQ(row.iconKey, "100");
  EXPECT_EQ(row.speed, 9);
  EXPECT_EQ(row.presetId, std::nullopt);
  EXPECT_EQ(row.colorTemperature, 2681);
  EXPECT_EQ(row.activeDeviceIds, std::nullopt);
  QList<int> order;
  // Rows are read by position and must carry the display orders 1 to 5, so both columns have to
  // agree. A missing display order would read as 0.
  for (const auto& color : home_.database->select<db::SceneColor>("ORDER BY position")) {
    order << color.displayOrder.value_or(0);
  }
  EXPECT_EQ(order, QList<int>({1, 2, 3, 4, 5}));
  const QImage picture(home_.folder.filePath("scene_thumbnails/100_thumbnail.png"));
  EXPECT_EQ(picture.size(), QSize(200, 200));

  const auto preset = keep(scene("Night Light"));
  EXPECT_EQ(preset->sceneType, SceneType::Preset);
  EXPECT_TRUE(home_.scenes.pictureOf(*preset).path().endsWith("prescene_6.svg"));
}

TEST_F(ScenePodTest, TheLightsKeepWhatWasChosen) {
  // This white is the state that a cancelled or abandoned preview has to restore.
  home_.whites.pick(home_.device(0), 4000);
  home_.clock.advance(1s);
  const auto isWhite = [this] { return home_.lamp(0).glow().mode == SimulatedLamp::Mode::White; };

  page().applyLibraryPreview(scene("Adrift"));
  home_.clock.advance(1s);
  EXPECT_FALSE(isWhite());
  page().finishPreview(ScenePodController::PreviewResult::Cancelled);
  home_.clock.advance(1s);
  EXPECT_TRUE(isWhite());

  page().applyLibraryPreview(scene("Adrift"));
  home_.clock.advance(1s);
  // No finishPreview() comes first: the end of the controller has to count as cancelling.
  container_.remove<ScenePodController>();
  openPage();
  home_.clock.advance(1s);
  EXPECT_TRUE(isWhite()) << "whoever leaves the page has chosen nothing";

  page().applyLibraryPreview(scene("Adrift"));
  // No time passes between preview and finish, so the colours are still waiting to be sent when
  // the page is done with them.
  page().finishPreview(ScenePodController::PreviewResult::AppliedOnce);
  home_.clock.advance(1s);
  EXPECT_FALSE(isWhite()) << "the last preview still had to go out";
  EXPECT_EQ(home_.runtime.currentSceneId(), std::nullopt);

  page().applyLibraryPreview(scene("Adrift"));
  const auto saved = keep(scene("Adrift"));
  page().finishPreview(ScenePodController::PreviewResult::Saved, saved);
  home_.clock.advance(1s);
  EXPECT_EQ(home_.runtime.currentSceneId(), saved->id);
  EXPECT_EQ(home_.device(0)->currentScene()->scene().id, saved->id);
}

}  // namespace
