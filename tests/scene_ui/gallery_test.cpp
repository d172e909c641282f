/*
 * Checks the gallery's pages in a real window: whether names and icons stand out from the colours
 * behind them, whether pages look like their stored pictures, whether Tab reaches what it should,
 * and whether animation stops when it isn't wanted. Movement is judged by counting the frames the
 * window swaps. Where colours are measured or pictures compared, motion is reduced or its clock is
 * stopped, so that the result doesn't depend on the moment.
 */
#include <gmock/gmock.h>

#include <QAccessible>
#include <QQuickItem>
#include <QSet>
#include <QSignalSpy>
#include <QTest>

#include "contrast.h"
#include "device_icon.h"
#include "gallery_view.h"
#include "preview_clock.h"
#include "stored_picture.h"
#include "ui_prefs.h"

namespace {

// Whether the window shows that many new frames, at whatever speed.
bool moves(QQuickWindow& window) {
  // Frames are counted instead of timed, so a slow machine passes too; the 30 seconds only limit
  // the wait.
  constexpr int enough = 8;
  QSignalSpy frames(&window, &QQuickWindow::frameSwapped);
  return QTest::qWaitFor([&] { return frames.size() >= enough; }, 30'000);
}

// Whether there comes a time without new frames.
bool comesToRest(QQuickWindow& window) {
  // Each attempt counts afresh, so frames from an animation that is just ending spoil only their
  // own half second. After 20 attempts, about ten seconds, the window counts as moving.
  for (int attempt = 0; attempt < 20; ++attempt) {
    QSignalSpy frames(&window, &QQuickWindow::frameSwapped);
    QTest::qWait(500);
    if (frames.isEmpty()) return true;
  }
  return false;
}

// An item without an accessible interface gives the same empty name as one without a label, so a
// test against "" catches both.
QString nameForScreenReaders(QObject* item) {
  QAccessibleInterface* described = QAccessible::queryAccessibleInterface(item);
  return described ? described->text(QAccessible::Name) : QString();
}

// Names and icons of light cards.
void expectReadable(QQuickWindow& window, const QList<QQuickItem*>& cards,
                    const std::string& when) {
  // Each card adds its name and then its icon, so even places are names and j / 2 is the card:
  // place 7 is the icon of card 3.
  QList<QQuickItem*> signs;
  for (const QQuickItem* card : cards) {
    signs << card->findChild<QQuickItem*>("lamp.name") << card->findChild<DeviceIcon*>();
  }
  const std::vector<double> contrasts = contrastsOf(window, signs);
  for (size_t j = 0; j < contrasts.size(); ++j) {
    const bool isName = j % 2 == 0;
    // 4.5 for text and 3 for graphics are the contrast ratios that WCAG asks for at level AA.
    EXPECT_GE(contrasts[j], isName ? 4.5 : 3)
        << (isName ? "name" : "icon") << " on card " << j / 2 << ' ' << when;
  }
}

}  // namespace

TEST(Gallery, NamesAndSignsCanBeReadOnEveryLight) {
  GalleryView view({.page = "", .reducedMotion = true, .size = {1260, 820}});
  // The first 48 cards have one colour each: twelve hues in four steps of saturation. Card 17 has
  // hue 5/12 and saturation 1/3. Cards 48 to 59 take the twelve entries of "mixed" in turn, so the
  // model's 60 must grow with that list.
  QQuickItem* cards = view.add(R"(Grid {
    id: cards
    property real level: 1
    readonly property var mixed: [
      ["#3C3CFF", "#FFEB3C"], ["#FFEB3C", "#3C3CFF"], ["#FF64C8", "#FFF8EC", "#8C3CFF"],
      ["#8C3CFF", "#FFF8EC"], ["#FFF8EC", "#3C3CFF"], ["#FF3214", "#3C3CFF"],
      ["#3CA0FF", "#3C3CFF", "#FF3214", "#FFEB3C"], ["#3C3CFF", "#3CE6FF"],
      ["#FF3214", "#3CFF3C"], ["#3CFF3C", "#FF3CFF"], ["#FFB866", "#2060FF"], ["#8D8F96"]]
    columns: 12
    Repeater {
      model: 60
      DeviceCard {
        brightness: cards.level
        colors: index < 48 ? [Qt.hsva(index % 12 / 12, Math.floor(index / 12) / 3, 1, 1)]
                           : cards.mixed[index - 48]
        iconNumber: index % 8 + 1
        objectName: "lamp"
        on: true
        text: "A lamp by the sofa"
      }
    }
  })");
  ASSERT_TRUE(QTest::qWaitForWindowExposed(&view));
  QList<QQuickItem*> lamps = cards->childItems();
  // The Repeater is a child of the grid as well and has to be left out.
  lamps.removeIf([](const QQuickItem* item) { return item->objectName() != "lamp"; });
  ASSERT_EQ(lamps.size(), 60);
  for (const double level : {1.0, 0.7, 0.4, 0.1, 0.001}) {
    // The cards' brightness is bound to this property, so one assignment dims them all.
    cards->setProperty("level", level);
    expectReadable(view, lamps, "at " + std::to_string(level));
  }
}

