/*
 * Opens sheets and toasts of the gallery and treats them as a person would, with clicks, keys and
 * the clipboard, then checks their signals, texts and places. OpenSheet lets a test go on once its
 * window is active and the sheet has opened, as keys need an active window. An answer is followed
 * by a wait for the finished signal, which carries the result. Where storing a name takes a while,
 * the test plays the owner of the sheet and invokes fail or finish itself.
 */
#include <gmock/gmock.h>

#include <QClipboard>
#include <QQuickItem>
#include <QSignalSpy>
#include <QTest>

#include "gallery_view.h"
#include "reading_aloud.h"

namespace {

// One sheet of the gallery, open.
class OpenSheet {
 public:
  explicit OpenSheet(const char* name, QSize size = GalleryLook().size)
      : view({.page = "Sheets", .shown = name, .reducedMotion = true, .size = size}),
        sheet(view.part<>(name)),
        finished(sheet, SIGNAL(finished(QVariant))) {
    EXPECT_TRUE(QTest::qWaitForWindowActive(&view));
    EXPECT_TRUE(QTest::qWaitFor([&] { return sheet->property("opened").toBool(); }));
  }

  // Searches by object name below the sheet and gives null if there is no such part, which the
  // callers do not expect.
  QQuickItem* part(const char* name) const { return sheet->findChild<QQuickItem*>(name); }
  void click(const char* name) {
    const QQuickItem* item = part(name);
    const QPointF middle = item->mapToScene(item->boundingRect().center());
    QTest::mouseClick(&view, Qt::LeftButton, {}, middle.toPoint());
  }
  // True once finished was ever sent. After a second opening it would be true at once, so the
  // count has to be compared there.
  bool closes() {
    return QTest::qWaitFor([this] { return !finished.isEmpty(); });
  }
  bool isOpen() const { return sheet->property("opened").toBool(); }

  // The order matters: the sheet is looked up in the view, and the spy listens to the sheet.
  GalleryView view;
  QObject* sheet;
  QSignalSpy finished;
};

}  // namespace

TEST(ConfirmSheet, ActsOnlyOnTheAction) {
  const struct {
    const char* what;
    std::function<void(OpenSheet&)> answer;
    int confirmed;
  } cases[] = {
      {"the action", [](OpenSheet& sheet) { sheet.click("confirm.action"); }, 1},
      {"cancel", [](OpenSheet& sheet) { sheet.click("confirm.cancel"); }, 0},
      {"Escape", [](OpenSheet& sheet) { QTest::keyClick(&sheet.view, Qt::Key_Escape); }, 0},
      {"a tap beside it",
       [](OpenSheet& sheet) {
         QTest::mouseClick(&sheet.view, Qt::LeftButton, {}, {200, 40});
       },
       0}};
  for (const auto& c : cases) {
    // A new sheet for each answer, so that one case leaves no focus or signals to the next.
    OpenSheet sheet("confirm");
    QSignalSpy confirmed(sheet.sheet, SIGNAL(confirmed()));
    c.answer(sheet);
    // Every answer has to close the sheet, and the count below tells the action from the other
    // three.
    EXPECT_TRUE(sheet.closes()) << c.what;
    EXPECT_EQ(confirmed.size(), c.confirmed) << c.what;
  }
}

TEST(ConfirmSheet, EnterNeverActsOnItsOwn) {
  OpenSheet sheet("confirm");
  const QSignalSpy confirmed(sheet.sheet, SIGNAL(confirmed()));
  // The first round makes the action the last thing used, so the second shows whether Return would
  // find it still ready.
  sheet.click("confirm.action");
  ASSERT_TRUE(sheet.closes());
  QMetaObject::invokeMethod(sheet.sheet, "open");
  QTest::keyClick(&sheet.view, Qt::Key_Return);
  // Return does end the second round, but the count of confirmations stays at the 1 from the
  // click.
  EXPECT_TRUE(QTest::qWaitFor([&] { return sheet.finished.size() == 2; }));
  EXPECT_EQ(confirmed.size(), 1) << "the first time";
}

TEST(ConfirmSheet, ItsAnswersAreInSightInALowWindow) {
  OpenSheet sheet("confirm", {420, 220});
  const auto bottomOf = [&](const char* name) {
    const QQuickItem* const item = sheet.part(name);
    return item->mapToScene({0, item->height()}).y();
  };
  EXPECT_LE(bottomOf("confirm.action"), 220);
  EXPECT_LE(bottomOf("confirm.cancel"), 220);
  // Moving down the text shifts the note up, so its lower edge must get a smaller y.
  const double below = bottomOf("confirm.note");
  QTest::keyClick(&sheet.view, Qt::Key_Down);
  EXPECT_LT(bottomOf("confirm.note"), below) << "what it asks can be read by keyboard";
  sheet.click("confirm.cancel");
  EXPECT_TRUE(sheet.closes());
}

