#include "filled_window.h"
#include "glasstap_c_api.h"
#include "sound_server.h"
#include "sync_fixture.h"

namespace {
constexpr size_t kStrip = 0;
constexpr uint32_t kOrange = 0xFF8000;
}  // namespace

// The real capture plug-in between a screen and a simulated light.
class ScreenSyncTest : public testing::Test, public SyncFixture {
 protected:
  ScreenSyncTest() : SyncFixture(std::make_unique<SystemClock>()) {
    GlasstapCApiRegisterWithRegistrar(context.plugins.registrar());
    const auto light = addLight(kStrip);
    EXPECT_TRUE(soon([&] { return light->capabilities().rhythmSegmentCount() == 10; }));
    SyncSettingsStore(context.preferences).saveDeviceIds({light->deviceId()});
  }
  ~ScreenSyncTest() override { closeSession(); }

  static bool soon(const std::function<bool()>& holds) { return QTest::qWaitFor(holds, 60'000); }

  bool hears(const char* segment) {
    const QString frame = QString::fromLatin1(segment).repeated(10) + "01";
    return soon([&] { return !heard[kStrip].isEmpty() && heard[kStrip].last() == frame; });
  }

  const SoundServer soundServer;  // Silent.
};

TEST_F(ScreenSyncTest, ALightShowsAWindow) {
  FilledWindow window(kOrange, 0, 0, 300, 200);
  pages.chooseSource =
      [&](QList<CaptureSource> sources) -> QCoro::Task<std::optional<CaptureSource>> {
    for (const CaptureSource& source : sources) {
      if (source.id == window.id()) co_return source;
    }
    co_return std::nullopt;
  };
  const auto session = openSession();
  session->setMode(SyncMode::Game);
  session->setVideoWithAudio(false);
  session->chooseSource();
  ASSERT_TRUE(session->source());
  session->toggleSync(true);
  EXPECT_TRUE(hears("ff009494644a"));
  session->setMaxBrightness(0.5);
  EXPECT_TRUE(hears("80009494644a"));
  session->setMaxBrightness(1);
  session->setVideoWithAudio(true);
  EXPECT_TRUE(hears("d90094456485")) << "Silence dims a game";

  window.Close();
  EXPECT_TRUE(soon([&] { return !session->isRunning(); }));
  EXPECT_FALSE(session->source());
}
