// Every page there is, as somebody meets it who has no mouse or sees no screen.
#include <gmock/gmock.h>

#include <QAccessible>

#include "full_home.h"
#include "home_controller.h"
#include "scene_creation_controller.h"
#include "scene_global_controller.h"
#include "scene_library_view.h"
#include "ui_prefs_in_qml.h"

using testing::IsEmpty;

namespace {

// Whether a thing stands on the page or sheet that is on top, or above all pages. The web view's
// have no type information, which the sanitizer takes for a broken object.
__attribute__((no_sanitize("vptr"))) bool isOnTop(const QQuickItem* item) {
  while (item && !item->property("entryId").isValid()) item = item->parentItem();
  // After climbing past the root without meeting an entryId, item is null: such a thing stands
  // above all pages and counts as on top. So does a null that is passed in, for example when an
  // accessible object is no item.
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

// All that a screen reader says, from the top.
QStringList readOut(QAccessibleInterface& spoken) {
  QStringList said;
  for (int i = 0; i < spoken.childCount(); ++i) {
    QAccessibleInterface& child = *spoken.child(i);
    const QString name = child.text(QAccessible::Name);
    if (!name.isEmpty()) said << name;
    said << readOut(child);
  }
  return said;
}

bool hasStop(const QQuickItem& item) {
  const QList<QQuickItem*> children = item.childItems();
  return item.activeFocusOnTab() ||
         std::any_of(children.begin(), children.end(), [](auto* child) { return hasStop(*child); });
}

// Buttons that the keyboard does not come to, though nothing in them does the same.
QStringList unreachableIn(QQuickItem& item) {
  // Ends the walk for all that lies within, too: a transparent item hides its children although
  // their own opacity may still be 1.
  if (!item.isVisible() || !item.isEnabled() || item.opacity() == 0) return {};
  if (item.inherits("QQuickAbstractButton") && item.activeFocusOnTab()) return {};
  QStringList found;
  for (QQuickItem* const child : item.childItems()) found << unreachableIn(*child);
  // The keyboard has other ways to empty a field, and lights without new firmware only stand there.
  const bool isIdle =
      item.objectName() == "field.clear" || item.objectName().startsWith("firmware_center_device_");
  // A button without a stop of its own passes if anything in it can take Tab, since the keyboard
  // then gets to it from within.
  if (item.inherits("QQuickAbstractButton") && !isIdle && !hasStop(item))
    found << item.objectName();
  return found;
}

// Whether what scrolls has come to a place where a person sees the middle of it.
__attribute__((no_sanitize("vptr"))) bool isInSight(const QQuickItem& item) {
  // The middle alone decides: an item of 100 by 40 is judged by its point (50, 20), so one that is
  // cut at the edge may pass.
  const QPointF middle(item.width() / 2, item.height() / 2);
  for (const QQuickItem* above = item.parentItem(); above; above = above->parentItem()) {
    // Qt Quick lets children reach beyond their parent, so ordinary parents say nothing about what
    // is seen. The limits are the views that scroll and, at the very top, the root item. Each of
    // them has to contain the middle, since a list may itself be scrolled out of a page.
    const bool isView = above->inherits("QQuickFlickable") || !above->parentItem();
    if (isView && !above->contains(item.mapToItem(above, middle))) return false;
  }
  return true;
}

// A fresh home for each test, with helpers that press keys in its window. The members are built
// before the body of the constructor, so the program has already started when accessibility is
// switched on, and it is switched off before they are destroyed. Because view refers into home,
// home has to be declared first.
class ByKeyboard : public testing::Test {
 protected:
  ByKeyboard() { QAccessible::setActive(true); }  // As for a screen reader.
  ~ByKeyboard() override { QAccessible::setActive(false); }

  // Where the key leads until it comes round, though it is not on top.
  QStringList stopsBehind(Qt::Key key) {
    QStringList found;
    QSet<const QQuickItem*> seen;  // Some are gone by the end.
    // The condition moves stop on to the item with the focus and ends the round at the first that
    // was met before. A focus that is stuck ends it after one press. No item at all is a stop as
    // well: isOnTop says yes to null, so its name is not asked for.
    for (const QQuickItem* stop; !seen.contains(stop = view.activeFocusItem());) {
      seen << stop;
      if (!isOnTop(stop)) found << stop->objectName();
      QTest::keyClick(&view, key);
    }
    return found;
  }
  void open(const char* name) {
    // Compared as text, since equal literals need not share an address. The name must be in the
    // list: the result is used without a look at whether one was found.
    const auto isMeant = [name](const auto& place) { return !qstrcmp(place.name, name); };
    std::ranges::find_if(FullHome::places, isMeant)->open(home);
  }
  // Another key, so that the next one is not the second of a key that is pressed twice.
  void pause() { QTest::keyClick(&view, Qt::Key_Control); }
  int pages() { return home.app.context.navigator.rowCount(); }
  bool hasSheetOfPage() {
    // Goes by the focus: a sheet that is open but does not hold the focus is not noticed. Climbing
    // past the root leaves null, and the answer is no.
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
      EXPECT_THAT(stopsBehind(key), IsEmpty()) << place.name;
    }
    EXPECT_THAT(unreachableIn(*view.contentItem()), IsEmpty()) << place.name;
    EXPECT_THAT(readOutBehind(*QAccessible::queryAccessibleInterface(&view)), IsEmpty())
        << place.name;
  }
}

TEST_F(ByKeyboard, WhatHasTheFocusIsInSight) {
  view.resize(320, 400);  // As little room as there may be.
  for (const FullHome::Place& place : FullHome::places) {
    home.goHome();
    place.open(home);
    home.app.placeAtRest(*view.activeFocusItem());  // All have their room by then.
    QStringList unseen;
    QSet<const QQuickItem*> seen;
    for (const QQuickItem* stop; !seen.contains(stop = view.activeFocusItem());) {
      seen << stop;
      // The page may scroll a little after the focus has moved, so a stop has up to a second to
      // come into sight before it is noted.
      if (!QTest::qWaitFor([&] { return isInSight(*stop); }, 1000)) unseen << stop->objectName();
      QTest::keyClick(&view, Qt::Key_Tab);
    }
    EXPECT_THAT(unseen, IsEmpty()) << place.name;
  }
}

TEST_F(ByKeyboard, WhatHasTheFocusIsNotBelowAFloatingBar) {
  view.resize(420, 480);
  const struct {
    const char* place;
    const char* bar;
  } cases[] = {{"home, edited", "home.edit.delete"}, {"sync.mode.music", "sync.start"}};
  for (const auto& c : cases) {
    home.goHome();
    open(c.place);
    const QQuickItem* const bar = home.app.find(c.bar);
    home.app.placeAtRest(*bar);
    QStringList hidden;
    // The bar would be found to lie over itself, so it counts as seen from the start, and the
    // round ends there or at the first stop that comes again.
    QSet<const QQuickItem*> seen = {bar};
    for (const QQuickItem* stop; !seen.contains(stop = view.activeFocusItem());) {
      seen << stop;
      const QPointF middle(stop->width() / 2, stop->height() / 2);
      // The middle is taken in the bar's own coordinates: with the bar's top at 400, a stop whose
      // middle is at 420 lands at 20, which is inside a bar 56 high.
      if (bar->contains(stop->mapToItem(bar, middle))) hidden << stop->objectName();
      QTest::keyClick(&view, Qt::Key_Tab);
    }
    EXPECT_THAT(hidden, IsEmpty()) << c.place;
  }
}

TEST_F(ByKeyboard, WhoTurnsBackAtOnceStillSeesWhatHasTheFocus) {
  view.resize(320, 400);  // Not both fit.
  // The constructor has reduced motion, but here the scrolling has to take time, so that the focus
  // can turn back in the middle of it.
  uiPrefsOf(*view.engine()).setReducedMotion(false);
  open("/device-setting");
  QQuickItem* const high = home.app.find("device_setting_rename");
  QQuickItem* const low = home.app.find("device_setting_delete_button");
  ASSERT_TRUE(high && low);
  home.app.placeAtRest(*high);
  low->forceActiveFocus(Qt::TabFocusReason);
  ASSERT_TRUE(QTest::qWaitFor([&] { return isInSight(*low); }));
  home.app.placeAtRest(*low);
  // No wait between these two: the focus returns to the lower item before the way up is done.
  high->forceActiveFocus(Qt::TabFocusReason);
  low->forceActiveFocus(Qt::TabFocusReason);
  // Waits for low to vanish and expects that it does not, so a good run takes the whole 600 ms.
  EXPECT_FALSE(QTest::qWaitFor([&] { return !isInSight(*low); }, 600));
}

TEST_F(ByKeyboard, EscapeClosesWhatIsOnTopAndNothingElse) {
  for (const FullHome::Place& place : FullHome::places) {
    home.goHome();
    place.open(home);
    QTest::keyClick(&view, Qt::Key_Tab);
    // Escape closes a sheet and leaves the pages, or else takes one page away, though the last one
    // stays. Two pages without a sheet leave 1; the first page alone gives max(1, 0) = 1. The Tab
    // before this brings the focus into an open sheet, where hasSheetOfPage looks for it.
    const int left = hasSheetOfPage() ? pages() : std::max(1, pages() - 1);
    QTest::keyClick(&view, Qt::Key_Escape);
    const auto hasClosed = [&] {
      home.app.clock().advance(
          std::chrono::milliseconds(100));  // A light may have to answer first.
      return pages() == left && !hasSheetOfPage();
    };
    EXPECT_TRUE(QTest::qWaitFor(hasClosed)) << place.name;
    QTest::qWait(20);
    EXPECT_EQ(pages(), left) << place.name;
    EXPECT_TRUE(isOnTop(view.activeFocusItem())) << place.name;
  }
}

TEST_F(ByKeyboard, EscapeLeavesAPageAlsoAfterAClickBesideItOnItsWay) {
  uiPrefsOf(*view.engine()).setReducedMotion(false);
  const QQuickItem& below = *home.app.find("area.card.room");
  // Half the width less 4: on a card 200 wide this is 96 to the left of the middle, 4 inside the
  // edge. The click must follow the push at once, while the new page has not yet covered that
  // strip.
  const QPoint place = home.app.placeAtRest(below) - QPoint(int(below.width()) / 2 - 4, 0);
  home.push("/contact-us");
  QTest::mouseClick(&view, Qt::LeftButton, {}, place);
  EXPECT_EQ(pages(), 2);
  QTest::keyClick(&view, Qt::Key_Escape);
  EXPECT_TRUE(QTest::qWaitFor([&] { return pages() == 1; }));
  EXPECT_EQ(home.app.context.navigator.topName(), "/");
}

TEST_F(ByKeyboard, ThePageBeginsWithItsTitle) {
  home.push("/contact-us");
  const QQuickItem* const back = home.app.find("page.back");
  ASSERT_TRUE(QTest::qWaitFor([&] { return isOnTop(back); }));
  EXPECT_EQ(readOut(*QAccessible::queryAccessibleInterface(&view)).mid(0, 4),
            QStringList({"Contact us", "Back", "Contact us", "support@vantrel.example"}));
}

TEST_F(ByKeyboard, WhatStandsAroundTheConsentsBoxTicksIt) {
  open("consent");
  QQuickItem* const box = home.app.find("consent.agreement");
  ASSERT_TRUE(box);
  box->forceActiveFocus(Qt::TabFocusReason);
  QTest::keyClick(&view, Qt::Key_Tab);
  EXPECT_EQ(view.activeFocusItem()->objectName(), "consent.disagree");

  home.app.find("consent.agree")->forceActiveFocus(Qt::TabFocusReason);
  // The box is still empty here, so agreeing leads back to it instead of going on.
  QTest::keyClick(&view, Qt::Key_Return);
  EXPECT_EQ(view.activeFocusItem(), box) << "it says what is missing";
}

TEST_F(ByKeyboard, WhoTurnsThroughTheLibraryHearsWhichSceneItIs) {
  open("preview of the library");
  const auto name = [this] {
    return QAccessible::queryAccessibleInterface(view.activeFocusItem())->text(QAccessible::Name);
  };
  const auto scenes = home.app.context.container.find<SceneLibraryView>()->tiles();
  EXPECT_EQ(name(), scenes[0].name);
  QTest::keyClick(&view, Qt::Key_Right);
  EXPECT_EQ(name(), scenes[1].name);
}

TEST_F(ByKeyboard, EnterKeepsAChosenSpeedAndEscapeDoesNot) {
  open("/finish-create-scene");
  const auto speed = [this] {
    return home.app.context.container.find<SceneCreationController>()->speed();
  };
  const int before = speed();
  // Escape has to come first, for it leaves the speed as it was. With 6 before, the first round
  // goes to 7 and back to 6, and the second goes to 7 and stays. The other way round, the second
  // would begin at 7 and the checks against before would fail.
  for (const Qt::Key key : {Qt::Key_Escape, Qt::Key_Return}) {
    home.scrollAndClick("scene.edit.speed");
    home.app.find("scene.edit.speed.wheel");
    QTest::keyClick(&view, Qt::Key_Down);
    EXPECT_TRUE(QTest::qWaitFor([&] { return speed() == before + 1; }));
    QTest::keyClick(&view, key);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !home.app.shows("scene.edit.speed.wheel"); }));
    EXPECT_EQ(speed(), key == Qt::Key_Escape ? before : before + 1);
  }
}

