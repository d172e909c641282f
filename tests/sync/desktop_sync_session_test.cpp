#include "desktop_sync_session.h"

#include "fake_capture.h"
#include "sync_fixture.h"

namespace {

// What a white light hears: brightness, transition and color of each segment.
QString white(int brightness, int segments = 10) {
  return (QStringLiteral("%1").arg(brightness, 2, 16, QLatin1Char('0')) + "00500d5439")
             .repeated(segments) +
         "01";
}

QRgb gray(int level) { return qRgb(level, level, level); }

QStringList plainColors() { return {QCoreApplication::applicationDirPath() + "/plain/tintmill"}; }

}  // namespace

class DesktopSyncSessionTest : public testing::Test, public SyncFixture {
 protected:
  static constexpr size_t kStrip = 0, kBulb = 1;  // Of ten segments and of one.

  DesktopSyncSessionTest() : SyncFixture(std::make_unique<SteppedClock>(), plainColors()) {
    QObject::connect(
        &notices, &Notices::noticeRequested,
        [this](const QString& title, const QString& message) { told << title + ": " + message; });
  }
  ~DesktopSyncSessionTest() override {
    closeSession();
    stepped().advance(60s);  // Nothing that still waits may outlive the clock.
  }

  SteppedClock& stepped() { return static_cast<SteppedClock&>(*clock); }

  // A session with these lights, ready to start.
  std::shared_ptr<DesktopSyncSession> sessionWith(const std::vector<size_t>& places,
                                                  SyncMode mode) {
    QStringList ids;
    for (const size_t place : places) ids << addLight(place)->deviceId();
    stepped().advance(20s);
    SyncSettingsStore(preferences).saveDeviceIds(ids);
    const auto session = openSession();
    session->setMode(mode);
    session->setVideoWithAudio(false);
    return session;
  }
  void start(DesktopSyncSession& session) {
    session.toggleSync(true);
    stepped().advance(0ms);
    ASSERT_TRUE(session.isRunning());
    capture.methods.clear();
  }
  void showFor(Clock::Milliseconds time, QRgb color) {
    for (auto passed = 0ms; passed < time; passed += 33ms) {
      capture.show(color);
      stepped().advance(33ms);
    }
  }

  FakeCapture capture{plugins};
  QStringList told;
};

TEST_F(DesktopSyncSessionTest, LightsShowTheGameUntilItEnds) {
  const auto session = sessionWith({kStrip}, SyncMode::Game);
  start(*session);
  EXPECT_EQ(session->source()->title, "Primary Display") << "Screens come before windows";
  EXPECT_EQ(*capture.lastStart.Find("targetId"), channel::Value(int64_t(5)));
  showFor(500ms, gray(200));
  EXPECT_EQ(heard[kStrip].last(), white(200));
  EXPECT_EQ(session->previewColors().size(), 10);
  session->setMaxBrightness(0.5);
  showFor(500ms, gray(200));
  EXPECT_EQ(heard[kStrip].last(), white(100));

  session->toggleSync(false);
  stepped().advance(1s);
  const auto count = heard[kStrip].size();
  showFor(500ms, gray(0));
  EXPECT_EQ(heard[kStrip].size(), count) << "Nothing after the stop";
  EXPECT_TRUE(session->previewColors().isEmpty());
}

TEST_F(DesktopSyncSessionTest, LightsShowAfterwardsWhatAPersonWants) {
  const auto session = sessionWith({kStrip}, SyncMode::Game);
  const auto light = devices.devices().first();
  const SimulatedLamp::Glow& glow = radio->light(kStrip).glow();
  light->selectTemperatureMode(3000);
  stepped().advance(1s);
  start(*session);
  showFor(500ms, gray(0));
  ASSERT_FALSE(glow.music.isEmpty());
  session->toggleSync(false);
  stepped().advance(1s);
  EXPECT_TRUE(glow.music.isEmpty());
  EXPECT_EQ(glow.kelvin, 3000);

  start(*session);
  showFor(500ms, gray(0));
  light->selectTemperatureMode(5000);
  showFor(500ms, gray(0));
  EXPECT_TRUE(glow.music.isEmpty()) << "they chose something else";
  EXPECT_EQ(glow.kelvin, 5000);
  EXPECT_FALSE(session->isRunning()) << "and nobody is left to follow";
}

