// Apart from `turns.cpp`, so that whoever shows no window needs no Qt Quick.
#include <QQuickWindow>

#include "turns.h"

void afterFrame(QQuickWindow* window, QObject* owner, std::function<void()> action) {
  QObject::connect(window, &QQuickWindow::frameSwapped, owner, std::move(action),
                   Qt::ConnectionType(Qt::QueuedConnection | Qt::SingleShotConnection));
  window->update();
}