TEST_F(ByKeyboard, EnterKeepsTheBrightnessOfALight) {
  open("color_picker.mode.standard");
  home.app.find("color_picker.brightness.button")->forceActiveFocus(Qt::TabFocusReason);
  QTest::keyClick(&view, Qt::Key_Return);
  ASSERT_TRUE(home.app.find("color_picker.brightness.slider"));
  const double before = home.strip->brightness();
  QTest::keyClick(&view, Qt::Key_Down);
  QTest::keyClick(&view, Qt::Key_Return);
  EXPECT_TRUE(QTest::qWaitFor([&] { return !home.app.shows("color_picker.brightness.slider"); }));
  // One press of Down is a step of 0.01; a brightness that had not changed would miss by ten times
  // the tolerance.
  EXPECT_NEAR(home.strip->brightness(), before - 0.01, 0.001);
}

TEST_F(ByKeyboard, SlidersGoToTheirEndsAndByLargerSteps) {
  const struct {
    const char* place;
    const char* slider;
    double least;
  } cases[] = {{"/", "home.header.brightness_slider", 0.001},
               {"/finish-create-scene", "scene.edit.brightness.slider", 0.0001}};
  for (const auto& c : cases) {
    home.goHome();
    open(c.place);
    QQuickItem* const slider = home.app.find(c.slider);
    slider->forceActiveFocus(Qt::TabFocusReason);
    const auto valueAfter = [&](Qt::Key key) {
      QTest::keyClick(&view, key);
      home.app.clock().advance(std::chrono::seconds(1));
      return slider->property("value").toDouble();
    };
    // The order matters: PageDown gives 0.9 only from the 1 that End has left. The tolerance is
    // narrow enough to tell the least value from 0, even 0.0001.
    EXPECT_NEAR(valueAfter(Qt::Key_End), 1, 1e-6) << c.slider;
    EXPECT_NEAR(valueAfter(Qt::Key_PageDown), 0.9, 1e-6) << c.slider;
    EXPECT_NEAR(valueAfter(Qt::Key_Home), c.least, 1e-6) << c.slider;
  }
}

