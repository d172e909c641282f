/*
 * Drives QML controls with made-up mouse, wheel and key events in a window and checks the signals,
 * properties and pixels that result. Items are added to a GalleryView, and input follows once the
 * window is active. The cards and the brightness slider ask by signals, so spies count and read
 * what was asked. Mouse positions are pixels of the window and depend on the x and y given in the
 * QML text.
 */
#include <gmock/gmock.h>

#include <QPolygonF>
#include <QQuickItem>
#include <QSignalSpy>
#include <QTest>

#include "gallery_view.h"

using testing::DoubleNear;

namespace {

constexpr auto card =
    "PairedDeviceCard { objectName: 'lamp'; text: 'Lamp'; on: true; brightness: 0.505;"
    " x: 50; y: 300 }";

// A card in a window, and what it asks for.
struct ShownCard {
  explicit ShownCard(const char* qml = card) : item(view.add(qml)) {
    // Keys reach just an active window, so no test may begin before.
    EXPECT_TRUE(QTest::qWaitForWindowActive(&view));
  }

  // Takes a point of the card, so the tests hold wherever the card stands in the window.
  QPoint at(double x, double y) const { return item->mapToScene({x, y}).toPoint(); }
  void press(QPoint place) { QTest::mousePress(&view, Qt::LeftButton, {}, place); }
  void moveTo(QPoint place) { QTest::mouseMove(&view, place); }
  void release(QPoint place) { QTest::mouseRelease(&view, Qt::LeftButton, {}, place); }
  void click(QPoint place) { QTest::mouseClick(&view, Qt::LeftButton, {}, place); }

  // The order of the members counts: view must exist before it makes item, and the spies need
  // item.
  GalleryView view{{.page = "", .reducedMotion = true}};
  QQuickItem* item;
  QSignalSpy clicked{item, SIGNAL(clicked())};
  QSignalSpy toggled{item, SIGNAL(toggled(bool))};
  QSignalSpy dimmed{item, SIGNAL(dimmed(double))};
};

}  // namespace

TEST(PairedDeviceCard, OpensAndSwitches) {
  ShownCard lamp;
  // Height 40 is on the card's face, 132 on its switch.
  lamp.click(lamp.at(51, 40));
  EXPECT_EQ(lamp.clicked.size(), 1);
  EXPECT_EQ(lamp.toggled.size(), 0);

  lamp.click(lamp.at(51, 132));
  EXPECT_EQ(lamp.clicked.size(), 1) << "the switch keeps its taps";
  ASSERT_EQ(lamp.toggled.size(), 1);
  EXPECT_EQ(lamp.toggled[0][0], false);
  EXPECT_TRUE(lamp.item->property("on").toBool()) << "the light has not answered yet";
}

TEST(PairedDeviceCard, IsDimmedByADrag) {
  ShownCard lamp;
  lamp.press(lamp.at(51, 100));
  for (int y = 95; y >= 56; --y) lamp.moveTo(lamp.at(51, y));
  // The drag starts at 0.505, which lies at 0.6 of the track. A fifth more is 0.8, or 0.01 + 0.99
  // * 0.75 = 0.7525.
  ASSERT_GT(lamp.dimmed.size(), 0);
  // 44 pixels are a fifth of the way, less what it took to tell the drag from a tap.
  EXPECT_THAT(lamp.dimmed.last()[0].toDouble(), DoubleNear(0.75, 0.08));
  EXPECT_TRUE(QTest::qWaitFor([&] { return lamp.item->property("showsBrightness").toBool(); }));
  lamp.release(lamp.at(51, 56));
  EXPECT_FALSE(lamp.item->property("showsBrightness").toBool());
  EXPECT_EQ(lamp.clicked.size(), 0);
}

TEST(PairedDeviceCard, CanBeUsedWithoutAMouse) {
  ShownCard lamp;
  QTest::keyClick(&lamp.view, Qt::Key_Tab);
  QTest::keyClick(&lamp.view, Qt::Key_Space);
  QTest::keyClick(&lamp.view, Qt::Key_Return);
  EXPECT_EQ(lamp.clicked.size(), 2);
  for (const Qt::Key key : {Qt::Key_Down, Qt::Key_Up}) QTest::keyClick(&lamp.view, key);
  EXPECT_EQ(lamp.dimmed.size(), 0) << "who looks for what is below would light the lamp";
  // The second Tab goes from the card to its switch; the clicks stay at the two from before.
  QTest::keyClick(&lamp.view, Qt::Key_Tab);
  QTest::keyClick(&lamp.view, Qt::Key_Space);
  QTest::keyClick(&lamp.view, Qt::Key_Return);
  EXPECT_EQ(lamp.toggled.size(), 2);
  EXPECT_EQ(lamp.clicked.size(), 2) << "keys of the switch are not meant for the card";
}

