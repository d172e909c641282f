// Every page there is can be read in every language, and Qt has nothing to complain of.
#include <gmock/gmock.h>

#include <QFontMetricsF>
#include <QRegularExpression>

#include "full_home.h"
#include "ui_prefs_in_qml.h"

namespace {

// A hidden item hides its children as well, so the whole branch is skipped. The opacity of a
// parent doesn't show in a child's own property, which is why it has to be checked on the way
// down.
void visitVisible(QQuickItem& item, const std::function<void(QQuickItem&)>& look) {
  if (!item.isVisible() || item.opacity() == 0) return;
  look(item);
  for (QQuickItem* const child : item.childItems()) visitVisible(*child, look);
}

// Where its letters are, in the window.
QRectF lettersOf(const QQuickItem& text) {
  const double width = text.property("contentWidth").toDouble();
  const double room = text.width() - text.property("leftPadding").toDouble() -
                      text.property("rightPadding").toDouble();
  const int side = text.property("effectiveHorizontalAlignment").toInt();
  // Letters wider than their room stick out on the side away from the alignment. With room 100 and
  // width 120 they start at 0 when aligned left, at -20 when aligned right and at -10 when
  // centred.
  const double start = side == Qt::AlignRight     ? room - width
                       : side == Qt::AlignHCenter ? (room - width) / 2
                                                  : 0;
  return text.mapRectToScene({text.property("leftPadding").toDouble() + start, 0, width,
                              text.property("contentHeight").toDouble()});
}

// Whether a person can bring to sight what does not fit.
bool scrolls(const QQuickItem& item, const char* length, double room) {
  // `length` and `room` must speak of the same direction, such as contentWidth and the width.
  return item.inherits("QQuickFlickable") && item.property(length).toDouble() > room + 1;
}

bool isInside(const QQuickItem& item, const char* type) {
  return item.inherits(type) || (item.parentItem() && isInside(*item.parentItem(), type));
}

// Whether a word goes on in the next line without a hyphen. Chinese and Japanese may.
bool breaksAWord(const QQuickItem& text) {
  if (text.property("lineCount").toInt() < 2) return false;
  const QFontMetricsF font(text.property("font").value<QFont>());
  // Everything outside these three scripts separates words, also digits and hyphens. Chinese and
  // Japanese text leaves only empty strings, which have no width and so never count as broken.
  static const QRegularExpression others("[^\\p{Latin}\\p{Cyrillic}\\p{Arabic}]+");
  const QStringList words = text.property("text").toString().split(others);
  return std::any_of(words.begin(), words.end(), [&](const QString& word) {
    // A word wider than its item can't stand on one line, so in a text of several lines it must
    // have been split.
    return font.horizontalAdvance(word) > text.width() + 1;
  });
}

// Why a text can't be read as a whole; empty when it can.
QString damageOf(const QQuickItem& text) {
  if (text.property("truncated").toBool()) return "ends in dots";
  if (breaksAWord(text)) return "breaks in the middle of a word";
  const QRectF letters = lettersOf(text);
  // A tumbler turns its rows into sight, though it need not be a flickable. What can be scrolled
  // is remembered on the way up, so a scrolling area excuses its own edge and every edge around
  // it, but none further in.
  bool canMoveAside = false, canMoveUp = isInside(text, "QQuickTumbler");
  for (const QQuickItem* around = text.parentItem(); around; around = around->parentItem()) {
    canMoveAside |= scrolls(*around, "contentWidth", around->width());
    canMoveUp |= scrolls(*around, "contentHeight", around->height());
    // Only an item that clips, or the outermost one, can cut letters off. This stands below the
    // two lines about scrolling because an area that scrolls counts even when it doesn't clip.
    if (!around->clip() && around->parentItem()) continue;
    const QRectF room = around->mapRectToScene({0, 0, around->width(), around->height()});
    const double spare = 1;  // For the rounding of letters.
    if (!canMoveAside &&
        (letters.left() < room.left() - spare || letters.right() > room.right() + spare)) {
      return "is cut at the side";
    }
    // The height counts whole lines, including the empty space above and below the letters, so a
    // little more may stick out than at the sides.
    if (!canMoveUp && (letters.top() < room.top() - 4 || letters.bottom() > room.bottom() + 4)) {
      return "is cut above or below";
    }
  }
  return {};
}

// Whether a text below others keeps to the left though people read from the right.
bool isOnWrongSide(const QQuickItem& text) {
  const QQuickItem& column = *text.parentItem();
  // Compares the gaps on both sides. In a column 300 wide, a text 100 wide at x = 0 has 200 free
  // on its right and is wrong; at x = 200 it has none and is right. A text must have a parent to
  // be asked this.
  return text.property("effectiveHorizontalAlignment").toInt() == Qt::AlignRight &&
         column.inherits("QQuickColumn") && column.width() - text.width() - text.x() > text.x() + 1;
}

// Adds to `found` without emptying it. The wrong side is asked first, so a text is reported once
// even if it is cut as well.
void findCutTexts(QQuickItem& shown, const QString& where, QStringList& found) {
  visitVisible(shown, [&](QQuickItem& item) {
    if (!item.inherits("QQuickText") || item.property("text").toString().isEmpty()) return;
    const QString damage = isOnWrongSide(item) ? "stands on the wrong side" : damageOf(item);
    if (damage.isEmpty()) return;
    found << QString("%1: \"%2\" %3").arg(where, item.property("text").toString(), damage);
  });
}

// What still takes its shape is looked at again.
QStringList cutTextsIn(QQuickItem& shown, const QString& where) {
  QStringList cut;
  const auto isWhole = [&] {
    // Each look starts afresh, so what is returned comes from the last look alone. A page that is
    // whole at once costs no waiting; one that stays damaged costs the full two seconds.
    cut.clear();
    findCutTexts(shown, where, cut);
    return cut.isEmpty();
  };
  std::ignore = QTest::qWaitFor(isWhole, 2000);
  return cut;
}

std::vector<const char*> languages() {
#ifdef __SANITIZE_ADDRESS__
  return {"ar"};  // For the code behind the pages one is enough.
#else
  // Arabic is the only one here read from the right, so it alone puts isOnWrongSide() to work.
  return {"en", "de", "fr", "es", "ru", "ar", "ja", "ko", "zh-CN", "zh-TW"};
#endif
}

void expectReadable(FullHome& home) {
  for (const FullHome::Place& place : FullHome::places) {
    // Each place is reached from the home page, so one visit doesn't depend on where the last one
    // ended.
    home.goHome();
    place.open(home);
    QTest::qWait(100);
    QStringList cut = cutTextsIn(*home.app.view.contentItem(), place.name);
    for (QObject* const sheet : home.newSheets()) {
      QMetaObject::invokeMethod(sheet, "open");
      QTest::qWait(30);
      const auto* const content = sheet->property("contentItem").value<QQuickItem*>();
      // Types made in QML carry a suffix after an underscore: Name_QMLTYPE_12 is reported as Name.
      const QString name = sheet->metaObject()->className();
      // Starts at the parent of the content, so that what stands beside the content in the sheet
      // is read too.
      cut << cutTextsIn(*content->parentItem(), name.section('_', 0, 0) + " of " + place.name);
      QMetaObject::invokeMethod(sheet, "close");
    }
    // An expectation, not an assertion, so the remaining places are still visited after a damaged
    // one.
    EXPECT_THAT(cut, testing::IsEmpty());
    EXPECT_THAT(home.takeWarnings(), testing::IsEmpty()) << place.name;
  }
}

class EveryPage : public testing::TestWithParam<const char*> {};

}  // namespace

TEST_P(EveryPage, CanBeReadAsAWhole) {
  FullHome home(GetParam());
  expectReadable(home);
}

INSTANTIATE_TEST_SUITE_P(InAllLanguages, EveryPage, testing::ValuesIn(languages()),
                         [](const auto& info) {
                           // Test names may not contain hyphens: zh-CN becomes zhCN.
                           return QString(info.param).remove('-').toStdString();
                         });

class EveryPageInLargeLetters : public testing::TestWithParam<const char*> {};

TEST_P(EveryPageInLargeLetters, CanBeReadAsAWhole) {
  FullHome home(GetParam());
  // Adds a scene of the user's own, so that the pages have one to show. Both this and the text
  // scale are set before the first page is visited.
  home.app.context.scenes.createCustomScene(
      {.name = "Blütenpracht", .colors = {{.cieX = 0.3, .cieY = 0.3}}, .speed = 6});
  uiPrefsOf(*home.app.view.engine()).setTextScale(1.5);
  expectReadable(home);
}

INSTANTIATE_TEST_SUITE_P(InLanguagesWithLongWords, EveryPageInLargeLetters,
                         testing::Values("de", "fr", "es", "ru"),
                         [](const auto& info) { return std::string(info.param); });
