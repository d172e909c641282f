// Every page there is, as somebody meets it who has no mouse or sees no screen.
#include <gmock/gmock.h>

#include <QAccessible>

#include "full_home.h"

using testing::IsEmpty;

namespace {

// Whether a thing stands on the page or sheet that is on top, or above all pages.
bool isOnTop(const QQuickItem* item) {
  while (item && !item->property("entryId").isValid()) item = item->parentItem();
  return !item || item->property("onTop").toBool();
}

// What a screen reader finds of the pages that are not on top.
QStringList readOutBehind(QAccessibleInterface& spoken) {
  QStringList found;
  for (int i = 0; i < spoken.childCount(); ++i) {
    QAccessibleInterface& child = *spoken.child(i);
    const QString name = child.text(QAccessible::Name);
    if (!name.isEmpty() && !isOnTop(qobject_cast<QQuickItem*>(child.object()))) found << name;
    found << readOutBehind(child);
  }
  return found;
}

class ByKeyboard : public testing::Test {
 protected:
  // All that the key leads to until it comes round.
  QList<QQuickItem*> stopsOf(Qt::Key key) {
    QList<QQuickItem*> stops;
    while (!stops.contains(view.activeFocusItem())) {
      stops << view.activeFocusItem();
      QTest::keyClick(&view, key);
    }
    return stops;
  }
  int pages() { return home.app.context.navigator.rowCount(); }
  bool hasSheetOfPage() {
    const QQuickItem* item = view.activeFocusItem();
    while (item && !item->inherits("QQuickOverlay")) item = item->parentItem();
    return item != nullptr;
  }

  FullHome home;
  QQuickView& view = home.app.view;
};

}  // namespace

TEST_F(ByKeyboard, WhatIsOnTopKeepsTheFocusAndIsReadOutAlone) {
  for (const FullHome::Place& place : FullHome::places) {
    home.goHome();
    place.open(home);
    for (const Qt::Key key : {Qt::Key_Tab, Qt::Key_Backtab}) {
      for (const QQuickItem* stop : stopsOf(key)) EXPECT_TRUE(isOnTop(stop)) << place.name;
    }
    EXPECT_THAT(readOutBehind(*QAccessible::queryAccessibleInterface(&view)), IsEmpty())
        << place.name;
  }
}

TEST_F(ByKeyboard, EscapeClosesWhatIsOnTopAndNothingElse) {
  for (const FullHome::Place& place : FullHome::places) {
    home.goHome();
    place.open(home);
    QTest::keyClick(&view, Qt::Key_Tab);
    const int left = hasSheetOfPage() ? pages() : std::max(1, pages() - 1);
    QTest::keyClick(&view, Qt::Key_Escape);
    EXPECT_TRUE(QTest::qWaitFor([&] { return pages() == left && !hasSheetOfPage(); }))
        << place.name;
    QTest::qWait(20);
    EXPECT_EQ(pages(), left) << place.name;
    EXPECT_TRUE(isOnTop(view.activeFocusItem())) << place.name;
  }
}
