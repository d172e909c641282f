// Every control there is, as somebody meets it who hears the program: its name, what it is and how
// it stands; and its own action does what a click does.
#include <gmock/gmock.h>

#include "color_name.h"
#include "full_home.h"
#include "privacy_policy.h"
#include "program_editor_controller.h"
#include "reading_aloud.h"
#include "scene_library_view.h"

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// The object must be alive and have an accessible interface, since Qt answers null otherwise and
// this returns a reference. Qt keeps the interface and deletes it, so callers must not.
QAccessibleInterface& spoken(QObject* object) {
  return *QAccessible::queryAccessibleInterface(object);
}

// Whatever can be worked with, in the order in which it is read out.
QList<QPointer<QQuickItem>> controlsIn(QAccessibleInterface& around) {
  // Guarded pointers, because working one control can destroy another that was found with it; its
  // entry then turns null.
  QList<QPointer<QQuickItem>> found;
  for (int i = 0; i < around.childCount(); ++i) {
    QAccessibleInterface& child = *around.child(i);
    // Leaves out the whole branch, not just this element.
    if (child.state().invisible) continue;
    auto* const item = qobject_cast<QQuickItem*>(child.object());
    // A button counts even if Tab does not stop at it, and so does whatever has a value, such as a
    // slider.
    const bool isControl = item && (item->activeFocusOnTab() || child.valueInterface() ||
                                    child.role() == QAccessible::Button);
    // A disabled item is not listed itself, but its children are still searched. An item comes
    // before what lies inside it.
    if (isControl && item->isEnabled()) found << item;
    found << controlsIn(child);
  }
  return found;
}

// What a screen reader could not say of it.
QStringList missingIn(QQuickItem& item) {
  // Collects everything that is lacking instead of stopping at the first, so one failed run names
  // all gaps of a control. Each control passed in must offer an action interface.
  QAccessibleInterface& control = spoken(&item);
  QStringList missing;
  const auto lacks = [&](const char* what) { missing << item.objectName() + " has no " + what; };
  if (control.text(QAccessible::Name).isEmpty()) lacks("name");
  const QSet<QAccessible::Role> fitting = {
      QAccessible::Button,   QAccessible::CheckBox,  QAccessible::RadioButton,  QAccessible::Slider,
      QAccessible::ComboBox, QAccessible::PageTab,   QAccessible::EditableText, QAccessible::Link,
      QAccessible::Graphic,  QAccessible::StaticText};
  if (!fitting.contains(control.role())) lacks("role");
  // Qt offers to press each of these, and once more where somebody answers.
  const QSet<QAccessible::Role> pressed = {QAccessible::Button, QAccessible::CheckBox,
                                           QAccessible::RadioButton, QAccessible::Link};
  const QStringList actions = control.actionInterface()->actionNames();
  if (pressed.contains(control.role()) &&
      actions.count(QAccessibleActionInterface::pressAction()) < 2) {
    lacks("answer to a press");
  }
  const bool isTicked =
      control.role() == QAccessible::CheckBox || control.role() == QAccessible::RadioButton;
  if (isTicked && !control.state().checkable) lacks("state");
  if (QAccessibleValueInterface* const value = control.valueInterface()) {
    const double least = value->minimumValue().toDouble(), most = value->maximumValue().toDouble();
    const double now = value->currentValue().toDouble();
    // A range needs some width: from 0 to 0 fails even with 0 as its value.
    if (least >= most || now < least || now > most) lacks("range");
    const QString words = control.text(QAccessible::Name) + control.text(QAccessible::Description);
    // One digit in the name or the description will do: “Brightness 40 %” passes, “Brightness”
    // alone does not.
    if (!words.contains(QRegularExpression("\\d"))) lacks("words for its value");
  }
  return missing;
}

// Whoever hears a sheet open wants to know which.
QStringList namelessIn(const QObject& sheet) {
  // Qt appends a suffix to the class name of a type written in QML, as in
  // ImageCreditSheet_QMLTYPE_12. The part before the first underscore is the type's own name.
  const QString kind = QString(sheet.metaObject()->className()).section('_', 0, 0);
  // They are called as what they show, and now they show nothing.
  const QStringList later = {"BluetoothOverlay", "ImageCreditSheet"};
  // A sheet that does not take the focus is not asked for a name.
  if (later.contains(kind) || !sheet.property("focus").toBool()) return {};
  auto* const content = sheet.property("contentItem").value<QQuickItem*>();
  // The name belongs to the item around the content, which is the popup's own, not to the content.
  const bool isNamed = !spoken(content->parentItem()).text(QAccessible::Name).isEmpty();
  return isNamed ? QStringList() : QStringList(kind + " has no name");
}

