/*
 * Feeds events of a fake capture to CaptureDiagnostics, first to the controller alone and then
 * through its page in a window, and checks the permission, the measured colour and the request for
 * a relaunch.
 */
#include "capture_diagnostics.h"

#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "app_in_window.h"
#include "fake_capture.h"

namespace {

// Nine equal cells, so whatever part of the grid is measured has this colour, written as
// 0xAARRGGBB.
channel::Map screenOf(int64_t color) {
  const channel::Map field = {
      {"version", 1}, {"columns", 3}, {"rows", 3}, {"colors", channel::List(9, color)}};
  return {{"isCapturing", true}, {"screenColorField", field}};
}

}  // namespace

TEST(CaptureDiagnostics, MeasuresWhatTheScreenShows) {
  PluginChannels plugins;
  FakeCapture capture(plugins);
  capture.permission = 1;
  DesktopCaptureClient client(plugins);
  Container container;
  container.put(makeController<CaptureDiagnostics>(client));
  const auto diagnostics = container.find<CaptureDiagnostics>();
  EXPECT_EQ(diagnostics->sourceTexts().size(), 2);
  EXPECT_EQ(diagnostics->sourceIndex(), 0);
  EXPECT_FALSE(diagnostics->isGranted());
  capture.grant();
  EXPECT_TRUE(diagnostics->isGranted());

  // White has the coordinates of D65. For black the sum that x and y are divided by is zero, and
  // both are expected as 0.
  const struct {
    int64_t color;
    const char* text;
  } cases[] = {
      {0xFFFFFFFF,
       "sRGB 采样色: RGB(255, 255, 255)\nCIE 1931 坐标: x = 0.3127, y = 0.3290 (亮度 Y: 1.000)"},
      {0xFF000000,
       "sRGB 采样色: RGB(0, 0, 0)\nCIE 1931 坐标: x = 0.0000, y = 0.0000 (亮度 Y: 0.000)"},
  };
  for (const auto& c : cases) {
    capture.send(screenOf(c.color));
    QCoreApplication::processEvents();
    EXPECT_EQ(diagnostics->sampleText(), c.text);
  }

  int asked = 0;
  QObject::connect(diagnostics.get(), &CaptureDiagnostics::relaunchWanted, [&] { ++asked; });
  // The capture says it twice, but the page is to ask the user once.
  for (int i = 0; i < 2; ++i) capture.send({{"needsRelaunch", true}});
  QCoreApplication::processEvents();
  EXPECT_EQ(asked, 1);
}

TEST(CaptureDiagnostics, APageStartsTheCaptureAndAsksForARelaunch) {
  const QTemporaryDir home;
  AppInWindow app{QDir(home.path())};
  FakeCapture capture(app.context.plugins);
  app.context.navigator.push("/desktop-sync-debug");
  app.click("debug.start");
  EXPECT_TRUE(capture.methods.contains("startCapture"));
  // The same button starts and stops; this event, with isCapturing set, comes between the two
  // clicks.
  capture.send(screenOf(0xFF3060FF));
  app.click("debug.start");
  EXPECT_EQ(capture.methods.last(), "stopCapture") << "It runs by now";
  capture.send({{"needsRelaunch", true}});
  app.click("relaunch");
  EXPECT_EQ(capture.methods.last(), "relaunchApp");
}