TEST(PairedDeviceCard, RefusesWhatCannotBe) {
  const struct {
    const char* what;
    const char* property;
    bool value;
    int opened;
  } cases[] = {{"led by music", "locked", true, 0}, {"offline", "ready", false, 1}};
  for (const auto& c : cases) {
    // A fresh card for each case, so that no signal of the case before is counted. opened is the
    // least number of clicks: an offline card must still open.
    ShownCard lamp;
    lamp.item->setProperty(c.property, c.value);
    lamp.click(lamp.at(51, 40));
    lamp.click(lamp.at(51, 132));
    lamp.press(lamp.at(51, 100));
    for (int y = 95; y >= 56; --y) lamp.moveTo(lamp.at(51, y));
    lamp.release(lamp.at(51, 56));
    EXPECT_EQ(lamp.toggled.size(), 0) << c.what;
    EXPECT_EQ(lamp.dimmed.size(), 0) << c.what;
    EXPECT_GE(lamp.clicked.size(), c.opened) << c.what;
  }
}

TEST(BrightnessSlider, FollowsTapsDragsAndKeys) {
  GalleryView view({.page = ""});
  QQuickItem* slider = view.add("BrightnessSlider { x: 50; y: 100; brightness: 0.505 }");
  QSignalSpy moved(slider, SIGNAL(moved(double)));
  ASSERT_TRUE(QTest::qWaitForWindowActive(&view));

  QTest::mouseClick(&view, Qt::LeftButton, {}, {78, 100 + 144});
  ASSERT_EQ(moved.size(), 1);
  EXPECT_THAT(moved[0][0].toDouble(), DoubleNear(0.01, 0.01)) << "a fifth from below is 1 %";

  QTest::mousePress(&view, Qt::LeftButton, {}, {78, 200});
  // The pointer ends 100 pixels above the slider, so the value must stop at 1.
  for (int y = 195; y >= 0; y -= 5) QTest::mouseMove(&view, {78, y});
  QTest::mouseRelease(&view, Qt::LeftButton, {}, {78, 0});
  EXPECT_EQ(moved.last()[0], 1.0);

  moved.clear();
  QTest::keyClick(&view, Qt::Key_Tab);
  QTest::keyClick(&view, Qt::Key_Down);
  ASSERT_EQ(moved.size(), 1);
  // The drag has asked for 1, but nothing outside has changed brightness since, so the key counts
  // down from 0.505.
  EXPECT_LT(moved[0][0].toDouble(), 0.505);
}

// Also where the bar ends behind it.
TEST(BrightnessSlider, ItsNumberCanBeReadAtEveryBrightness) {
  GalleryView view({.page = ""});
  QQuickItem* slider = view.add("BrightnessSlider { x: 50; y: 100 }");
  ASSERT_TRUE(QTest::qWaitForWindowActive(&view));
  // How many pixels stand out against what is beside them.
  const auto inkAt = [&](double brightness) {
    slider->setProperty("value", brightness);
    const QImage window = view.grabWindow();
    int ink = 0;
    for (int y = 112; y < 130; ++y) {
      // Column 60 lies left of the number and shows what is behind that row, so the count still
      // holds where the bar ends within the number.
      const int ground = window.pixelColor(60, y).lightness();
      for (int x = 62; x < 94; ++x) {
        ink += std::abs(window.pixelColor(x, y).lightness() - ground) > 100;
      }
    }
    return ink;
  };
  const int usual = inkAt(0.55);
  // With hardly any ink here, the share of 0.6 below would say nothing.
  ASSERT_GT(usual, 20);
  for (int percent = 80; percent < 100; ++percent) {
    EXPECT_GT(inkAt(percent / 100.0), 0.6 * usual) << percent << " %";
  }
}

TEST(GradientPath, AlsoShowsWhatLeavesItsWheel) {
  GalleryView view({.page = ""});
  QQuickItem* wheel = view.add("Item { x: 50; y: 100; width: 100; height: 100; GradientPath {} }");
  ASSERT_TRUE(QTest::qWaitForWindowActive(&view));
  const QPolygonF line({{10, 90}, {50, 130}, {90, 90}});
  // The line's tip is at y 130 in an item 100 high, which is (100, 230) in the window. The pixel
  // above it would stay dark if the item were clipped.
  wheel->childItems().first()->setProperty("lines", QVariant::fromValue(QList<QPolygonF>{line}));
  EXPECT_GT(view.grabWindow().pixelColor(100, 229).lightness(), 150);
}

TEST(CardName, BreaksOnlyWordsThatAreTooLongAndBetweenSyllables) {
  GalleryView view({.page = "", .reducedMotion = true});
  const struct {
    const char* name;
    const char* mayBreak;
  } cases[] = {{"Wohnzimmerbeleuchtung", "Wohn-zim-mer-be-leuch-tung"},
               {"Flur Schreibtischlampe", "Flur Schreib-tisch-lam-pe"},
               {"Schlafzimmer", "Schlafzimmer"}};
  for (const auto& c : cases) {
    QQuickItem* const name = view.add("CardName { width: 90; name: '" + QByteArray(c.name) + "' }");
    QString text = name->property("text").toString();
    // Soft hyphens are not seen unless a line breaks there, so they are turned into plain ones for
    // comparing.
    EXPECT_EQ(text.replace(QChar(QChar::SoftHyphen), '-'), c.mayBreak);
  }
}