// Tells what a control says of its state while it is alive.
class Listener {
 public:
  // Qt takes a plain function as its handler, which cannot capture anything, so the control and
  // the words are static. Qt also holds just one handler at a time. Two listeners must therefore
  // never live at once, and each new one starts with an empty list.
  explicit Listener(QObject* control) {
    listened() = control;
    said().clear();
    QAccessible::installUpdateHandler([](QAccessibleEvent* event) {
      if (event->object() != listened() || event->type() != QAccessible::StateChanged) return;
      // Events for other states, such as focus, would otherwise add an “on” or “off” though the
      // tick has not changed.
      if (!static_cast<QAccessibleStateChangeEvent*>(event)->changedStates().checked) return;
      said() << (event->accessibleInterface()->state().checked ? "on" : "off");
    });
  }
  ~Listener() { QAccessible::installUpdateHandler(nullptr); }
  static QStringList& said() {
    static QStringList said;
    return said;
  }

 private:
  static QObject*& listened() {
    static QObject* control = nullptr;
    return control;
  }
};

// One that is ticked changes with a click; one of a few to choose from stays chosen.
void tick(const QPointer<QQuickItem>& item, const std::string& what) {
  QAccessibleInterface& control = spoken(item);
  const bool wasOn = control.state().checked;
  // Some buttons of an exclusive group do not have the radio role, so the property is asked as
  // well.
  const bool isOneOfAFew =
      control.role() == QAccessible::RadioButton || item->property("autoExclusive").toBool();
  // A ticked box is expected to end unticked, an unticked one ticked. A radio button ends ticked
  // whatever it was before.
  const bool wanted = isOneOfAFew || !wasOn;
  const Listener listener(item);
  control.actionInterface()->doAction(QAccessibleActionInterface::toggleAction());
  QTest::qWait(150);  // What was only painted is gone by then.
  // The action may have removed the item, and the control's interface with it. Nothing below may
  // touch it then.
  ASSERT_TRUE(item) << what;
  EXPECT_EQ(bool(control.state().checked), wanted) << what;
  const QStringList news(wanted ? "on" : "off");
  // A change must be told exactly once. A radio button that was already on changes nothing and
  // must stay silent.
  EXPECT_EQ(listener.said(), wanted == wasOn ? QStringList() : news) << what;
}

void move(QAccessibleInterface& control, const std::string& what) {
  QAccessibleValueInterface& value = *control.valueInterface();
  const auto now = [&value] { return value.currentValue().toDouble(); };
  const double least = value.minimumValue().toDouble(), most = value.maximumValue().toDouble();
  // Aims at the half where the value is not: on a range of 0 to 100, 80 leads to 25 and 20 leads
  // to 75. The way is at least a quarter of the range, more than the tenth allowed below, so a
  // control that ignores the call fails. Neither target is the maximum, which leaves room for the
  // step up.
  const double wanted = least + (now() > (least + most) / 2 ? 0.25 : 0.75) * (most - least);
  value.setCurrentValue(wanted);
  EXPECT_NEAR(now(), wanted, 0.1 * (most - least)) << what;
  const double before = now();
  control.actionInterface()->doAction(QAccessibleActionInterface::increaseAction());
  EXPECT_GT(now(), before) << what;
  // Catches a control that shows the new value but steps from its old one. After going from 80 to
  // 25, a step that starts at 80 ends far outside the 20 allowed around 25.
  EXPECT_NEAR(now(), wanted, 0.2 * (most - least)) << what << " goes on from another value";
}

}  // namespace