TEST_F(ByKeyboard, AnArrowLeadsToTheCardOfTheNextLight) {
  const auto cardOf = [this](const auto& light) {
    return home.app.find("device.card." + light->deviceId() + ".card");
  };
  cardOf(home.bulb)->forceActiveFocus(Qt::TabFocusReason);
  QTest::keyClick(&view, Qt::Key_Tab);  // Its switch.
  // Within the bulb's card the focus was on the switch last. Coming back by arrow must lead to the
  // card itself, not to where the focus was inside it.
  cardOf(home.strip)->forceActiveFocus(Qt::TabFocusReason);
  QTest::keyClick(&view, Qt::Key_Right);
  EXPECT_EQ(view.activeFocusItem(), cardOf(home.bulb));
  QTest::keyClick(&view, Qt::Key_Left);
  QTest::keyClick(&view, Qt::Key_Left);
  EXPECT_EQ(view.activeFocusItem(), cardOf(home.strip));
}

TEST_F(ByKeyboard, WhereAButtonGoesTheNextOneHasTheFocus) {
  home.app.find("home.header.edit")->forceActiveFocus(Qt::TabFocusReason);
  const auto leadsTo = [this](const char* next) {
    QTest::keyClick(&view, Qt::Key_Return);
    return QTest::qWaitFor([&] { return view.activeFocusItem()->objectName() == next; });
  };
  EXPECT_TRUE(leadsTo("home.header.edit_done"));
  EXPECT_TRUE(leadsTo("home.header.edit_done"))
      << "who presses a key twice has not heard of it yet";
  pause();
  EXPECT_TRUE(leadsTo("home.header.add"));

  // Also when it went while another page was open.
  QQuickItem* const notice = home.app.find("firmware_notice_open");
  // The button has the focus, a page covers it, and only then does the notice go. When the page
  // closes, the focus has no old place to return to; any visible stop on the page on top will do.
  notice->forceActiveFocus(Qt::TabFocusReason);
  home.push("/firmware-updates");
  home.app.context.container.find<HomeController>()->firmwareNotice()->dismissVisibleNotices();
  home.app.context.navigator.pop();
  EXPECT_TRUE(QTest::qWaitFor([&] {
    const QQuickItem* const heir = view.activeFocusItem();
    return isOnTop(heir) && heir->isVisible() && heir->activeFocusOnTab();
  }));
}

