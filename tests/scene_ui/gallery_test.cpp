#include <gmock/gmock.h>

#include <QAccessible>
#include <QQuickItem>
#include <QSet>
#include <QSignalSpy>
#include <QTest>

#include "gallery_view.h"
#include "stored_picture.h"
#include "ui_prefs.h"

namespace {

// Whether the window shows that many new frames, at whatever speed.
bool moves(QQuickWindow& window) {
  constexpr int enough = 8;
  QSignalSpy frames(&window, &QQuickWindow::frameSwapped);
  return QTest::qWaitFor([&] { return frames.size() >= enough; }, 30'000);
}

// Whether there comes a time without new frames.
bool comesToRest(QQuickWindow& window) {
  for (int attempt = 0; attempt < 20; ++attempt) {
    QSignalSpy frames(&window, &QQuickWindow::frameSwapped);
    QTest::qWait(500);
    if (frames.isEmpty()) return true;
  }
  return false;
}

QString nameForScreenReaders(QObject* item) {
  QAccessibleInterface* described = QAccessible::queryAccessibleInterface(item);
  return described ? described->text(QAccessible::Name) : QString();
}

}  // namespace

TEST(Gallery, LooksAsItDid) {
  const GalleryLook looks[] = {
      {.page = "Cards", .reducedMotion = true},
      {.page = "Pins", .reducedMotion = true},
      {.page = "Controls", .locale = "ar", .textScale = 1.35, .reducedMotion = true}};
  for (const GalleryLook& look : looks) {
    GalleryView view(look);
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&view));
    ASSERT_TRUE(comesToRest(view));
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
    EXPECT_TRUE(moves(view)) << page;
    view.prefs().setReducedMotion(true);
    EXPECT_TRUE(comesToRest(view)) << page << " moves against the person's wish";
    view.prefs().setReducedMotion(false);
    EXPECT_TRUE(moves(view)) << page;
    view.rootObject()->setVisible(false);
    EXPECT_TRUE(comesToRest(view)) << page << " moves where nobody sees it";
  }
}
