#pragma once

#include <QAccessible>
#include <QDir>
#include <QQuickItem>
#include <QTest>
#include <tuple>

#include "app_view.h"
#include "translation_store.h"

// The whole application before its window opens: a test can add what is at home already. Its clock
// stands still. Without a plug-in no light can be reached.
class AppAtHome {
 public:
  explicit AppAtHome(const QDir& home, const Settings& settings = {},
                     const MakeBlePlugin& makeBlePlugin = {},
                     const QDateTime& now = QDateTime::currentDateTime(),
                     const QString& language = "en")
      : context(Storage(home.path(), home.path()), makeBlePlugin, settings,
                std::make_unique<SteppedClock>(now)) {
    initTranslations();
    translationStore().setLocale(LocaleCode::fromTag(language));
    context.log.installHook();
    context.log.openFile(context.storage);
  }
  // Throws when no window comes.
  bool open() {
    showApp(context, view);
    view.requestActivate();
    if (!QTest::qWaitForWindowActive(&view)) throw std::runtime_error("No window");
    return true;
  }

  SteppedClock& clock() { return static_cast<SteppedClock&>(*context.clock); }

  // What a person can see and click, by its name; null when it is not there, or comes no more.
  QQuickItem* find(const QString& name) {
    QQuickItem* item = nullptr;
    const auto isThere = [&] { return (item = visibleBelow(view.contentItem(), name)) != nullptr; };
    return QTest::qWaitFor(isThere, 10'000) ? item : nullptr;
  }
  bool shows(const QString& name) { return visibleBelow(view.contentItem(), name) != nullptr; }
  void click(const QString& name) {
    QQuickItem* item = find(name);
    if (!item) throw std::runtime_error("There is no " + name.toStdString());
    QTest::mouseClick(&view, Qt::LeftButton, {}, placeAtRest(*item));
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
  void type(const QString& text) {
    for (const QChar letter : text) QTest::keyClick(&view, letter.toLatin1());
  }
  // The word at the edge of the window.
  QString toast() {
    QQuickItem* const panel = visibleBelow(view.contentItem(), "toast");
    QAccessibleInterface* const accessible =
        panel ? QAccessible::queryAccessibleInterface(panel) : nullptr;
    return accessible ? accessible->text(QAccessible::Name) : QString();
  }

  AppContext context;
  QQuickView view;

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

// The same in its window, as after the start, for real clicks.
class AppInWindow : public AppAtHome {
 public:
  using AppAtHome::AppAtHome;

 private:
  const bool isOpen_ = open();
};