TEST_F(ByKeyboard, WhatGoesFromACardLeavesTheKeyboardToIt) {
  HomeController& page = *home.app.context.container.find<HomeController>();
  const QString scene = QString::number(home.scene), light = home.strip->deviceId();
  home.scrollAndClick("scene.item." + scene);
  home.strip->storeUpdateModel(FirmwareUpdateTarget{.firmware = {.version = 999}});
  // In both cases end takes away the button that has the focus: the scene loses its edit button
  // when the lights go off, and the light loses its badge when no update is stored. The focus must
  // pass to the card around it.
  const struct {
    QString button, card;
    std::function<void()> end;
  } cases[] = {
      {"scene.edit." + scene, "scene.item." + scene,
       [&] { page.allLights()->setDevicesOnOff(false); }},
      {"firmware_update_badge_" + light, "device.card." + light + ".card",
       [&] { home.strip->storeUpdateModel(std::nullopt); }},
  };
  for (const auto& c : cases) {
    QQuickItem* const button = home.app.find(c.button);
    ASSERT_TRUE(button) << qPrintable(c.button);
    button->forceActiveFocus(Qt::TabFocusReason);
    c.end();
    home.app.clock().advance(std::chrono::seconds(1));
    EXPECT_TRUE(QTest::qWaitFor([&] { return view.activeFocusItem()->objectName() == c.card; }))
        << qPrintable(c.button);
  }
}

