#include <gmock/gmock.h>

#include <QAccessible>
#include <QQuickItem>
#include <QSet>
#include <QSignalSpy>
#include <QTest>

#include "color_maths.h"
#include "device_icon.h"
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

double lightOf(const QColor& color) {
  return 0.2126 * srgbToLinear(color.redF()) + 0.7152 * srgbToLinear(color.greenF()) +
         0.0722 * srgbToLinear(color.blueF());
}

// How well a name or sign can be told from the ground behind each of its strokes, at the worst.
double contrastOf(const QQuickItem& sign, const QImage& drawn, const QImage& ground) {
  const auto ink = sign.property("color").value<QColor>();
  const QRect place = sign.mapRectToScene(sign.boundingRect()).toAlignedRect();
  double least = 21;
  for (int y = place.top(); y <= place.bottom(); ++y) {
    for (int x = place.left(); x <= place.right(); ++x) {
      const QColor below = ground.pixelColor(x, y);
      if (drawn.pixelColor(x, y) == below) continue;
      const auto mixed = [&](float from, float to) { return std::lerp(from, to, ink.alphaF()); };
      // The edges of letters are soft; what counts is their full colour.
      const double stroke = lightOf(QColor::fromRgbF(mixed(below.redF(), ink.redF()),
                                                     mixed(below.greenF(), ink.greenF()),
                                                     mixed(below.blueF(), ink.blueF())));
      const double behind = lightOf(below);
      least =
          std::min(least, (std::max(stroke, behind) + 0.05) / (std::min(stroke, behind) + 0.05));
    }
  }
  return least;
}

}  // namespace

TEST(Gallery, NamesAndSignsCanBeReadOnEveryLight) {
  GalleryView view({.page = "", .reducedMotion = true, .size = {1260, 820}});
  QQuickItem* cards = view.add(R"(Grid {
    id: cards
    property real level: 1
    columns: 12
    Repeater {
      model: 60
      DeviceCard {
        readonly property color own: Qt.hsva(index % 12 / 12, Math.floor(index / 12) / 4, 1, 1)
        brightness: cards.level
        colors: index % 5 ? [own] : [own, "#FFB866", "#2060FF"]
        iconNumber: index % 8 + 1
        objectName: "lamp"
        on: true
        text: "A lamp by the sofa"
      }
    }
  })");
  ASSERT_TRUE(QTest::qWaitForWindowExposed(&view));
  QList<QQuickItem*> lamps = cards->childItems();
  lamps.removeIf([](const QQuickItem* item) { return item->objectName() != "lamp"; });
  ASSERT_EQ(lamps.size(), 60);
  for (const double level : {1.0, 0.7, 0.4, 0.1, 0.001}) {
    const auto show = [&](double names) {
      for (QQuickItem* card : lamps) {
        card->property("contentItem").value<QQuickItem*>()->setOpacity(names);
      }
      return view.grabWindow();
    };
    cards->setProperty("level", level);
    const QImage drawn = show(1), ground = show(0);
    for (QQuickItem* card : lamps) {
      const auto* const name = card->findChild<QQuickItem*>("lamp.name");
      const auto* const icon = card->findChild<DeviceIcon*>();
      const std::string where = card->property("own").toString().toStdString();
      EXPECT_GE(contrastOf(*name, drawn, ground), 4.5) << where << " at " << level;
      EXPECT_GE(contrastOf(*icon, drawn, ground), 3) << "icon on " << where << " at " << level;
    }
  }
}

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
