// Apart from `turns.cpp`, so that whoever shows no window needs no Qt Quick.
#include <QQuickWindow>

#include "turns.h"

void afterFrame(QQuickWindow* window, QObject* owner, std::function<void()> action) {
  constexpr auto once = [](Qt::ConnectionType type) {
    return Qt::ConnectionType(type | Qt::SingleShotConnection);
  };
  // The frame before may still be on its way to the screen: the next one begins where it takes over
  // what the items are now.
  const auto waitForScreen = [=, action = std::move(action)] {
    QObject::connect(window, &QQuickWindow::frameSwapped, owner, action,
                     once(Qt::QueuedConnection));
    window->update();  // Shows the frame also when nothing has changed.
  };
  QObject::connect(window, &QQuickWindow::afterSynchronizing, owner, waitForScreen,
                   once(Qt::DirectConnection));
  window->requestUpdate();
}