TEST_F(ByKeyboard, InALowWindowTheConsentsWordsStandApart) {
  open("consent");
  view.resize(420, 324);
  const QQuickItem* const box = home.app.find("consent.agreement");
  const QQuickItem* words = home.app.find("consent.policy");
  ASSERT_TRUE(box && words);
  EXPECT_TRUE(QTest::qWaitFor([&] { return box->mapToScene({}).y() < 200; }));
  while (words->parentItem() && !words->clip()) words = words->parentItem();
  // By now words is the nearest item, from the text upwards, that cuts off what reaches beyond it.
  // Its lower edge counts, as the text within may be longer.
  EXPECT_LE(words->mapToScene({0, words->height()}).y(), box->mapToScene({}).y());
}

TEST_F(ByKeyboard, BothEntersPressWhatHasTheFocus) {
  for (const Qt::Key key : {Qt::Key_Return, Qt::Key_Enter}) {
    home.goHome();
    for (const char* button : {"home.header.add", "home.add.room"}) {
      QQuickItem* const item = home.app.find(button);
      ASSERT_TRUE(item) << button << key;
      item->forceActiveFocus(Qt::TabFocusReason);
      // The same key may have opened what is shown now; without another key in between, this press
      // would count as its second and be ignored.
      pause();
      QTest::keyClick(&view, key, key == Qt::Key_Enter ? Qt::KeypadModifier : Qt::NoModifier);
    }
    EXPECT_TRUE(home.app.find("area.editor.icon.sofa")) << key;
  }
}

