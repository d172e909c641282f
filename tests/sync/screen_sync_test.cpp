/*
 * Runs whole sync sessions, from a picture or a sound to the frames that simulated lights hear,
 * and compares those frames as hex text. sessionWith() adds the lights, waits until they are known
 * to support rhythm, stores their ids and opens the session; the test then chooses the mode and
 * starts it. Since the clock is the system's, nothing can be stepped, and the tests poll for a
 * state for up to ten seconds.
 */
#include "fake_capture.h"
#include "filled_window.h"
#include "glasstap_c_api.h"
#include "sound_server.h"
#include "sync_fixture.h"

namespace {

constexpr size_t kStrip = 0, kBulb = 1;  // Of ten segments and of one.
constexpr uint32_t kOrange = 0xFF8000, kRed = 0xFF0000, kBlue = 0x0000FF;

}  // namespace

// Real colours take real time.
class ColorSyncTest : public testing::Test, public SyncFixture {
 protected:
  ColorSyncTest() : SyncFixture(std::make_unique<SystemClock>()) {}
  ~ColorSyncTest() override { closeSession(); }

  std::shared_ptr<DesktopSyncSession> sessionWith(const std::vector<size_t>& places) {
    QStringList ids;
    for (const size_t place : places) {
      const auto light = addLight(place);
      const auto& support = light->capabilities();
      EXPECT_TRUE(soon(
          [&] { return support.phoneMicrophoneRhythmSupport() == CapabilitySupport::Supported; }));
      ids << light->deviceId();
    }
    // openSession() is given no lights, so the choice has to be in the settings before it is
    // called.
    SyncSettingsStore(preferences).saveDeviceIds(ids);
    return openSession();
  }

  static bool soon(const std::function<bool()>& holds) { return QTest::qWaitFor(holds, 10'000); }

  // Brightness, transition and color of each segment.
  testing::AssertionResult hears(size_t place, const char* segment) {
    const int segments = place == kStrip ? 10 : 1;
    const QString frame = QString::fromLatin1(segment).repeated(segments) + "01";
    // Only the newest frame counts, so the frames of a fade may pass before the expected one. For
    // the bulb a frame is one segment of six bytes and a closing 01, for the strip ten such
    // segments and the 01.
    if (soon([&] { return !heard[place].isEmpty() && heard[place].last() == frame; }))
      return testing::AssertionSuccess();
    return testing::AssertionFailure() << "It heard " << qPrintable(heard[place].join("\n"));
  }
};

// The real capture plug-in between a screen and simulated lights.
class ScreenSyncTest : public ColorSyncTest {
 protected:
  ScreenSyncTest() { GlasstapCApiRegisterWithRegistrar(plugins.registrar()); }

  const SoundServer soundServer;  // Silent.
};

TEST_F(ColorSyncTest, APausedFilmFadesToItsLastPicture) {
  FakeCapture capture(plugins);
  const auto session = sessionWith({kStrip});
  session->setMode(SyncMode::Video);
  session->setVideoWithAudio(false);
  session->toggleSync(true);
  for (int i = 0; i < 3; ++i) {
    capture.show(qRgb(0, 0, 0));
    QTest::qWait(33);
  }
  // No picture follows this one, so the light must get from black to full white without new input.
  capture.show(qRgb(255, 255, 255));
  // Brightness ff, transition 00, then x and y in 16 bits each: 0x500d / 65535 is 0.3127 and
  // 0x5439 / 65535 is 0.329, which is white.
  EXPECT_TRUE(hears(kStrip, "ff00500d5439"));
  closeSession();  // Before its plug-in.
}

TEST_F(ScreenSyncTest, ALightShowsAWindow) {
  FilledWindow window(kOrange, 0, 0, 300, 200);
  pages.chooseSource =
      [&](QList<CaptureSource> sources) -> QCoro::Task<std::optional<CaptureSource>> {
    // Picks the test's own window by its id among the offered sources. If it is not there, the
    // empty answer leaves the session without a source and the ASSERT below ends the test.
    for (const CaptureSource& source : sources) {
      if (source.id == window.id()) co_return source;
    }
    co_return std::nullopt;
  };
  const auto session = sessionWith({kStrip});
  session->setMode(SyncMode::Game);
  session->setVideoWithAudio(false);
  session->chooseSource();
  ASSERT_TRUE(session->source());
  session->toggleSync(true);
  EXPECT_TRUE(hears(kStrip, "ff009494644a"));
  session->setMaxBrightness(0.5);
  // Half of 255 is 127.5, rounded to 0x80; the color bytes stay as they were.
  EXPECT_TRUE(hears(kStrip, "80009494644a"));
  session->setMaxBrightness(1);
  session->setVideoWithAudio(true);
  EXPECT_TRUE(hears(kStrip, "d90094456485")) << "Silence dims a game";

  // Losing the captured window must both stop the session and clear its source.
  window.Close();
  EXPECT_TRUE(soon([&] { return !session->isRunning(); }));
  EXPECT_FALSE(session->source());
}

TEST_F(ScreenSyncTest, EachLightShowsItsSideOfTheScreen) {
  const FilledWindow left(kRed, 0, 0, 640, 1024), right(kBlue, 640, 0, 640, 1024);
  const auto session = sessionWith({kStrip, kBulb});
  session->setMode(SyncMode::Game);
  session->setVideoWithAudio(false);
  session->toggleSync(true);
  EXPECT_TRUE(hears(kStrip, "ff00b1054eec"));
  EXPECT_TRUE(hears(kBulb, "ff009c4944e1"));
}

TEST_F(ScreenSyncTest, ALightFollowsMusic) {
  const auto session = sessionWith({kStrip});
  // No mode is set here, so the test relies on music being what a session starts with.
  session->setSensitivity(3);
  session->toggleSync(true);
  const auto firstSegmentIs = [&](const char* brightness) {
    return soon(
        [&] { return !heard[kStrip].isEmpty() && heard[kStrip].last().startsWith(brightness); });
  };
  {
    // The tone lasts as long as this block; leaving it brings the silence that the last check
    // needs.
    const PlayedTone tone(100, 0.5f);
    EXPECT_TRUE(firstSegmentIs("ff"));
  }
  // 0x1a is 26 of 255, about a tenth of full brightness.
  EXPECT_TRUE(firstSegmentIs("1a")) << "Silence keeps a glow";
}
