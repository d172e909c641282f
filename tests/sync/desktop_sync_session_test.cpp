#include "desktop_sync_session.h"

#include "fake_capture.h"
#include "sync_fixture.h"

namespace {

// What lights hear: brightness, transition and color of each segment.
QString frame(const char* segment, int segments) {
  return QString::fromLatin1(segment).repeated(segments) + "01";
}

}  // namespace

class DesktopSyncSessionTest : public testing::Test, public SyncFixture {
 protected:
  static constexpr size_t kStrip = 0, kBulb = 1;  // Of ten segments and of one.

  DesktopSyncSessionTest() : SyncFixture(std::make_unique<SteppedClock>()) {
    QObject::connect(&context.notices, &Notices::noticeRequested,
                     [this](const QString& title, const QString& message) {
                       notices << title + ": " + message;
                     });
  }
  ~DesktopSyncSessionTest() override {
    closeSession();
    clock().advance(60s);  // Nothing that still waits may outlive the clock.
  }

  SteppedClock& clock() { return static_cast<SteppedClock&>(*context.clock); }

  // A session with these lights, ready to start.
  std::shared_ptr<DesktopSyncSession> sessionWith(const std::vector<size_t>& places,
                                                  SyncMode mode) {
    QStringList ids;
    for (const size_t place : places) ids << addLight(place)->deviceId();
    clock().advance(20s);
    SyncSettingsStore(context.preferences).saveDeviceIds(ids);
    const auto session = openSession();
    session->setMode(mode);
    session->setVideoWithAudio(false);
    return session;
  }
  void start(DesktopSyncSession& session) {
    session.toggleSync(true);
    clock().advance(0ms);
    ASSERT_TRUE(session.isRunning());
    capture.methods.clear();
  }
  void showFor(Clock::Milliseconds time, QRgb left, std::optional<QRgb> right = {}) {
    for (auto passed = 0ms; passed < time; passed += 33ms) {
      capture.show(left, right);
      clock().advance(33ms);
    }
  }

  FakeCapture capture{context.plugins};
  QStringList notices;
};

TEST_F(DesktopSyncSessionTest, LightsShowTheGame) {
  const auto session = sessionWith({kStrip}, SyncMode::Game);
  start(*session);
  EXPECT_EQ(session->source()->title, "Primary Display") << "Screens come before windows";
  EXPECT_EQ(*capture.lastStart.Find("targetId"), channel::Value(int64_t(5)));
  showFor(500ms, 0xFFFF8000);
  EXPECT_EQ(heard[kStrip].last(), frame("ff009494644a", 10));
  EXPECT_FALSE(session->previewColors().isEmpty());

  session->setMaxBrightness(0.5);
  showFor(500ms, 0xFFFF8000);
  EXPECT_EQ(heard[kStrip].last(), frame("80009494644a", 10));

  session->toggleSync(false);
  clock().advance(1s);
  const auto count = heard[kStrip].size();
  showFor(500ms, 0xFFFFFFFF);
  EXPECT_EQ(heard[kStrip].size(), count) << "Nothing after the stop";
  EXPECT_TRUE(session->previewColors().isEmpty());
}

TEST_F(DesktopSyncSessionTest, EachLightShowsItsPartOfTheScreen) {
  const auto session = sessionWith({kStrip, kBulb}, SyncMode::Game);
  start(*session);
  showFor(1s, 0xFFFF0000, 0xFF0000FF);
  EXPECT_EQ(heard[kStrip].last(), frame("ff00b1054eec", 10));
  EXPECT_EQ(heard[kBulb].last(), frame("ff009c4944e1", 1));
}

TEST_F(DesktopSyncSessionTest, AStillFilmShowsItsLastPicture) {
  const auto session = sessionWith({kStrip}, SyncMode::Video);
  start(*session);
  showFor(99ms, 0xFF000000);
  capture.show(0xFFFFFFFF);
  clock().advance(1s);
  EXPECT_EQ(heard[kStrip].last(), frame("ff00500d5439", 10));
  const auto count = heard[kStrip].size();
  clock().advance(2s);
  EXPECT_EQ(heard[kStrip].size(), count) << "Then there is nothing more to tell";
}

