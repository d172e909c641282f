/*
 * Runs the app in a window and steps its animations frame by frame, so that the moments between
 * start and end can be judged too. The tests grab the window after a step and look at pixels: the
 * grey value of one point, the number of magenta pixels, or a card compared with its first and
 * last picture. Lights and scenes are put straight into the app's context, and time is let pass
 * before the first picture, so that motion from the start is not mistaken for the motion under
 * test.
 */
#include <gmock/gmock.h>

#include <QStyleHints>
#include <QTemporaryDir>

#include "app_in_window.h"
#include "frame_by_frame.h"
#include "simulated_ble_plugin.h"
#include "spatial_layout_controller.h"

namespace {

// Full red and blue without green, which magenta() can tell from the green of the other scenes.
constexpr QRgb kMagenta = qRgb(255, 0, 255);

// The home page without lights and scenes, and every frame of its motion.
class EmptyHomeTest : public testing::Test {
 protected:
  // GoogleTest calls this once for each suite, and MotionTest inherits it. The check keeps one
  // stepper for both.
  static void SetUpTestSuite() {
    if (!frames) frames = new FrameByFrame;
  }

  AppContext& context() { return app.context; }

  static inline FrameByFrame* frames;
  // Stands before the app, which gets its path, so the folder outlives the app.
  QTemporaryDir home;
  AppInWindow app{QDir(home.path()), {}, [](Clock& clock, const Settings&) {
                    return std::make_shared<SimulatedBlePlugin>(clock);
                  }};
};

TEST_F(EmptyHomeTest, TheGlowOfTheFirstLightComesSoftly) {
  frames->pass(1000);
  // Below the header, beside the first heading.
  const auto glow = [&] { return qGray(app.view.grabWindow().pixel(300, 180)); };

  // The first value is taken before the light exists, so it is the dark end of the rise.
  QList<int> glows{glow()};
  context().devices.addDevice(
      BleDevice::create(1, "mock-lamp-01", "Lamp", context().lightServices));
  for (int i = 0; i < 40; ++i) frames->next(), glows << glow();
  const int rise = glows.last() - glows.first();
  // A tiny rise would make the limit below meaningless, as a quarter of it would be next to
  // nothing.
  ASSERT_GT(rise, 20);
  for (int i = 1; i < glows.size(); ++i) {
    // The division is in whole numbers: a rise of 21 gives 5, so a step of 4 passes and one of 5
    // fails. A glow that came at once would take the whole rise in one step.
    EXPECT_LT(glows[i] - glows[i - 1], rise / 4) << "frame " << i;
  }
}

TEST_F(EmptyHomeTest, AStripIsInSightWithTheButtonBesideItAlsoWhenFramesAreSlow) {
  for (const char* id : {"mock-1", "mock-2", "mock-3", "mock-4", "mock-5"}) {
    context().devices.addDevice(BleDevice::create(2, id, "Strip", context().lightServices));
  }
  context().navigator.open("/entertainment-space");
  frames->pass(1000);
  context().container.find<SpatialLayoutController>()->selectDevice("mock-5");
  // Ten frames of 300 ms stand for a slow computer, and each is really drawn because it is
  // grabbed.
  for (int i = 0; i < 10; ++i) frames->next(300), app.view.grabWindow();
  const QQuickItem* const button = app.find("room.orientation");
  EXPECT_LE(button->mapToScene({button->width(), 0}).x(), app.view.width());
}

// With some scenes, of which the third is magenta.
class MotionTest : public EmptyHomeTest {
 protected:
  MotionTest() {
    for (const char* id : {"mock-lamp-01", "mock-lamp-02"}) {
      context().devices.addDevice(BleDevice::create(1, id, "Lamp", context().lightServices));
    }
    // Scenes get the ids 100 to 103 in this order, so the magenta one is 102 in the names of the
    // items.
    for (const QRgb color : {qRgb(0, 160, 0), qRgb(0, 160, 0), kMagenta, qRgb(0, 160, 0)}) {
      const QList<SceneColorPoint> colors(5, {.cieX = 0.3, .cieY = 0.3, .rgbValue = color});
      context().scenes.createCustomScene({.name = "Scene", .colors = colors, .speed = 9});
    }
    frames->pass(1000);
  }
  // The middle of an item in window coordinates, where mouse events are sent. The item must exist.
  QPoint in(const QString& name) {
    QQuickItem* const item = app.find(name);
    return item->mapToScene({item->width() / 2, item->height() / 2}).toPoint();
  }
  void click(const QString& name) { QTest::mouseClick(&app.view, Qt::LeftButton, {}, in(name)); }
  // How much of the page below the header is clearly magenta.
  int magenta() {
    const QImage page = app.view.grabWindow();
    int pixels = 0;
    for (int y = 180; y < 480; ++y) {
      for (int x = 0; x < page.width(); ++x) {
        const QRgb color = page.pixel(x, y);
        // Adds 1 or 0. Magenta gives 255 - 0 = 255 and counts, white gives 255 - 255 = 0 and the
        // green of the other scenes 0 - 160 = -160, so neither counts.
        pixels += std::min(qRed(color), qBlue(color)) - qGreen(color) > 150;
      }
    }
    return pixels;
  }
  // The smallest count on the way, with the picture before the first step included. 1000 ms make
  // 63 steps, as frames are counted as 16 ms.
  int leastMagentaIn(int milliseconds) {
    int least = magenta();
    for (int i = 0; i < milliseconds; i += 16) {
      frames->next();
      least = std::min(least, magenta());
    }
    return least;
  }
};

TEST_F(MotionTest, AScenesColorsNeverVanish) {
  const int atRest = magenta();
  ASSERT_GT(atRest, 1500) << "a disc in the scene's colours";
  click("scene.item.102");
  // With 2000 pixels at rest, a single frame with 1200 or fewer fails.
  EXPECT_GT(leastMagentaIn(1000), 0.6 * atRest) << "while its card widens";
  click("scene.item.100");
  EXPECT_GT(leastMagentaIn(1000), 0.6 * atRest) << "when another scene takes its place";

  const QPoint place = in("scene.item.102");
  QTest::mousePress(&app.view, Qt::LeftButton, {}, place);
  // Holding is waited for in real time, for as long as the platform asks and a little more, before
  // the frames go on.
  QTest::qWait(QGuiApplication::styleHints()->mousePressAndHoldInterval() + 200);
  frames->pass(300);
  // Left and down: from the top of the second column, index 2, to the foot of the first, index 1.
  const QPoint way(-140, 128);
  for (int i = 1; i <= 10; ++i) QTest::mouseMove(&app.view, place + way * i / 10), frames->next();
  frames->pass(500);
  QTest::mouseRelease(&app.view, Qt::LeftButton, {}, place + way);
  EXPECT_GT(leastMagentaIn(1000), 0.6 * atRest) << "when it is dropped";
  // Shows that the tile was really carried. Without this a drag that never began would pass as
  // well.
  EXPECT_EQ(context().scenes.scenes()[1].id, 102);
}

TEST_F(MotionTest, LightsFadeIntoTheNewColorsOfTheirScene) {
  QList<SceneColorPoint> colors(5, {.cieX = 0.3, .cieY = 0.3, .rgbValue = qRgb(0, 60, 200)});
  // One colour has to differ, or a shuffle would change nothing that can be seen.
  colors[0].rgbValue = qRgb(230, 60, 0);
  const int id =
      context().scenes.createCustomScene({.name = "Dusk", .colors = colors, .speed = 9}).id;
  context().navigator.open("/finish-create-scene", {}, {{"scene", id}});
  frames->pass(1000);
  QQuickItem* const card = app.find("scene.edit.light.mock-lamp-01");
  const QRect place = card->mapRectToScene({0, 0, card->width(), card->height()}).toAlignedRect();
  const auto picture = [&] { return app.view.grabWindow().copy(place); };

  QList<QImage> pictures{picture()};
  click("scene.edit.shuffle");
  for (int i = 0; i < 30; ++i) frames->next(), pictures << picture();
  // Without a difference between the ends, the comparison below would say nothing about fading.
  ASSERT_NE(pictures.first(), pictures.last());
  // What neither the old nor the new card shows would be a flash.
  const auto isBetween = [](int shown, int before, int after) {
    // Leaves 12 steps for rounding on either side: from 60 to 200, values of 48 to 212 are
    // accepted in that channel.
    return shown >= std::min(before, after) - 12 && shown <= std::max(before, after) + 12;
  };
  for (int i = 0; i < pictures.size(); ++i) {
    int strange = 0;
    for (int y = 0; y < place.height(); ++y) {
      for (int x = 0; x < place.width(); ++x) {
        const QColor shown = pictures[i].pixelColor(x, y);
        const QColor before = pictures.first().pixelColor(x, y);
        const QColor after = pictures.last().pixelColor(x, y);
        // A pixel counts once, however many of its channels are out of range.
        strange += !isBetween(shown.red(), before.red(), after.red()) ||
                   !isBetween(shown.green(), before.green(), after.green()) ||
                   !isBetween(shown.blue(), before.blue(), after.blue());
      }
    }
    EXPECT_LT(strange, 100) << "frame " << i;
  }
}

}  // namespace