TEST(Gallery, NamesCanBeReadAtEveryMomentOfAMovingScene) {
  GalleryView view({.page = "", .size = {1260, 820}});
  QQuickItem* cards = view.add(R"(Row {
    Repeater {
      model: [["#3C3CFF", "#FFEB3C"], ["#FF64C8", "#FFF8EC", "#8C3CFF"], ["#FF3214", "#3CFF3C"],
              ["#3CA0FF", "#3C3CFF", "#FF3214", "#FFEB3C"], ["#FFF8EC", "#3C3CFF"]]
      DeviceCard {
        colors: modelData
        objectName: "lamp"
        on: true
        period: 3000
        style: GradientFace.Dynamics
        text: "Lamp"
      }
    }
  })");
  ASSERT_TRUE(QTest::qWaitForWindowExposed(&view));
  QList<QQuickItem*> lamps = cards->childItems();
  lamps.removeIf([](const QQuickItem* item) { return item->objectName() != "lamp"; });
  ASSERT_EQ(lamps.size(), 5);
  PreviewClock& clock = PreviewClock::of(view);
  for (int moment = 0; moment < 5; ++moment) {
    // The scene runs for a while and is then held, so that all contrasts belong to the same
    // moment. The clock isn't reset between rounds, and each measures a later point of the
    // movement.
    clock.setEnabled(true);
    QTest::qWait(400);
    clock.setEnabled(false);
    QTest::qWait(250);  // Letters that were about to change have done so.
    expectReadable(view, lamps, "after " + std::to_string(clock.elapsed().count()) + " ms");
  }
}

// Or they would flicker over moving colours.
TEST(Gallery, LettersChangeOnlyForClearlyBetterOnes) {
  GalleryView view({.page = "", .reducedMotion = true});
  QQuickItem* face = view.add("GradientFace { height: 160; lettersFrom: 40; width: 100 }");
  ASSERT_TRUE(QTest::qWaitForWindowExposed(&view));
  // This colour comes twice and must keep the letters it finds: dark ones after white, light ones
  // after blue. The order of the steps is therefore the test itself.
  const QColor either(0xFF, 0x4F, 0x00);
  const struct {
    QColor color;
    bool hasDarkLetters;
  } steps[] = {{Qt::white, true}, {either, true}, {Qt::blue, false}, {either, false}};
  for (const auto& step : steps) {
    face->setProperty("colors", QVariant::fromValue(QList<QColor>{step.color}));
    // Has a frame drawn with the new colours before the choice of letters is read.
    view.grabWindow();
    EXPECT_EQ(face->property("light").toBool(), step.hasDarkLetters)
        << step.color.name().toStdString();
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
    // A picture taken while something still moves would differ from run to run.
    ASSERT_TRUE(comesToRest(view));
    // The stored picture is found by page and language, as in "Cards.en.png" or "Controls.ar.png".
    // Two looks that share both would share one picture.
    EXPECT_TRUE(looksLike(view, STORED_PICTURES + look.page + "." + look.locale + ".png"));
  }
}

TEST(Gallery, CanBeUsedByKeyboardAndHeard) {
  for (const char* page : {"Controls", "Rows", "Cards", "Scenes", "Tiles"}) {
    GalleryView view({.page = page});
    // Being exposed isn't enough here: the focus item can only be relied on in an active window.
    ASSERT_TRUE(QTest::qWaitForWindowActive(&view));
    QSet<QObject*> visited;
    // Ends when Tab arrives at an item for the second time, whether the whole page has been walked
    // or the focus goes round in a part of it. The loop below finds the items that were left out.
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
    // Movement is proved before each rest. Otherwise a page that never moves would pass.
    EXPECT_TRUE(moves(view)) << page;
    view.prefs().setReducedMotion(true);
    EXPECT_TRUE(comesToRest(view)) << page << " moves against the person's wish";
    view.prefs().setReducedMotion(false);
    EXPECT_TRUE(moves(view)) << page;
    // Only the page is hidden; the window stays open and could go on drawing.
    view.rootObject()->setVisible(false);
    EXPECT_TRUE(comesToRest(view)) << page << " moves where nobody sees it";
  }
}
