// Every page there is, in the windows of people whose screen is small or shows all larger.
#include <gmock/gmock.h>

#include "full_home.h"

using testing::IsEmpty;

namespace {

void visit(QQuickItem& item, const std::function<void(QQuickItem&)>& look) {
  if (!item.isVisible() || !item.isEnabled() || item.opacity() == 0) return;
  look(item);
  for (QQuickItem* const child : item.childItems()) visit(*child, look);
}

bool isView(const QQuickItem& item) { return item.inherits("QQuickFlickable"); }

bool isLongerThan(const QQuickItem& view, const char* length, double room) {
  return view.property("interactive").toBool() && view.property(length).toDouble() > room + 1;
}

// Whether a person can see it, perhaps after some scrolling. Some cards keep a little air below
// them.
bool isWithinReach(const QQuickItem& item) {
  const double air = item.height() / 10;
  QRectF place = item.mapRectToScene({0, air, item.width(), item.height() - 2 * air});
  for (const QQuickItem* above = item.parentItem(); above; above = above->parentItem()) {
    const QRectF room = above->mapRectToScene({0, 0, above->width(), above->height()});
    if (isView(*above) && isLongerThan(*above, "contentWidth", above->width())) {
      place.setLeft(room.left()), place.setRight(room.right());
    }
    if (isView(*above) && isLongerThan(*above, "contentHeight", above->height())) {
      place.setTop(room.top()), place.setBottom(room.bottom());
    }
    const bool hidesTheRest = above->clip() || !above->parentItem();
    if (hidesTheRest && !room.adjusted(-1, -1, 1, 1).contains(place)) return false;
  }
  return true;
}

QStringList outOfReachIn(QQuickItem& shown) {
  QStringList found;
  visit(shown, [&](QQuickItem& item) {
    const bool answers = item.inherits("QQuickAbstractButton") || item.inherits("QQuickSlider") ||
                         item.inherits("QQuickTextField");
    if (answers && item.width() > 0 && !isWithinReach(item)) found << item.objectName();
  });
  return found;
}

// What still takes its shape is looked at again.
QStringList outOfReachAtRest(QQuickItem& shown) {
  QStringList found;
  std::ignore = QTest::qWaitFor([&] { return (found = outOfReachIn(shown)).isEmpty(); }, 1000);
  return found;
}

// The page or the sheet that the keyboard is in.
QQuickItem& shownOnTop(QQuickWindow& window) {
  QQuickItem* item = window.activeFocusItem();
  while (item->parentItem() && !item->inherits("QQuickOverlay") &&
         !item->property("entryId").isValid()) {
    item = item->parentItem();
  }
  return *item;
}

class SmallWindow : public testing::TestWithParam<QSize> {};

}  // namespace

TEST_P(SmallWindow, HasAllThatCanBeClickedWithinReach) {
  FullHome home;
  home.app.view.resize(GetParam());
  for (const FullHome::Place& place : FullHome::places) {
    home.goHome();
    place.open(home);
    QTest::qWait(50);
    EXPECT_THAT(outOfReachAtRest(*home.app.view.contentItem()), IsEmpty()) << place.name;
    for (QObject* const sheet : home.newSheets()) {
      QMetaObject::invokeMethod(sheet, "open");
      auto* const content = sheet->property("contentItem").value<QQuickItem*>();
      EXPECT_THAT(outOfReachAtRest(*content->parentItem()), IsEmpty())
          << sheet->metaObject()->className() << " of " << place.name;
      QMetaObject::invokeMethod(sheet, "close");
    }
  }
}

INSTANTIATE_TEST_SUITE_P(OfScreens, SmallWindow,
                         testing::Values(QSize(420, 432),    // As it opens on 1280 x 720 at 150 %.
                                         QSize(853, 480),    // All of that screen.
                                         QSize(853, 400),    // The same below a title, over a bar.
                                         QSize(960, 540)));  // Full HD, all shown at 200 %.

// A mouse whose wheel only turns up and down reaches all that lies on its side, on every page.
TEST(NarrowWindow, ScrollsSidewaysWithAnyWheel) {
  FullHome home;
  home.app.view.resize(320, 1000);  // Nearly all are in sight.
  for (const FullHome::Place& place : FullHome::places) {
    home.goHome();
    place.open(home);
    home.app.placeAtRest(*home.app.view.activeFocusItem());
    const auto isInSight = [](const QQuickItem& item) {
      return item.mapToScene({0, item.height()}).y() < 1000;
    };
    QList<QQuickItem*> strips;
    visit(shownOnTop(home.app.view), [&](QQuickItem& item) {
      if (isView(item) && isInSight(item) && isLongerThan(item, "contentWidth", item.width()))
        strips << &item;
    });
    for (QQuickItem* const strip : strips) {
      home.app.placeAtRest(*strip);  // A list puts its last rows into their places later.
      if (!isInSight(*strip)) continue;
      const double before = strip->property("contentX").toDouble();
      const auto hasMoved = [&] { return strip->property("contentX").toDouble() != before; };
      for (const int angle : {-120, 120}) {  // It may be at one of its ends.
        if (!hasMoved()) home.app.turnWheel(*strip, angle);
        std::ignore = QTest::qWaitFor(hasMoved, 1000);  // Or the next turn takes it back.
      }
      EXPECT_TRUE(hasMoved()) << strip->metaObject()->className() << " on " << place.name;
    }
  }
}
