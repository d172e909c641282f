#pragma once

#include <QWindow>

#include "observable.h"

// Whether a person can see the application. Its window may stand behind others, without the
// keyboard: while a game runs, the lights that follow it are wanted all the more.
class AppLifecycle : public QObject {
  Q_OBJECT
  OBSERVABLE(AppLifecycle, bool, isVisible, storeVisible, true)

 public:
  void follow(const QWindow& window) {
    connect(&window, &QWindow::visibilityChanged, this, [this](QWindow::Visibility visibility) {
      storeVisible(visibility != QWindow::Hidden && visibility != QWindow::Minimized);
    });
  }
};