TEST_F(DesktopSyncSessionTest, SeveralLightsTakeTurns) {
  const auto session = sessionWith({kStrip, kBulb}, SyncMode::Game);
  start(*session);
  for (int i = 0; i < 94; ++i) showFor(33ms, gray(i));
  showFor(198ms, gray(200));
  EXPECT_EQ(heard[kStrip].last(), white(200));
  EXPECT_EQ(heard[kBulb].last(), white(200, 1));
  EXPECT_LE(heard[kBulb].size(), 33) << "Each has 100 ms";
  EXPECT_GE(heard[kBulb].size(), 24);
}

TEST_F(DesktopSyncSessionTest, AStillPictureArrivesWhole) {
  const struct {
    const char* what;
    SyncMode mode;
    Clock::Milliseconds writeTime;
  } cases[] = {
      {"a film is shown one picture late", SyncMode::Video, 0ms},
      {"the light was busy with the one before", SyncMode::Game, 60ms},
  };
  const auto session = sessionWith({kStrip}, SyncMode::Music);
  for (const auto& c : cases) {
    radio->light(kStrip).faults.writeTime = c.writeTime;
    session->setMode(c.mode);
    start(*session);
    showFor(99ms, gray(0));
    capture.show(gray(255));
    stepped().advance(1200ms);
    EXPECT_EQ(heard[kStrip].last(), white(255)) << c.what;
    const auto count = heard[kStrip].size();
    stepped().advance(2s);
    EXPECT_EQ(heard[kStrip].size(), count) << "Then there is nothing more to tell";
    session->toggleSync(false);
    stepped().advance(1s);
  }
}

// While nothing moves there are events without pictures, because of the sound.
TEST_F(DesktopSyncSessionTest, AStillPictureFollowsTheBrightness) {
  const auto session = sessionWith({kStrip}, SyncMode::Video);
  start(*session);
  const auto rest = [&](Clock::Milliseconds time) {
    for (auto passed = 0ms; passed < time; passed += 33ms) {
      capture.send({{"isCapturing", true}, {"processedFrames", capture.frames}});
      stepped().advance(33ms);
    }
  };
  showFor(99ms, gray(255));
  rest(2s);
  EXPECT_EQ(heard[kStrip].last(), white(255));
  session->setMaxBrightness(0.5);
  rest(1s);
  EXPECT_EQ(heard[kStrip].last(), white(128));
}

TEST_F(DesktopSyncSessionTest, ThirtyPicturesASecondArriveThoughNoneIsOnTime) {
  const auto session = sessionWith({kStrip}, SyncMode::Game);
  start(*session);
  showFor(330ms, 0xFF00FF00);
  heard.clear();
  for (int i = 0; i < 30; ++i) {
    capture.show(i % 2 ? 0xFF000000 : 0xFFFFFFFF);
    stepped().advance(i % 2 ? 29ms : 37ms);
  }
  EXPECT_GE(heard[kStrip].size(), 29);
}

TEST_F(DesktopSyncSessionTest, ASlowLightGetsNoOldPictures) {
  const auto session = sessionWith({kStrip}, SyncMode::Video);
  radio->light(kStrip).faults.writeTime = 50ms;
  start(*session);
  std::array<Clock::Milliseconds, 256> sentAt{};  // With the next picture, as films are.
  auto latest = 0ms;
  onHeard = [&](const QByteArray& payload) {
    latest = std::max(latest, clock->elapsed() - sentAt[uint8_t(payload[0])]);
  };
  for (int i = 1; i <= 300; ++i) {
    sentAt[(i - 1) % 256] = clock->elapsed();
    capture.show(gray(i % 256));
    stepped().advance(33ms);
  }
  onHeard = [](const QByteArray&) {};  // The light hears more while the session closes.
  EXPECT_GT(heard[kStrip].size(), 100);
  EXPECT_LE(latest, 150ms);
}