TEST_F(ByKeyboard, WhoComesBackByKeyboardSeesWhereItIs) {
  QQuickItem* const library = home.app.find("home.scene_library.open");
  // The way in is by key both times; the way back alone decides whether the focus is shown.
  for (const bool isByMouse : {false, true}) {
    library->forceActiveFocus(Qt::TabFocusReason);
    QTest::keyClick(&view, Qt::Key_Return);
    QQuickItem* const back = home.app.find("page.back");
    ASSERT_TRUE(back);
    if (isByMouse) {
      home.app.click("page.back");
    } else {
      QTest::keyClick(&view, Qt::Key_Escape);
    }
    ASSERT_TRUE(QTest::qWaitFor([&] { return library->hasActiveFocus(); }));
    EXPECT_EQ(library->property("visualFocus").toBool(), !isByMouse);
  }
}

// It hands on copies of them, without a time.
TEST_F(ByKeyboard, KeysThatAScreenReaderHearsFirstCountAsWell) {
  home.app.find("home.header.edit")->forceActiveFocus(Qt::TabFocusReason);
  for (const char* next : {"home.header.edit_done", "home.header.add"}) {
    for (const auto type : {QEvent::KeyPress, QEvent::KeyRelease}) {
      QKeyEvent copy(type, Qt::Key_Return, Qt::NoModifier);
      QCoreApplication::sendEvent(&view, &copy);
    }
    EXPECT_TRUE(QTest::qWaitFor([&] { return view.activeFocusItem()->objectName() == next; }));
    // The copies carry the time 0, which does not tell how far apart two presses are. So real time
    // has to pass before the next one.
    QTest::qWait(500);  // Somebody listens to what it is.
  }
}