TEST(WheelPicker, TurnsByWheelClickAndKey) {
  GalleryView view({.page = "", .reducedMotion = true});
  QQuickItem* picker = view.add(
      "WheelPicker { name: 'Minutes'; texts: ['5', '10', '15', '20', '25']; width: 200; y: 100 }");
  ASSERT_TRUE(QTest::qWaitForWindowActive(&view));
  picker->setProperty("currentIndex", 0);  // As its sheets do: newer Qt begins with the middle one.
  // Wheel events name their device, so two fingers need a touchpad to come from.
  const QPointingDevice touchpad("Touchpad", 99, QInputDevice::DeviceType::TouchPad,
                                 QPointingDevice::PointerType::Finger,
                                 QInputDevice::Capability::Scroll, 1, 3);
  // 120 is one step of a usual wheel, and a negative angle turns towards the end of the list.
  const auto turnWheel = [&](int angle, const QPointingDevice* device = nullptr) {
    const QPointF place(100, 210);
    QWheelEvent event(place, view.mapToGlobal(place), {}, {0, angle}, Qt::NoButton, {},
                      Qt::NoScrollPhase, false, Qt::MouseEventNotSynthesized,
                      device ? device : QPointingDevice::primaryPointingDevice());
    QCoreApplication::sendEvent(&view, &event);
  };
  // The cases build on each other: each starts from the place of the one before. Half a step, 60,
  // moves nothing until the second half completes it, from 4 to 3.
  const struct {
    const char* what;
    std::function<void()> turn;
    int place;
  } cases[] = {
      {"a step of the wheel", [&] { turnWheel(-120); }, 1},
      {"three at once", [&] { turnWheel(-360); }, 4},
      {"not beyond the end", [&] { turnWheel(-120); }, 4},
      {"half a step", [&] { turnWheel(60); }, 4},
      {"and the other half", [&] { turnWheel(60); }, 3},
      {"two fingers", [&] { turnWheel(-120, &touchpad); }, 4},
      {"and back", [&] { turnWheel(120, &touchpad); }, 3},
      {"a click on the value above",
       [&] {
         QTest::mouseClick(&view, Qt::LeftButton, {}, {100, 166});
       },
       2},
      {"a key, which turns the wheel that was clicked", [&] { QTest::keyClick(&view, Qt::Key_Up); },
       1},
  };
  for (const auto& c : cases) {
    c.turn();
    // Lets the wheel come to rest, or the next case would start from a value on the way.
    QTest::qWait(300);
    EXPECT_EQ(picker->property("currentIndex"), c.place) << c.what;
  }
}

TEST(TextBox, CanBeTypedIntoOnceItIsEmptied) {
  GalleryView view({.page = "", .reducedMotion = true});
  QQuickItem* const box = view.add("TextBox { text: 'New room'; width: 300; y: 100 }");
  ASSERT_TRUE(QTest::qWaitForWindowActive(&view));
  // x 276 is close to the right edge of the box, where a click empties it. A lone m shows that the
  // old text is gone and that the box takes keys without another click.
  QTest::mouseClick(&view, Qt::LeftButton, {}, {276, 124});
  QTest::keyClick(&view, Qt::Key_M);
  EXPECT_EQ(box->property("text"), "m");
}

TEST(Pointer, LightsUpOnlyWhatAnswersAClick) {
  const struct {
    const char* qml;
    bool answers;
  } cases[] = {
      {"PairedDeviceCard { on: true }", true},
      {"PairedDeviceCard { ready: false }", false},
      {"PairedDeviceCard { locked: true; ready: false }", true},  // It shakes.
      {"LibrarySceneCard {}", true},
      {"SelectTile {}", true},
      {"SelectTile { enabled: false }", false},
      {"ProgramCard { width: 300; lightName: 'Bulb'; time: '7:30'; day: ''; wakes: true; "
       "active: true; ready: true }",
       true},
      {"ProgramCard { width: 300; lightName: 'Bulb'; time: '7:30'; day: ''; wakes: true; "
       "active: true; ready: false }",
       false},
      {"SettingRow { text: 'Name' }", true},
      {"SettingRow { enabled: false; text: 'Name' }", false},
  };
  for (const auto& c : cases) {
    GalleryView view({.page = "", .reducedMotion = true});
    const QQuickItem* item = view.add(c.qml);
    ASSERT_TRUE(QTest::qWaitForWindowActive(&view));
    const auto pointAt = [&view](QPointF place) {
      QTest::mouseMove(&view, place.toPoint());
      QTest::qWait(50);
      return view.grabWindow();
    };
    // First a picture with the pointer away from the item, then one with it over the middle. Any
    // changed pixel counts as an answer, so nothing else may move meanwhile, hence reducedMotion.
    const QImage before = pointAt({400, 700});
    EXPECT_EQ(pointAt(item->boundingRect().center()) != before, c.answers) << c.qml;
  }
}
