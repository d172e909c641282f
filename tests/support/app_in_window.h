#pragma once

#include <QAccessible>
#include <QDir>

#include "app_view.h"
#include "translation_store.h"
#include "window_user.h"

// The whole application before its window opens: a test can add what is at home already. Its clock
// stands still. Without a plug-in no light can be reached.
class AppAtHome : public WindowUser {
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

  QQuickWindow& window() override { return view; }
  SteppedClock& clock() { return static_cast<SteppedClock&>(*context.clock); }

  void type(const QString& text) {
    for (const QChar letter : text) QTest::keyClick(&view, letter.toLatin1());
  }
  // The word at the edge of the window.
  QString toast() {
    QQuickItem* const panel = visible("toast");
    QAccessibleInterface* const accessible =
        panel ? QAccessible::queryAccessibleInterface(panel) : nullptr;
    return accessible ? accessible->text(QAccessible::Name) : QString();
  }

  AppContext context;
  QQuickView view;
};

// The same in its window, as after the start, for real clicks.
class AppInWindow : public AppAtHome {
 public:
  using AppAtHome::AppAtHome;

 private:
  const bool isOpen_ = open();
};
