#include <QRegularExpression>

#include "fake_capture.h"
#include "filled_window.h"
#include "glasstap_c_api.h"
#include "sound_server.h"
#include "sync_fixture.h"

namespace {

constexpr size_t kStrip = 0, kBulb = 1;  // Of ten segments and of one.
constexpr uint32_t kOrange = 0xFF8000, kRed = 0xFF0000, kBlue = 0x0000FF;

bool comesTrue(const std::function<bool()>& holds) { return QTest::qWaitFor(holds, 60'000); }

}  // namespace

// Two simulated lights in real time, for colours fade and sound swells. All tests share them: to
// connect them takes a while, and what waits for them may outlast a test.
class ScreenSyncTest : public testing::Test {
 protected:
  ScreenSyncTest() : room(theRoom()) {
    room.heard.clear();
    room.preferences.set("music_sync_video_with_audio", false);
    room.preferences.set("music_sync_max_brightness", 1);
  }
  ~ScreenSyncTest() override { room.closeSession(); }

  std::shared_ptr<DesktopSyncSession> sessionWith(const std::vector<size_t>& places,
                                                  SyncMode mode) {
    QStringList ids;
    for (const size_t place : places) ids << room.radio->light(place).address();
    SyncSettingsStore(room.preferences).saveDeviceIds(ids);
    const auto session = room.openSession();
    session->setMode(mode);
    return session;
  }

  // Brightness, transition and color of each segment.
  testing::AssertionResult hears(size_t place, const char* segment) {
    const int segments = room.radio->light(place).model().segments;
    const QString frame = QString::fromLatin1(segment).repeated(segments) + "01";
    const QStringList& heard = room.heard[place];
    if (comesTrue([&] { return !heard.isEmpty() && heard.last() == frame; })) {
      return testing::AssertionSuccess();
    }
    return testing::AssertionFailure() << "It heard " << qPrintable(heard.join('\n'));
  }

  SyncFixture& room;

 private:
  static SyncFixture& theRoom() {
    static auto* const room = [] {
      auto* const room = new SyncFixture(std::make_unique<SystemClock>());
      for (const size_t place : {kStrip, kBulb}) {
        const auto light = room->addLight(place);
        const auto& can = light->capabilities();
        EXPECT_TRUE(comesTrue([&] {
          return can.phoneMicrophoneRhythmSupport() == CapabilitySupport::Supported &&
                 can.rhythmSegmentCount() == room->radio->light(place).model().segments;
        }));
      }
      return room;
    }();
    return *room;
  }
};

TEST_F(ScreenSyncTest, APausedFilmFadesToItsLastPicture) {
  FakeCapture capture(room.plugins);
  const auto session = sessionWith({kStrip}, SyncMode::Video);
  session->toggleSync(true);
  for (int i = 0; i < 3; ++i) {
    capture.show(qRgb(0, 0, 0));
    QTest::qWait(33);
  }
  capture.show(qRgb(255, 255, 255));
  // Bright, and white but for the last digit.
  const QRegularExpression white("^(ff00500.543.){10}01$");
  const QStringList& heard = room.heard[kStrip];
  EXPECT_TRUE(comesTrue([&] { return heard.indexOf(white) >= 0; }));
  room.closeSession();  // Before its plug-in.
}

// With the real plug-in between the screen and the lights.
class CaptureSyncTest : public ScreenSyncTest {
 protected:
  CaptureSyncTest() {
    static const bool isRegistered = [this] {
      GlasstapCApiRegisterWithRegistrar(room.plugins.registrar());
      return true;
    }();
    Q_UNUSED(isRegistered)
  }

  const SoundServer soundServer;  // Silent.
};

TEST_F(CaptureSyncTest, ALightShowsAWindow) {
  FilledWindow window(kOrange, 0, 0, 300, 200);
  room.pages.chooseSource =
      [&](QList<CaptureSource> sources) -> QCoro::Task<std::optional<CaptureSource>> {
    for (const CaptureSource& source : sources) {
      if (source.id == window.id()) co_return source;
    }
    co_return std::nullopt;
  };
  const auto session = sessionWith({kStrip}, SyncMode::Game);
  session->chooseSource();
  ASSERT_TRUE(session->source());
  session->toggleSync(true);
  EXPECT_TRUE(hears(kStrip, "ff009494644a"));
  session->setMaxBrightness(0.5);
  EXPECT_TRUE(hears(kStrip, "80009494644a"));
  session->setMaxBrightness(1);
  session->setVideoWithAudio(true);
  EXPECT_TRUE(hears(kStrip, "d90094456485")) << "Silence dims a game";

  window.Close();
  EXPECT_TRUE(comesTrue([&] { return !session->isRunning(); }));
  EXPECT_FALSE(session->source());
}

TEST_F(CaptureSyncTest, EachLightShowsItsSideOfTheScreen) {
  const FilledWindow left(kRed, 0, 0, 640, 1024), right(kBlue, 640, 0, 640, 1024);
  const auto session = sessionWith({kStrip, kBulb}, SyncMode::Game);
  session->toggleSync(true);
  EXPECT_TRUE(hears(kStrip, "ff00b1054eec"));
  EXPECT_TRUE(hears(kBulb, "ff009c4944e1"));
}

TEST_F(CaptureSyncTest, ALightFollowsMusic) {
  const auto session = sessionWith({kStrip}, SyncMode::Music);
  session->setSensitivity(3);
  session->toggleSync(true);
  const auto firstSegmentIs = [&](const char* brightness) {
    const QStringList& heard = room.heard[kStrip];
    return comesTrue([&] { return !heard.isEmpty() && heard.last().startsWith(brightness); });
  };
  {
    const PlayedTone tone(100, 0.5f);
    EXPECT_TRUE(firstSegmentIs("ff"));
  }
  EXPECT_TRUE(firstSegmentIs("1a")) << "Silence keeps a glow";
}
