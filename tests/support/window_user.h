#pragma once

#include <QQuickItem>
#include <QQuickWindow>
#include <QTest>
#include <stdexcept>
#include <tuple>

// Somebody who looks at a window and clicks what is there, by its name.
class WindowUser {
 public:
  virtual ~WindowUser() = default;
  virtual QQuickWindow& window() = 0;

  // What a person can see and click; null when it is not there, or comes no more.
  QQuickItem* find(const QString& name) {
    QQuickItem* item = nullptr;
    return QTest::qWaitFor([&] { return (item = visible(name)) != nullptr; }, 10'000) ? item
                                                                                      : nullptr;
  }
  bool shows(const QString& name) { return visible(name) != nullptr; }
  void click(const QString& name) {
    QQuickItem* item = find(name);
    if (!item) throw std::runtime_error("There is no " + name.toStdString());
    const QPoint place = placeAtRest(*item);
    // What a message covers can be clicked when that has gone.
    std::ignore = QTest::qWaitFor(
        [&] {
          const QQuickItem* const message = visible("toast");
          return !message || !message->contains(message->mapFromScene(place));
        },
        10'000);
    QTest::mouseClick(&window(), Qt::LeftButton, {}, place);
  }
  // Over the middle of an item, with a wheel that only turns up and down. A notch is 120.
  void turnWheel(const QQuickItem& over, int angle) {
    const QPointF place = over.mapToScene({over.width() / 2, over.height() / 2});
    QWheelEvent event(place, window().mapToGlobal(place), {}, {0, angle}, Qt::NoButton, {},
                      Qt::NoScrollPhase, false);
    event.setTimestamp(QDateTime::currentMSecsSinceEpoch());  // Pages tell the speed by it.
    QCoreApplication::sendEvent(&window(), &event);
  }
  // The middle of what may still be sliding into its place. Waits ten seconds at most.
  static QPoint placeAtRest(const QQuickItem& item) {
    QPointF place;
    const auto isAtRest = [&] {
      return std::exchange(place, item.mapToScene({item.width() / 2, item.height() / 2})) == place;
    };
    std::ignore = QTest::qWaitFor([&] { return QTest::qWait(50), isAtRest(); }, 10'000);
    return place.toPoint();
  }

 protected:
  QQuickItem* visible(const QString& name) { return visibleBelow(window().contentItem(), name); }

 private:
  static QQuickItem* visibleBelow(QQuickItem* item, const QString& name) {
    if (!item->isVisible()) return nullptr;
    if (item->objectName() == name) return item;
    for (QQuickItem* child : item->childItems()) {
      if (QQuickItem* found = visibleBelow(child, name)) return found;
    }
    return nullptr;
  }
};