TEST_F(ByKeyboard, AKeyThatIsHeldSwitchesOnce) {
  QQuickItem* const power = home.app.find("home.header.power_toggle");
  bool isOn = power->property("checked").toBool();
  // Starts at 1, since 0 stands for an event without a time. It moves on in the rounds without
  // times as well, so it never goes back.
  quint64 time = 1;
  for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Return}) {
    for (const bool saysThatItRepeats : {true, false}) {
      for (const bool hasTime : {true, false}) {  // Not where a screen reader has heard it first.
        const auto send = [&](QEvent::Type type, bool repeats) {
          QKeyEvent event(type, key, Qt::NoModifier, {}, repeats);
          event.setTimestamp(hasTime ? time : 0);
          QCoreApplication::sendEvent(&view, &event);
        };
        const auto wait = [&](int milliseconds) {
          // Events with a time tell the distance between them by themselves; the others need a
          // real wait.
          if (!hasTime) QTest::qWait(milliseconds);
          time += milliseconds;
        };
        power->forceActiveFocus(Qt::TabFocusReason);
        pause();
        // A held key as it arrives: one press, three pairs of release and press 150 ms apart, and
        // the last release 30 ms later, 480 ms in all. The pairs may come with or without the mark
        // of a repeat, so both are tried. Together they must switch once.
        send(QEvent::KeyPress, false);
        for (int repeat = 0; repeat < 3; ++repeat) {
          wait(150);
          for (const auto type : {QEvent::KeyRelease, QEvent::KeyPress})
            send(type, saysThatItRepeats);
        }
        wait(30);
        send(QEvent::KeyRelease, false);
        QCoreApplication::processEvents();
        isOn = !isOn;
        EXPECT_EQ(power->property("checked").toBool(), isOn) << key << saysThatItRepeats << hasTime;
      }
    }
  }
}

// A second Enter would press whatever the page had the keyboard on last.
TEST_F(ByKeyboard, ATabKeepsTheKeyboard) {
  home.goHome();
  // Tab 1 goes first, as goHome ends on tab 0: so both presses change the tab.
  for (const char* name : {"main.tab.1", "main.tab.0"}) {
    QQuickItem* const tab = home.app.find(name);
    tab->forceActiveFocus(Qt::TabFocusReason);
    pause();
    QTest::keyClick(&view, Qt::Key_Return);
    EXPECT_EQ(view.activeFocusItem(), tab);
  }
}

// Nobody has read by then what the page says, and there is no way back.
TEST_F(ByKeyboard, ASecondEnterStartsNoUpdate) {
  home.strip->storeUpdateModel(FirmwareUpdateTarget{.firmware = {.version = 999}});
  home.app.find("firmware_update_badge_" + home.strip->deviceId())
      ->forceActiveFocus(Qt::TabFocusReason);
  QTest::keyClick(&view, Qt::Key_Return);
  const QQuickItem* const start = home.app.find("firmware_update_start_button");
  ASSERT_TRUE(start);
  // This lifts the guard against a key pressed twice, so it is the update page itself that must
  // not act on the second Enter.
  pause();
  QTest::keyClick(&view, Qt::Key_Return);
  EXPECT_EQ(start->objectName(), "firmware_update_start_button");
}

TEST_F(ByKeyboard, WhatIsChosenIsReadOutAsSuch) {
  const struct {
    const char* place;
    const char* chosen;
    const char* other;
  } cases[] = {
      {"sync.mode.music", "sync.mode.music", "sync.mode.game"},
      {"sync.mode.music", "sync.sensitivity.2", "sync.sensitivity.1"},
      {"sync.mode.music", "main.tab.2", "main.tab.0"},
      {"/area-editor", "area.editor.icon.sofa", "area.editor.icon.bed"},
      {"/device-switch-type", "switch_type_rocker", "switch_type_push"},
      {"color_picker.mode.standard", "color_picker.device.card.C4:5D:83:10:1A:2B",
       "color_picker.device.card.C4:5D:83:10:3C:4D"},
      {"home, edited", "home.edit.light.C4:5D:83:10:1A:2B", "scene.item.100"},
  };
  const auto isChosen = [this](const char* name) {
    const QAccessible::State state =
        QAccessible::queryAccessibleInterface(home.app.find(name))->state();
    // Controls differ in which of the two they report, so either one counts as chosen.
    return state.checked || state.selected;
  };
  for (const auto& c : cases) {
    home.goHome();
    open(c.place);
    EXPECT_TRUE(isChosen(c.chosen)) << c.chosen;
    EXPECT_FALSE(isChosen(c.other)) << c.other;
  }
}
