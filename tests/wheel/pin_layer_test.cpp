/*
 * Shows the pin layer in a real window and works it with mouse and keys. Events go to the window,
 * the model turns them into positions and drops, and the tests compare the model, the picture and
 * what is read aloud. The window must be active before the keys can arrive, and the pins are laid
 * out after it is shown. A position is the tip of a pin, while the mouse takes hold of its head
 * above.
 */
#include <gtest/gtest.h>

#include <QQmlEngine>
#include <QQuickItem>
#include <QQuickView>
#include <QTest>

#include "reading_aloud.h"
#include "wheel_pin_model.h"

namespace {

// A window of 300 pixels with these pins.
void show(QQuickView& view, WheelPinModel& pins) {
  QQmlEngine::setObjectOwnership(&pins, QQmlEngine::CppOwnership);
  pins.setDisc({50, 50, 200, 200});
  view.engine()->addImportPath("qrc:/qt/qml");
  view.setInitialProperties({{"board", QVariant::fromValue(&pins)}});
  view.setResizeMode(QQuickView::SizeRootObjectToView);
  view.resize(300, 300);
  view.setSource(QUrl("qrc:/qt/qml/Vantrel/scene_ui/kit/PinLayer.qml"));
  view.show();
  view.requestActivate();
  ASSERT_TRUE(QTest::qWaitForWindowActive(&view));
}

}  // namespace

TEST(PinLayer, OfPinsInOnePlaceTheMouseGetsTheOneInSight) {
  // Two points of one light at the same place, so their heads cover each other completely.
  const ColorPickerElementId first{"desk", 0}, last{"desk", 4};
  WheelPinModel pins;
  QQuickView view;
  show(view, pins);
  pins.setLayout({.points = {{.id = first, .lit = true, .color = Qt::red, .pinKey = "first"},
                             {.id = last, .lit = true, .color = Qt::blue, .pinKey = "last"}},
                  .positions = {{first, {100, 150}}, {last, {100, 150}}},
                  .activeIds = {first, last}},
                 "desk");
  // 36 pixels above the common tip at (100, 150).
  const QPoint head(100, 114);
  QColor seen;
  ASSERT_TRUE(QTest::qWaitFor([&] {
    seen = view.grabWindow().pixelColor(head);
    // A grey or white background has as much red as blue, so a difference means that a pin has
    // been drawn.
    return seen.red() != seen.blue();
  }));
  // Which pin lies on top is read from the picture and not assumed; the mouse has to agree with
  // the eye.
  const ColorPickerElementId above = seen.red() > seen.blue() ? first : last;
  QTest::mousePress(&view, Qt::LeftButton, {}, head);
  QTest::mouseMove(&view, head + QPoint(40, 0));
  // Though both points are active and in one place, one alone may be carried.
  EXPECT_EQ(pins.draggedElements(), PointIds{above});
  QTest::mouseRelease(&view, Qt::LeftButton, {}, head + QPoint(40, 0));
}

TEST(PinLayer, MouseAndArrowKeysCarryPinsThatTellTheirLights) {
  const ColorPickerElementId desk{"desk", 0};
  const ColorPickerElementId shelf{"shelf", 0}, shelfEnd{"shelf", 4}, lamp{"lamp", 0};
  WheelPinModel pins;
  QQuickView view;
  show(view, pins);
  pins.setLayout({.points = {{.id = desk, .name = "Desk", .lit = true, .color = Qt::red},
                             {.id = shelf, .name = "Shelf", .lit = true},
                             {.id = shelfEnd, .name = "Shelf", .lit = true},
                             {.id = lamp, .name = "Lamp", .lit = true}},
                  .positions = {{desk, {100, 150}},
                                {shelf, {200, 150}},
                                {shelfEnd, {200, 150}},
                                {lamp, {200, 150}}},
                  .activeIds = {desk}},
                 "desk");
  QList<QPointF> drops;
  QObject::connect(&pins, &WheelPinModel::dropped, &pins,
                   [&](QPointF place, const PointIds&) { drops << place; });

  const auto tip = view.rootObject()->findChild<QObject*>("pins.tip");
  ASSERT_TRUE(tip);
  // Starts away from all pins, so that the next move enters one.
  QTest::mouseMove(&view, {20, 20});
  // The first place is the head of one pin, the second the tip of three. Two of those belong to
  // the shelf, whose name must appear once.
  for (const auto& [place, lights] :
       {std::pair(QPoint(100, 120), "Desk"), {QPoint(200, 150), "Shelf, Lamp"}}) {
    QTest::mouseMove(&view, place);
    EXPECT_TRUE(QTest::qWaitFor([&] { return tip->property("visible").toBool(); })) << lights;
    EXPECT_EQ(tip->property("text").toString(), lights);
  }
  QTest::mouseMove(&view, {20, 20});
  EXPECT_TRUE(QTest::qWaitFor([&] { return !tip->property("visible").toBool(); }));

  QTest::mousePress(&view, Qt::LeftButton, {}, {100, 120});
  // One pixel each way is below what starts a drag.
  QTest::mouseMove(&view, {101, 121});
  EXPECT_FALSE(pins.carrying()) << "a hand trembles";
  QTest::mouseMove(&view, {140, 160});
  // The pin was taken 30 pixels above its tip and keeps that distance: the mouse at (140, 160)
  // puts the tip at (140, 190).
  EXPECT_EQ(pins.positionOf(desk), QPointF(140, 190));
  QTest::mouseRelease(&view, Qt::LeftButton, {}, {140, 160});
  EXPECT_EQ(drops, QList<QPointF>({{140, 190}}));

  QTest::mousePress(&view, Qt::LeftButton, {}, {140, 160});
  QTest::mouseMove(&view, {180, 160});
  QTest::keyClick(&view, Qt::Key_Escape);
  // Escape brings the pin back to where this drag began, not to where the first one did.
  EXPECT_EQ(pins.positionOf(desk), QPointF(140, 190));
  QTest::mouseRelease(&view, Qt::LeftButton, {}, {180, 160});
  // Letting the button go after Escape must not count as a drop.
  EXPECT_EQ(drops.size(), 1);

  const QList<QQuickItem*> items = view.rootObject()->childItems();
  const auto focused = std::find_if(items.begin(), items.end(), [](const QQuickItem* item) {
    return item->objectName() == "color_picker.pin.active.0";
  });
  ASSERT_NE(focused, items.end());
  (*focused)->forceActiveFocus(Qt::TabFocusReason);
  // Both have to exist before the key is pressed, or the announcement would be missed.
  const ReadingAloud reading;
  const Announcements announced;
  QTest::keyPress(&view, Qt::Key_Right);
  // A key that is held carries the pin like a mouse button; its release is the drop.
  EXPECT_TRUE(pins.carrying());
  QTest::keyRelease(&view, Qt::Key_Right);
  const auto moved = pins.data(pins.index(0), Qt::UserRole).value<PinLook>();
  EXPECT_TRUE(QTest::qWaitFor([&] { return announced.said() == QStringList(moved.name); }))
      << "its new colour";
  // One press of the arrow has moved the tip by 4 pixels, from 140 to 144.
  EXPECT_EQ(drops, QList<QPointF>({{140, 190}, {144, 190}}));
  QTest::keyPress(&view, Qt::Key_Down);
  // The arrow is still held here, so Escape ends a carry under way: the pin returns to its last
  // drop and no third one follows.
  QTest::keyPress(&view, Qt::Key_Escape);
  EXPECT_EQ(pins.positionOf(desk), QPointF(144, 190));
  EXPECT_EQ(drops.size(), 2);
}