TEST(RenameSheet, SavesOnlyAnotherNameThatFits) {
  // Made before the sheet and gone after it, so it covers the sheet's whole life.
  const ReadingAloud reading;
  OpenSheet sheet("rename");
  // The name without outer blanks is what counts: 32 letters and a blank are 33 characters typed
  // but 32 to store. A different case makes a different name.
  const struct {
    QString typed, state;
    bool canSave;
  } cases[] = {{"Kitchen", "No changes", false},
               {"  Kitchen ", "No changes", false},
               {"", "Name cannot be empty", false},
               {"   ", "Name cannot be empty", false},
               {"kitchen", "", true},
               {QString(32, 'x'), "", true},
               {QString(32, 'x') + ' ', "", true},
               {QString(33, 'x'), "", false}};
  for (const auto& c : cases) {
    sheet.part("rename.field")->setProperty("text", c.typed);
    EXPECT_EQ(sheet.part("rename.state")->property("text").toString(), c.state)
        << qPrintable(c.typed);
    EXPECT_EQ(sheet.part("rename.save")->isEnabled(), c.canSave) << qPrintable(c.typed);
    // Return would start to save such a name, and the rounds after it need a sheet that is idle.
    if (c.canSave) continue;
    const Announcements announced;
    QTest::keyClick(&sheet.view, Qt::Key_Return);
    // A name that is too long has no words in its state, so the count is read out instead: 33/32.
    EXPECT_EQ(announced.said(), QStringList(c.state.isEmpty() ? "33/32" : c.state));
  }
}

TEST(RenameSheet, ANameThatWasCopiedFromSeveralLinesHasOne) {
  OpenSheet sheet("rename");
  // A tab, a line feed, and a carriage return with line feed each become one blank. The line feed
  // at the end does too, which the x typed behind it makes visible.
  QGuiApplication::clipboard()->setText("Evening\tlight\nby the\r\nlake\n");
  // The old name is gone from the result, so pasting replaces it and does not add to it.
  QTest::keyClick(&sheet.view, Qt::Key_V, Qt::ControlModifier);
  QTest::keyClick(&sheet.view, Qt::Key_X);
  EXPECT_EQ(sheet.part("rename.field")->property("text"), "Evening light by the lake x");
}

TEST(RenameSheet, KeepsWhatWasTypedWhenItCannotBeStored) {
  OpenSheet sheet("failed");
  QSignalSpy save(sheet.sheet, SIGNAL(save(QString)));
  sheet.part("rename.field")->setProperty("text", " Desk ");
  QTest::keyClick(&sheet.view, Qt::Key_Return);
  ASSERT_EQ(save.size(), 1);
  // The signal carries the trimmed name, while the field keeps the blanks as typed, also after a
  // failure.
  EXPECT_EQ(save[0][0], "Desk");
  QTest::keyClick(&sheet.view, Qt::Key_Return);
  EXPECT_EQ(save.size(), 1) << "is being stored already";

  // The owner's answer that storing failed. It also ends the wait, so that the next click on save
  // sends the signal again.
  QMetaObject::invokeMethod(sheet.sheet, "fail", Q_ARG(QVariant, "The disk is full"));
  EXPECT_TRUE(sheet.isOpen());
  EXPECT_EQ(sheet.part("rename.state")->property("text").toString(), "The disk is full");
  EXPECT_EQ(sheet.part("rename.field")->property("text").toString(), " Desk ");

  sheet.click("rename.save");
  EXPECT_EQ(save.size(), 2);
  // Only this answer closes the sheet, and its value is what finished passes on.
  QMetaObject::invokeMethod(sheet.sheet, "finish", Q_ARG(QVariant, "Desk"));
  ASSERT_TRUE(sheet.closes());
  EXPECT_EQ(sheet.finished[0][0], "Desk");
}

TEST(Toast, LeavesRoomForThePageWhateverItSays) {
  GalleryView view({.page = "", .reducedMotion = true});
  // 29 characters, a hundred times over.
  view.add("Toast { Component.onCompleted: show('A server tells a long story. '.repeat(100)) }");
  const auto* toast = view.contentItem()->findChild<QQuickItem*>("toast");
  ASSERT_TRUE(toast);
  // Waits for the text to be laid out, since a toast without height would pass the limit below for
  // nothing.
  const auto isShown = [&] { return toast->isVisible() && toast->height() > 100; };
  ASSERT_TRUE(QTest::qWaitFor(isShown));
  EXPECT_LT(toast->height(), 300);
}

TEST(Toast, StaysUntilItIsReadOrClickedAway) {
  GalleryView view({.page = "", .reducedMotion = true});
  // Lies under the toast and receives the clicks that the toast does not take.
  QQuickItem* const below = view.add("MouseArea { anchors.fill: parent }");
  QSignalSpy reached(below, SIGNAL(clicked(QQuickMouseEvent*)));
  const struct {
    const char* words;
    bool isStillThere;
  } cases[] = {{"Copied", false},
               {"There is no connection to the reading lamp yet. Is its wall switch on?", true}};
  for (const auto& c : cases) {
    const QByteArray show = QByteArray("Component.onCompleted: show('") + c.words + "', 100)";
    // Deleted at the end of each round, so the search by name finds the toast of this round.
    const std::unique_ptr<QQuickItem> item(view.add("Toast { " + show + " }"));
    const auto* panel = view.contentItem()->findChild<QQuickItem*>("toast");
    ASSERT_TRUE(QTest::qWaitFor([&] { return panel->isVisible(); }));
    QTest::qWait(1000);
    // Both were shown with the same 100, yet the longer words are still there after a second: the
    // time grows with the text.
    EXPECT_EQ(panel->isVisible(), c.isStillThere) << c.words;
    const QPointF middle = panel->mapToScene({panel->width() / 2, panel->height() / 2});
    QTest::mouseClick(&view, Qt::LeftButton, {}, middle.toPoint());
    // The first click goes through to the page, because the toast is gone. The second is taken by
    // the toast, so the count stays at 1.
    EXPECT_EQ(reached.size(), 1) << c.words;  // Of the first, which is gone.
    EXPECT_TRUE(QTest::qWaitFor([&] { return !panel->isVisible(); }, 1000));
  }
}
