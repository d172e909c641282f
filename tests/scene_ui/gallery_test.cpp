#include <gmock/gmock.h>

#include <QAccessible>
#include <QQuickItem>
#include <QSet>
#include <QTest>

#include "gallery_view.h"
#include "stored_picture.h"
#include "ui_prefs.h"

namespace {

int framesWithin(QQuickWindow& window, int milliseconds) {
  int frames = 0;
  const auto counting =
      QObject::connect(&window, &QQuickWindow::frameSwapped, &window, [&] { ++frames; });
  QTest::qWait(milliseconds);
  QObject::disconnect(counting);
  return frames;
}

QString nameForScreenReaders(QObject* item) {
  QAccessibleInterface* described = QAccessible::queryAccessibleInterface(item);
  return described ? described->text(QAccessible::Name) : QString();
}

}  // namespace

TEST(Gallery, LooksAsItDid) {
  const GalleryLook looks[] = {
      {.page = "Cards", .reducedMotion = true},
      {.page = "Controls", .locale = "ar", .textScale = 1.35, .reducedMotion = true}};
  for (const GalleryLook& look : looks) {
    GalleryView view(look);
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&view));
    QTest::qWait(300);
    EXPECT_TRUE(looksLike(view, STORED_PICTURES + look.page + "." + look.locale + ".png"));
  }
}

TEST(Gallery, CanBeUsedByKeyboardAndHeard) {
  for (const char* page : {"Controls", "Rows", "Cards", "Scenes", "Tiles"}) {
    GalleryView view({.page = page});
    ASSERT_TRUE(QTest::qWaitForWindowActive(&view));
    QSet<QObject*> visited;
    while (!visited.contains(view.activeFocusItem())) {
      visited.insert(view.activeFocusItem());
      EXPECT_NE(nameForScreenReaders(view.activeFocusItem()), "")
          << page << ": " << view.activeFocusItem()->metaObject()->className();
      QTest::keyClick(&view, Qt::Key_Tab);
    }
    for (auto* item : view.rootObject()->findChildren<QQuickItem*>()) {
      if (item->activeFocusOnTab() && item->isVisible() && item->isEnabled()) {
        EXPECT_TRUE(visited.contains(item)) << page << ": " << item->metaObject()->className();
      }
    }
  }
}

TEST(Gallery, RestsWhileItIsHiddenOrMotionIsUnwanted) {
  for (const char* page : {"Controls", "Cards", "Scenes", "Backdrops"}) {
    GalleryView view({.page = page});
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&view));
    QTest::qWait(500);  // Until what fades in has done so.
    EXPECT_GT(framesWithin(view, 400), 4) << page << " has nothing that moves";

    view.prefs().setReducedMotion(true);
    QTest::qWait(100);
    EXPECT_LE(framesWithin(view, 400), 1) << page << " moves against the person's wish";

    view.prefs().setReducedMotion(false);
    view.rootObject()->setVisible(false);
    QTest::qWait(100);
    EXPECT_LE(framesWithin(view, 400), 1) << page << " moves where nobody sees it";
  }
}
