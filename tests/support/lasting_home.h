#pragma once

#include <QEventLoop>
#include <QTemporaryDir>
#include <QTimer>

#include "app_in_window.h"

// The window of the program with lights that are always there, for benchmarks.
struct LastingHome {
  explicit LastingHome(int lights) {
    for (int i = 0; i < lights; ++i) {
      const QString id = QStringLiteral("mock-%1").arg(i);
      context.devices.addDevice(BleDevice::create(i % 8 + 1, id, "Light", context.lightServices));
    }
  }
  void open() {
    showApp(context, view);
    waitForFrame();
  }
  // The program's clock goes with the frames.
  void waitForFrame() {
    QEventLoop loop;
    QObject::connect(&view, &QQuickWindow::frameSwapped, &loop, &QEventLoop::quit,
                     Qt::QueuedConnection);
    loop.exec();
    app.clock().advance(std::chrono::milliseconds(16));
  }
  // Until nothing moves any more.
  void rest() {
    app.clock().advance(std::chrono::seconds(1));
    QEventLoop loop;
    QTimer still;
    still.setSingleShot(true);
    QObject::connect(&still, &QTimer::timeout, &loop, &QEventLoop::quit);
    const auto moved = [&] { still.start(std::chrono::milliseconds(400)); };
    QObject::connect(&view, &QQuickWindow::frameSwapped, &still, moved, Qt::QueuedConnection);
    moved();
    loop.exec();
  }

  QTemporaryDir folder;
  AppAtHome app{QDir(folder.path())};
  AppContext& context = app.context;
  QQuickView& view = app.view;
};