// Each place is first checked as a whole, and only then are its controls worked, because ticking
// and moving them changes the page.
TEST(EveryControl, SaysWhatItIsAndDoesByItselfWhatAClickDoes) {
  const ReadingAloud reading;
  FullHome home;
  // A control that appears on several pages is worked only where it is met first. What it says of
  // itself is still checked on each page.
  QSet<QString> known;
  for (const FullHome::Place& place : FullHome::places) {
    home.goHome();
    place.open(home);
    QList<QPointer<QQuickItem>> controls;
    QStringList missing;
    // What still comes in is asked again.
    std::ignore = QTest::qWaitFor([&] {
      controls = controlsIn(spoken(&home.app.view));
      missing.clear();
      for (QQuickItem* const item : controls) missing << missingIn(*item);
      return QTest::qWait(50), missing.isEmpty();
    });
    for (QObject* const sheet : home.newSheets()) missing << namelessIn(*sheet);
    EXPECT_THAT(missing, IsEmpty()) << place.name;

    for (const auto& item : controls) {
      // An earlier control may have closed or rebuilt a part of the page, so an entry can be null
      // by now.
      if (!item || known.contains(item->objectName())) continue;
      known << item->objectName();
      const std::string what = place.name + std::string(", ") + item->objectName().toStdString();
      if (spoken(item).state().checkable) tick(item, what);
      // Asked again, as the tick just made may have removed the item.
      if (item && spoken(item).valueInterface()) move(spoken(item), what);
    }
  }
}

TEST(ScreenReader, PressesButtonsAndCards) {
  const ReadingAloud reading;
  FullHome home;
  const auto press = [&](const QString& name) {
    spoken(home.app.find(name))
        .actionInterface()
        ->doAction(QAccessibleActionInterface::pressAction());
  };
  press("device.card." + home.strip->deviceId() + ".card");
  EXPECT_EQ(home.app.context.navigator.topName(), "/color-picker");
  press("color_picker.top.done");
  // An action reaches a control without the mouse, so a disabled button must refuse it by itself.
  // The same press after enabling it shows that only the disabling held it back.
  home.app.find("home.header.add")->setEnabled(false);
  press("home.header.add");
  EXPECT_FALSE(home.app.shows("home.add.room"));
  home.app.find("home.header.add")->setEnabled(true);
  press("home.header.add");
  press("home.add.room");
  press("area.editor.icon.bed");
  // Waits, since the tick need not be there as soon as the press returns.
  EXPECT_TRUE(QTest::qWaitFor(
      [&] { return spoken(home.app.find("area.editor.icon.bed")).state().checked; }));
}

// The browser is built without what the sanitizer knows types by.
[[gnu::no_sanitize("vptr")]] static bool saysMuch(QAccessibleInterface& around) {
  // Searches depth first and stops at the first visible element whose name is longer than 100
  // characters. Running text gets there, while the short label of a button does not.
  if (around.state().invisible) return false;
  if (around.text(QAccessible::Name).size() > 100) return true;
  for (int i = 0; i < around.childCount(); ++i) {
    QAccessibleInterface* const child = around.child(i);
    // A child may be null here and is passed over.
    if (child && saysMuch(*child)) return true;
  }
  return false;
}

