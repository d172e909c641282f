/*
 * Checks that afterFrame skips a frame already under way, by counting frames as they begin and as
 * they are shown.
 */
#include <gtest/gtest.h>

#include <QQuickWindow>
#include <QTest>
#include <atomic>

#include "turns.h"

TEST(AfterFrame, WaitsForAFrameThatBeganAfterTheCall) {
  std::atomic<int> begun = 0, shown = 0;
  QQuickWindow window;
  window.resize(100, 100);
  window.show();
  ASSERT_TRUE(QTest::qWaitForWindowExposed(&window));
  const auto onFrame = [&](auto signal, auto action) {
    QObject::connect(&window, signal, &window, action, Qt::DirectConnection);
  };
  onFrame(&QQuickWindow::afterSynchronizing, [&] {
    ++begun;
    window.update();  // Or it would show nothing, since nothing has changed.
  });
  // Makes each frame last at least 50 ms, so that the call below falls within one that has begun.
  onFrame(&QQuickWindow::beforeRendering, [] { QThread::msleep(50); });
  onFrame(&QQuickWindow::frameSwapped, [&] { shown = +begun; });
  window.requestUpdate();
  ASSERT_TRUE(QTest::qWaitFor([&] { return begun > 0; }));
  const int before = begun;
  int seen = 0;
  // If that earlier frame were enough, seen would equal before.
  afterFrame(&window, &window, [&] { seen = shown; });
  ASSERT_TRUE(QTest::qWaitFor([&] { return seen > 0; }));
  EXPECT_GT(seen, before);
}
