#include "second_click.h"

#include <QGuiApplication>
#include <QQuickWindow>
#include <QStyleHints>
#include <algorithm>

namespace {

// A button that has gone may keep it, where nobody sees that.
QQuickItem* shownFocus(const QQuickWindow& window) {
  QQuickItem* const focus = window.activeFocusItem();
  return focus && focus->isVisible() ? focus : nullptr;
}

bool isInSheet(const QQuickItem* item) {
  while (item && !item->inherits("QQuickOverlay")) item = item->parentItem();
  return item;
}

// What a click there would reach.
const QQuickItem* clickedAt(const QQuickItem& item, QPointF place) {
  if (!item.isVisible() || !item.isEnabled()) return nullptr;
  QList<QQuickItem*> children = item.childItems();
  std::ranges::reverse(children);
  std::ranges::stable_sort(children, std::ranges::greater(), &QQuickItem::z);
  for (const QQuickItem* const child : children) {
    if (const QQuickItem* const found = clickedAt(*child, place)) return found;
  }
  const bool isClicked = item.inherits("QQuickAbstractButton") || item.inherits("QQuickMouseArea");
  return isClicked && item.contains(item.mapFromScene(place)) ? &item : nullptr;
}

// What a click there would press.
QString buttonAt(const QQuickWindow& window, QPointF place) {
  const QQuickItem* item = clickedAt(*window.contentItem(), place);
  while (item && !item->inherits("QQuickAbstractButton")) item = item->parentItem();
  return item ? item->objectName() : QString();
}

}  // namespace

// Sheets filter the events of their window, too, and would come first.
SecondClick::SecondClick() { QCoreApplication::instance()->installEventFilter(this); }

bool SecondClick::isStray(const QMouseEvent& press, const QQuickWindow& window) const {
  const QQuickItem* const focus = shownFocus(window);
  const bool isSheet = isInSheet(focus);
  const bool hasSheetGone = wasInSheet_ && !isSheet;
  if (focus == focus_ && !hasSheetGone) return false;
  if (!pressedAt_) return false;
  const QStyleHints& hints = *QGuiApplication::styleHints();
  const quint64 passed = press.timestamp() - *pressedAt_;
  const auto interval = quint64(hints.mouseDoubleClickInterval());
  const double way = (press.position() - place_).manhattanLength();
  const int distance = hints.mouseDoubleClickDistance();
  // A sheet is still on its way, perhaps with a question. Nobody reads it that fast, wherever the
  // click lands; a slow hand, or a shaky one, would answer it unread. Where nothing seems to happen
  // people click once more after a while, which is no answer to what can't be taken back.
  const bool isLastWord = buttonAt(window, press.position()) == QLatin1String("confirm.action");
  const quint64 patience = (isLastWord ? 4 : 2) * interval;
  if (isSheet) return passed < interval / 2 || (passed < patience && way < 6 * distance);
  return passed < interval && way < distance &&
         (hasSheetGone || button_.isEmpty() || button_ != buttonAt(window, press.position()));
}

bool SecondClick::eventFilter(QObject* object, QEvent* event) {
  if (object != window()) return false;
  const QQuickWindow& window = *this->window();
  if (event->type() == QEvent::MouseButtonPress) {
    const auto& press = static_cast<const QMouseEvent&>(*event);
    isLost_ = isStray(press, window);
    if (!isLost_) {
      button_ = buttonAt(window, press.position());
      wasInSheet_ = isInSheet(shownFocus(window));
    }
    place_ = press.position();
    pressedAt_ = press.timestamp();
  } else if (event->type() == QEvent::MouseButtonRelease) {
    if (!isLost_) focus_ = shownFocus(window);
  } else if (event->type() != QEvent::MouseButtonDblClick) {
    return false;
  }
  return isLost_;
}

#include "moc_second_click.cpp"