TEST(PrivacyPolicy, IsReadAloud) {
  const ReadingAloud reading;
  FullHome home;
  openPrivacyPolicy(home.app.context.navigator, home.app.context.notices, "Privacy");
  EXPECT_TRUE(QTest::qWaitFor([&] { return saysMuch(spoken(&home.app.view)); }, 20'000));
}

TEST(EditedHome, TellsWhatWillBeDeleted) {
  const ReadingAloud reading;
  FullHome home;
  home.app.click("home.header.edit");
  home.scrollAndClick("scene.item.100");
  home.scrollAndClick("home.edit.light." + home.bulb->deviceId());
  // The scene was chosen first, yet the lamp is named first: the order is not that of the clicks.
  EXPECT_EQ(spoken(home.app.find("home.edit.delete")).text(QAccessible::Description),
            home.bulb->name() + ", Dusk");
  EXPECT_EQ(spoken(home.app.find("scene.item.100")).role(), QAccessible::CheckBox)
      << "others can be chosen beside it";
}

TEST(ColorPicker, SaysNothingOfThePageThatWasLeft) {
  const ReadingAloud reading;
  FullHome home;
  home.pushFor(home.strip, "/color-picker");
  home.app.click("color_picker.mode.temperature");
  const Announcements announced;
  home.app.find("color_picker.pin.active")->forceActiveFocus(Qt::TabFocusReason);
  QTest::keyClick(&home.app.view, Qt::Key_Up);
  // The words may be held back for a moment, so the app's clock is moved on before they are looked
  // for.
  home.app.clock().advance(1s);
  // Shows that a temperature is spoken while its page is open. Without this, the silence expected
  // at the end would prove nothing.
  EXPECT_THAT(announced.said().join(u'|').toStdString(), HasSubstr(" K"));
  home.app.click("color_picker.mode.standard");
  Announcements::said().clear();
  // Changes the light itself, after its temperature page was left. Waiting in both the app's time
  // and real time gives a late message the chance to appear.
  home.strip->selectTemperatureMode(5000);
  home.app.clock().advance(1s);
  QTest::qWait(50);
  EXPECT_THAT(announced.said(), IsEmpty());
}

TEST(PreviewOfAScene, SaysItsColorsAlsoOnceTheyAreShuffled) {
  const ReadingAloud reading;
  FullHome home;
  home.push("/scene-pod");
  const auto library = home.app.context.container.find<SceneLibraryView>();
  const auto tiles = library->tiles();
  // The library must hold a tile with five colors, for the result is used without a further look.
  const auto tile =
      std::ranges::find_if(tiles, [](const LibraryTile& tile) { return tile.colors.size() == 5; });
  const auto whatIsSaid = [&] {
    // Read anew at each call, so the same function gives the old order before the shuffle and the
    // new one after it.
    const LibraryTile shown = library->tiles()[tile->place];
    QStringList names;
    for (const QColor& color : shown.colors) names << nameOfColor(color);
    return shown.name + ": " + names.join(", ");
  };
  const Announcements announced;
  library->preview(tile->place);
  const QString first = whatIsSaid();
  home.app.click("scene_gallery.preview.shuffle");
  EXPECT_NE(whatIsSaid(), first);
  // Exactly two messages, in this order: one for opening the preview, one for the shuffle.
  EXPECT_THAT(announced.said(), ElementsAre(first, whatIsSaid()));
}

TEST(WhatOthersSee, IsSaid) {
  const ReadingAloud reading;
  FullHome home;
  const QString scene = home.app.context.scenes.findById(home.scene)->name;
  const struct {
    const char* what;
    std::function<void()> happens;
    QString words;
  } cases[] = {
      {"a program is saved",
       [&] {
         home.push("/program/editor",
                   QVariant::fromValue(ProgramEditorArguments{.device = home.strip}));
         home.app.click("program.editor.save");
       },
       ", Wake Up, "},
      {"a scene is saved",
       [&] {
         home.push("/finish-create-scene", {}, {{"scene", home.scene}});
         home.app.click("scene.edit.save");
       },
       "Scene updated: " + scene},
      {"a room is saved",
       [&] {
         home.push("/area-editor", "room");
         home.app.click("area.editor.save");
       },
       "Save: "},
      {"a lamp wakes somebody",
       [&] {
         // The timer is due 5 seconds from now and the clock jumps 10, so a timer set for 1005 is
         // passed on the way from 1000 to 1010.
         const int64_t now = home.app.clock().now().toSecsSinceEpoch();
         toFuture(home.bulb->saveTimerWakeSleepSlot({.timestamp = now + 5, .enabled = true}));
         home.app.clock().advance(10s);
       },
       home.bulb->name() + ": Wake Up"},
  };
  for (const auto& c : cases) {
    const Announcements announced;
    c.happens();
    home.app.clock().advance(10s);
    // The words need only occur somewhere, because other things may be announced along with them.
    EXPECT_THAT(announced.said().join(u'|').toStdString(), HasSubstr(c.words.toStdString()))
        << c.what;
    // The next case starts from the home page again, not from where this one ended.
    home.goHome();
  }
}

TEST(PageOfALight, SaysWhatAPressHasChangedAndHowToKeepIt) {
  const ReadingAloud reading;
  FullHome home;
  const Announcements announced;
  home.pushFor(home.strip, "/device-time-adjust");
  home.app.click("fade_time_on.plus");
  home.app.click("fade_time_on.plus");
  // Two presses make three messages. The hint on saving comes once, before the first value, and
  // each press then tells the duration it has led to.
  EXPECT_THAT(announced.said(), ElementsAre("Not saved yet. To save it, press “Done”.",
                                            "Duration 3 s", "Duration 4 s"));
}