TEST_F(DesktopSyncSessionTest, ThirtyPicturesASecondArriveThoughNoneIsOnTime) {
  const auto session = sessionWith({kStrip}, SyncMode::Game);
  start(*session);
  showFor(330ms, 0xFF00FF00);
  heard.clear();
  for (int i = 0; i < 30; ++i) {
    capture.show(i % 2 ? 0xFF000000 : 0xFFFFFFFF);
    clock().advance(i % 2 ? 29ms : 37ms);
  }
  EXPECT_GE(heard[kStrip].size(), 29);
}

TEST_F(DesktopSyncSessionTest, ASlowLightGetsNoOldPictures) {
  const auto session = sessionWith({kStrip}, SyncMode::Game);
  plugin->light(kStrip).faults.writeTime = 50ms;
  start(*session);
  for (int i = 0; i < 20; ++i) {
    const bool isRed = i % 2;
    const QString expected = frame(isRed ? "ff00b1054eec" : "ff009c4944e1", 10);
    showFor(165ms, isRed ? 0xFFFF0000 : 0xFF0000FF);
    EXPECT_EQ(heard[kStrip].last(), expected) << "after " << i + 1 << " changes";
  }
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
  clock().advance(1s);
  const QString first = "ff60500d5439", second = "8060500d5439", third = "0060500d5439";
  const QString three = first + second + third;
  EXPECT_EQ(heard[kStrip], QStringList{three + three + three + first + "01"});
}

TEST_F(DesktopSyncSessionTest, WithoutLightsItAsksForThem) {
  bool isAsked = false;
  pages.chooseLights = [&](QStringList) -> QCoro::Task<std::optional<SyncLightChoice>> {
    isAsked = true;
    co_return std::nullopt;
  };
  const auto session = openSession();
  session->toggleSync(true);
  clock().advance(239ms);
  EXPECT_FALSE(isAsked);
  clock().advance(1ms);
  EXPECT_TRUE(isAsked);
  EXPECT_FALSE(session->isRunning());
  EXPECT_FALSE(capture.methods.contains("startCapture"));
}

TEST_F(DesktopSyncSessionTest, WhatEndsItIsTold) {
  const auto session = sessionWith({kStrip}, SyncMode::Game);
  const struct {
    const char* what;
    std::function<void()> happens;
    QStringList notices;
  } cases[] = {
      {"the window was closed",
       [&] {
         capture.send({{"isCapturing", false}});
       },
       {"Sync Stopped: No window or screen selected"}},
      {"Bluetooth was turned off",
       [&] { plugin->setAvailability(BleAvailability::PoweredOff); },
       {"Sync Stopped: Bluetooth unavailable. Desktop rhythm stopped safely."}},
  };
  for (const auto& c : cases) {
    start(*session);
    c.happens();
    clock().advance(1s);
    EXPECT_FALSE(session->isRunning()) << c.what;
    EXPECT_EQ(std::exchange(notices, {}), c.notices) << c.what;
    EXPECT_TRUE(capture.methods.contains("stopCapture")) << c.what;
  }
}

TEST_F(DesktopSyncSessionTest, AStartThatFailsIsTold) {
  const auto session = sessionWith({kStrip}, SyncMode::Music);
  capture.refuses = true;
  session->toggleSync(true);
  clock().advance(0ms);
  EXPECT_FALSE(session->isRunning());
  EXPECT_FALSE(session->isBusy());
  EXPECT_THAT(notices,
              testing::ElementsAre("Failed to Start Capture: Please verify system audio and screen "
                                   "recording permissions and try again."));
}

TEST_F(DesktopSyncSessionTest, BluetoothThatGoesDuringTheStartIsNoticed) {
  const auto session = sessionWith({kStrip}, SyncMode::Game);
  pages.loadLayout = {};
  capture.whileStarting = [this] { context.bluetoothGate.storeState(AdapterBluetoothState::Off); };
  session->toggleSync(true);
  clock().advance(0ms);
  EXPECT_FALSE(session->isRunning());
  EXPECT_EQ(capture.methods.last(), "stopCapture");
  EXPECT_THAT(notices, testing::ElementsAre(
                           "Sync Stopped: Bluetooth unavailable. Desktop rhythm stopped safely."));
}

TEST_F(DesktopSyncSessionTest, ASyncEndsWithItsLastPage) {
  const auto session = sessionWith({kStrip}, SyncMode::Music);
  start(*session);
  closeSession();
  EXPECT_THAT(capture.methods, testing::ElementsAre("stopCapture"));
}