TEST_F(DesktopSyncSessionTest, MusicGoesToEverySegmentOnce) {
  const auto session = sessionWith({kStrip}, SyncMode::Music);
  start(*session);
  EXPECT_EQ(*capture.lastStart.Find("targetType"), channel::Value(2));
  const channel::Map event = {
      {"isCapturing", true},   {"nativeDspValid", true}, {"nativeRhythmFrameSequence", 3},
      {"seg1Brightness", 1.2}, {"seg2Brightness", 0.5},  {"seg3Brightness", -0.1},
      {"seg1X", 0.3127},       {"seg1Y", 0.329},         {"seg2X", 0.3127},
      {"seg2Y", 0.329},        {"seg3X", 0.3127},        {"seg3Y", 0.329}};
  capture.send(event);
  capture.send(event);
  stepped().advance(1s);
  const QString first = "ff60500d5439", second = "8060500d5439", third = "0060500d5439";
  const QString three = first + second + third;
  EXPECT_EQ(heard[kStrip], QStringList{three + three + three + first + "01"});
}

TEST_F(DesktopSyncSessionTest, WithoutLightsItAsksForThem) {
  bool isAsked = false;
  pages.chooseLights = [&](QStringList) -> QCoro::Task<std::optional<MusicSyncPickerResult>> {
    isAsked = true;
    co_return std::nullopt;
  };
  const auto session = openSession();
  session->toggleSync(true);
  stepped().advance(239ms);
  EXPECT_FALSE(isAsked);
  stepped().advance(1ms);
  EXPECT_TRUE(isAsked);
  EXPECT_FALSE(session->isRunning());
  EXPECT_FALSE(capture.methods.contains("startCapture"));
}

TEST_F(DesktopSyncSessionTest, WhatEndsItIsTold) {
  const auto session = sessionWith({kStrip}, SyncMode::Game);
  const struct {
    const char* what;
    std::function<void()> happens;
    QStringList told;
  } cases[] = {
      {"the window was closed",
       [&] {
         capture.send({{"isCapturing", false}});
       },
       {"Sync Stopped: No window or screen selected"}},
      {"Bluetooth was turned off",
       [&] { radio->setAvailability(BleAvailability::PoweredOff); },
       {"Sync Stopped: Bluetooth unavailable. Desktop rhythm stopped safely."}},
  };
  for (const auto& c : cases) {
    start(*session);
    c.happens();
    stepped().advance(1s);
    EXPECT_FALSE(session->isRunning()) << c.what;
    EXPECT_EQ(std::exchange(told, {}), c.told) << c.what;
    EXPECT_TRUE(capture.methods.contains("stopCapture")) << c.what;
  }
}

TEST_F(DesktopSyncSessionTest, AStartThatFailsIsTold) {
  const auto session = sessionWith({kStrip}, SyncMode::Music);
  capture.refuses = true;
  session->toggleSync(true);
  stepped().advance(0ms);
  EXPECT_FALSE(session->isRunning());
  EXPECT_FALSE(session->isBusy());
  EXPECT_THAT(told,
              testing::ElementsAre("Failed to Start Capture: Please verify system audio and screen "
                                   "recording permissions and try again."));
}

TEST_F(DesktopSyncSessionTest, BluetoothThatGoesDuringTheStartIsNoticed) {
  const auto session = sessionWith({kStrip}, SyncMode::Game);
  capture.whileStarting = [this] { bluetooth.storeState(AdapterBluetoothState::Off); };
  session->toggleSync(true);
  stepped().advance(0ms);
  EXPECT_FALSE(session->isRunning());
  EXPECT_EQ(capture.methods.last(), "stopCapture");
  EXPECT_THAT(told, testing::ElementsAre(
                        "Sync Stopped: Bluetooth unavailable. Desktop rhythm stopped safely."));
}

TEST_F(DesktopSyncSessionTest, ASyncEndsWithItsLastPage) {
  const auto session = sessionWith({kStrip}, SyncMode::Music);
  start(*session);
  closeSession();
  EXPECT_THAT(capture.methods, testing::ElementsAre("stopCapture"));
}
