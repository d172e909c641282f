/*
 * Tests the scene library's page in the app's window, with wheel, mouse and keys, and with a local
 * server that answers in the vendor's place. The fixture adds a simulated lamp and opens the page;
 * the tests then compare where tiles and preview cards lie in the window. Since these glide into
 * place, positions are waited for and not read at once. The Arabic test builds its own app,
 * because the language is chosen at the start.
 */
#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "../../support/app_in_window.h"
#include "scene_library_view.h"
#include "simulated_ble_plugin.h"
#include "vendor_server.h"

namespace {

// The library is open, with a light that shows what it previews.
class LibraryPageTest : public testing::Test {
 protected:
  LibraryPageTest() {
    app_.context.devices.addDevice(
        BleDevice::create(1, "mock-lamp-01", "Lamp", app_.context.lightServices));
    app_.context.navigator.open("/scene-pod");
  }

  void turnWheel(const QString& over, int angle) { app_.turnWheel(*app_.find(over), angle); }
  bool showsCard(int number) {
    const auto isInTheMiddle = [&] {
      QQuickItem* card = app_.find(QStringLiteral("scene_gallery.card.%1").arg(number));
      // A card is the current one when its middle is within a pixel of x = 210, the middle of a
      // window 420 wide. A card that doesn't exist yet only means further waiting.
      return card && qAbs(card->mapToScene({card->width() / 2, 0}).x() - 210) < 1;
    };
    return QTest::qWaitFor(isInTheMiddle, 2000);
  }

  // The app is built from the folder and the server's address, so both must stand before it here;
  // they also outlast it.
  QTemporaryDir home_;
  VendorServer vendor_;
  AppInWindow app_{
      QDir(home_.path()), {.server = vendor_.url()}, [](Clock& clock, const Settings&) {
        return std::make_shared<SimulatedBlePlugin>(clock);
      }};
};

}  // namespace

TEST_F(LibraryPageTest, TheWheelScrollsARowToItsEndAndThenThePage) {
  const char* const name = "scene_gallery.tile.default.0";
  QQuickItem* const tile = app_.find(name);
  const auto place = [&] { return tile->mapToScene({0, 0}); };
  // The place measured next is what the later ones are compared with, so the tile mustn't be
  // moving.
  app_.placeAtRest(*tile);
  const QPointF start = place();
  turnWheel(name, -120);
  EXPECT_TRUE(QTest::qWaitFor([&] { return place() == start - QPointF(120, 0); }));
  // More turns than the row has room for. Once it is at its end the wheel has to move the page,
  // which shows as the tile going up by more than 100.
  for (int i = 0; i < 10; ++i) QTest::qWait(50), turnWheel("scene_gallery.tile.default.4", -120);
  EXPECT_TRUE(QTest::qWaitFor([&] { return place().y() < start.y() - 100; }));
}

TEST_F(LibraryPageTest, APreviewTurnsToTheNextCardByWheelClickAndKey) {
  app_.click("scene_gallery.tile.default.2");
  ASSERT_TRUE(showsCard(2));
  // The cases build on each other, starting at card 2: a full step of -120 leads to 3, +60 stays
  // there, another +60 completes a step back to 2, the click leads to 3 and the key to 2.
  const struct {
    const char* what;
    std::function<void()> turn;
    int card;
  } cases[] = {
      {"a step of the wheel", [&] { turnWheel("scene_gallery.card.2", -120); }, 3},
      {"half a step is none", [&] { turnWheel("scene_gallery.card.3", 60); }, 3},
      {"two halves are one", [&] { turnWheel("scene_gallery.card.3", 60); }, 2},
      {"a click on the neighbour",
       [&] {
         QTest::mouseClick(&app_.view, Qt::LeftButton, {}, {app_.view.width() - 6, 390});
       },
       3},
      {"a key", [&] { QTest::keyClick(&app_.view, Qt::Key_Left); }, 2},
  };
  for (const auto& c : cases) {
    c.turn();
    // Gives a wrong turn time to show. Without it "half a step is none" would pass at once, as
    // card 3 is still in the middle.
    QTest::qWait(400);
    EXPECT_TRUE(showsCard(c.card)) << c.what;
  }
}

TEST_F(LibraryPageTest, ScenesThatComeDuringAPreviewAreThereAfterIt) {
  // The preview is opened from within the server's answer, so the new group is sure to arrive
  // while the preview is up.
  vendor_.answer("/api/v1/scenes/groups", [this](const auto&) -> WebServer::Reply {
    app_.context.container.find<SceneLibraryView>()->preview(1);
    return {.body = R"({"code": 0, "data": {"groups": [
        {"group_id": "seasons", "scenes": [{"scene_name": "Spring", "colors": [[0.3, 0.5]]}]}]}})"};
  });
  const auto pod = app_.context.container.find<ScenePodController>();
  // Two groups: the default one and "seasons" from the answer.
  ASSERT_TRUE(QTest::qWaitFor([&] { return pod->groups().size() == 2; }));
  ASSERT_TRUE(showsCard(1));
  QTest::keyClick(&app_.view, Qt::Key_Escape);
  EXPECT_TRUE(app_.find("scene_gallery.tile.seasons.0"));
}

TEST(LibraryPage, ARowStaysWhereItIsInArabic) {
  const QTemporaryDir home;
  AppInWindow app{QDir(home.path()), {}, {}, QDateTime::currentDateTime(), "ar"};
  app.context.navigator.open("/scene-pod");
  QQuickItem* const tile = app.find("scene_gallery.tile.default.0");
  app.placeAtRest(*tile);
  // In Arabic the row begins at the right, so the distance is taken from the window's right edge.
  const auto fromTheRight = [&] {
    return app.view.width() - tile->mapToScene({tile->width(), 0}).x();
  };
  EXPECT_EQ(fromTheRight(), 16);
  app.turnWheel(*tile, -120);
  // 16 - 120 is -104: the first tile has gone out beyond the right edge.
  EXPECT_TRUE(QTest::qWaitFor([&] { return fromTheRight() == 16 - 120; }));
  // At 440 the row keeps the place it was scrolled to; at 900 it is back at its beginning.
  const std::pair<int, int> places[] = {{440, 16 - 120}, {900, 16}};  // By the window's width.
  for (const auto& [width, place] : places) {
    app.view.resize(width, 780);
    QTest::qWait(300);
    EXPECT_EQ(fromTheRight(), place) << "in a window of " << width;
  }
}
