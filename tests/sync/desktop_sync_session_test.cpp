/*
 * Runs whole sync sessions with simulated lights, a fake capture and a clock that stands still
 * until a test moves it. A test makes its lights and session with sessionWith, starts it, sends
 * events and advances the clock; what is under way gets on by those steps. It then compares the
 * frames that a light heard, as hexadecimal text, with what the session and the notices say. The
 * second fixture looks at the lamp's own state too, since there the question is what a light shows
 * once the music is over.
 */
#include "desktop_sync_session.h"

#include <QGuiApplication>
#include <QScreen>

#include "fake_capture.h"
#include "sync_fixture.h"
#include "translate.h"

namespace {

// What a white light hears: brightness, transition and color of each segment.
QString white(int brightness, int segments = 10) {
  // For 200 a segment is c800500d5439: c8 is the brightness, 00 the transition, and 500d and 5439
  // are x and y as parts of 65535, about 0.3127 and 0.3290. The frame ends with 01 after its last
  // segment.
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
    // Notices are kept as title and message in one text, so a test can compare all that the user
    // was told, in order.
    QObject::connect(
        &notices, &Notices::noticeRequested,
        [this](const QString& title, const QString& message) { told << title + ": " + message; });
  }
  ~DesktopSyncSessionTest() override {
    // Closing can still send something to the lights, so it comes before the clock's last minute.
    closeSession();
    stepped().advance(60s);  // Nothing that still waits may outlive the clock.
  }

  // The cast holds because the constructor hands a SteppedClock to the fixture.
  SteppedClock& stepped() { return static_cast<SteppedClock&>(*clock); }

  // A session with these lights, ready to start.
  std::shared_ptr<DesktopSyncSession> sessionWith(const std::vector<size_t>& places,
                                                  SyncMode mode) {
    QStringList ids;
    for (const size_t place : places) ids << addLight(place)->deviceId();
    // Time for the lights to connect before the session is opened.
    stepped().advance(20s);
    // Saved before the session is opened, which is to find its lights chosen already.
    SyncSettingsStore(preferences).saveDeviceIds(ids);
    const auto session = openSession();
    session->setMode(mode);
    // Otherwise the sound would have a say in the brightness of films; the test that wants this
    // turns it on again.
    session->setVideoWithAudio(false);
    return session;
  }
  void start(DesktopSyncSession& session) {
    session.toggleSync(true);
    // The start goes on in steps that are due at once; a move of 0 ms runs them without letting
    // time pass.
    stepped().advance(0ms);
    // A failure here leaves this helper but not the test that called it.
    ASSERT_TRUE(session.isRunning());
    // From here on a test sees what was asked of the capture after the start.
    capture.methods.clear();
  }
  void showFor(Clock::Milliseconds time, QRgb color) {
    // Time goes in steps of 33 ms and is rounded up: 99 ms are 3 pictures, 330 ms are 10, and 500
    // ms are 16 pictures in 528 ms.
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
  // Half of 200. The picture is the same as before, so the change comes from the limit alone.
  EXPECT_EQ(heard[kStrip].last(), white(100));

  session->toggleSync(false);
  stepped().advance(1s);
  // Counted a second after the stop, because giving a light back what it showed takes writes of
  // its own.
  const auto count = heard[kStrip].size();
  showFor(500ms, gray(0));
  EXPECT_EQ(heard[kStrip].size(), count) << "Nothing after the stop";
  EXPECT_TRUE(session->previewColors().isEmpty());
}

// What a light is left with is what the screens say of it.
class LightsAndMusicTest : public DesktopSyncSessionTest {
 protected:
  using Mode = SimulatedLamp::Mode;
  // Long enough for a change to reach the light and for its answer to come back.
  static constexpr auto kPause = 1s;

  // A reference to the lamp's state as it is, so a later look through it sees later changes.
  const SimulatedLamp::Glow& glow(size_t place = kStrip) { return radio->light(place).glow(); }
  void followFor(Clock::Milliseconds time) {
    for (auto passed = 0ms; passed < time; passed += 33ms) {
      capture.play();
      stepped().advance(33ms);
    }
  }
  // Compares what the app believes of a light with what the lamp does, after the music has gone.
  // It holds for a dark light as well as for one that shines.
  void expectTold(BleDevice& light, const SimulatedLamp::Glow& glow, const char* what) {
    EXPECT_TRUE(glow.music.isEmpty()) << what;
    EXPECT_EQ(light.power(), glow.on) << what;
    EXPECT_NEAR(light.brightness(), glow.brightness, 0.01) << what;
    // The temperature is compared for white alone, as in the other modes the lamp does not show
    // one.
    if (glow.mode == Mode::White) {
      EXPECT_EQ(light.colorTemperature(), glow.kelvin) << what;
    }
    EXPECT_EQ(bool(light.currentScene()), glow.mode == Mode::Scene) << what;
    EXPECT_EQ(light.scenePlaying(), glow.mode == Mode::Scene && glow.scenePlays) << what;
  }

  static std::shared_ptr<SceneViewModel> scene(int id) {
    // The number decides the colour, so two scenes can be told apart: 101 has x = 0.1 and 102 has
    // x = 0.2. Numbers below 100 would give a negative x.
    return std::make_shared<SceneViewModel>(
        SceneModel{.id = id,
                   .colors = QList<SceneColorPoint>(5, {0.1 * (id - 100), 0.3}),
                   .brightness = 0.6,
                   .speed = 9,
                   .sceneType = SceneType::Gradient});
  }
  static void play(BleDevice& light, const std::shared_ptr<SceneViewModel>& scene) {
    // Nobody waits for the result. The scene gets to the light while the test moves the clock.
    toFuture(light.applySceneWithResult(scene, true));
  }
};

TEST_F(LightsAndMusicTest, LightsShowWhatAPersonWants) {
  const auto session = sessionWith({kStrip}, SyncMode::Music);
  BleDevice& light = *devices.devices().first();
  const auto sunset = scene(101), ocean = scene(102);
  const auto nothing = [] {};
  const auto turn = [&](bool on) { spawn(light.setPower(on), "[Test]"); };
  // The order matters, as a case may build on what the one before has left: the dimmed light still
  // has its 3000 K, and the last two find it switched off. runsOn says whether the session
  // outlives what happens meanwhile: dimming and switching off do not end it, another scene or
  // white does.
  const struct {
    const char* what;
    std::function<void()> before, meanwhile;
    bool runsOn;
    std::function<bool()> isRight;
  } cases[] = {
      {"a white", [&] { whites.pick(devices.devices().first(), 3000); }, nothing, true,
       [&] { return glow().mode == Mode::White && glow().kelvin == 3000; }},
      {"dimmed meanwhile", nothing, [&] { light.setBrightness(0.3); }, true,
       [&] { return glow().kelvin == 3000 && std::abs(glow().brightness - 0.3) < 0.01; }},
      {"a scene that moves", [&] { play(light, sunset); }, nothing, true,
       [&] { return glow().scenePlays && light.currentScene() == sunset; }},
      {"another scene, tapped meanwhile", nothing, [&] { play(light, ocean); }, false,
       [&] { return glow().scenePlays && light.currentScene() == ocean; }},
      {"the current scene, tapped once more", nothing, [&] { play(light, ocean); }, false,
       [&] { return glow().scenePlays && light.currentScene() == ocean; }},
      {"another white", nothing, [&] { whites.pick(devices.devices().first(), 5000); }, false,
       [&] { return glow().kelvin == 5000; }},
      {"switched off meanwhile", nothing, [&] { turn(false); }, true, [&] { return !glow().on; }},
      {"off from the start", nothing, nothing, true, [&] { return !glow().on; }},
      {"off from the start, and sent away for new firmware meanwhile", nothing,
       [&] {
         // The light leaves, comes back and has 20 seconds to join, all while the session runs.
         toFuture(light.session().disconnect());
         stepped().advance(kPause);
         connectTo(devices.devices().first());
         stepped().advance(20s);
       },
       true, [&] { return !glow().on; }},
  };
  for (const auto& c : cases) {
    c.before();
    stepped().advance(kPause);
    start(*session);
    followFor(500ms);
    // This holds for lights that were dark before, too: they are lit for the music, and the app
    // has to know it.
    EXPECT_FALSE(glow().music.isEmpty()) << c.what;
    EXPECT_EQ(light.power(), glow().on) << c.what;
    c.meanwhile();
    followFor(500ms);
    EXPECT_EQ(session->isRunning(), c.runsOn) << c.what;
    // A session that goes on has no reason to give, and one that ended by itself must have one.
    EXPECT_EQ(session->stopReason().isEmpty(), c.runsOn) << c.what;
    // Some sessions have ended by now; for them this must change nothing.
    session->toggleSync(false);
    stepped().advance(kPause);
    EXPECT_TRUE(c.isRight()) << c.what;
    expectTold(light, glow(), c.what);
  }
  EXPECT_TRUE(told.isEmpty()) << "Nobody is interrupted by what they have chosen";
}

// It has no place in the queue of a light that has something else to show by now.
TEST_F(LightsAndMusicTest, AFrameThatWaitsForABusyLightKnowsWhenItIsTooLate) {
  const auto session = sessionWith({kStrip}, SyncMode::Music);
  BleDevice& light = *devices.devices().first();
  const struct {
    const char* what;
    std::function<void()> happens;
    std::function<bool()> isRight;
  } cases[] = {
      {"a scene was tapped", [&] { play(light, scene(101)); }, [&] { return glow().scenePlays; }},
      {"it was switched off", [&] { spawn(light.setPower(false), "[Test]"); },
       [&] { return !glow().on; }},
  };
  for (const auto& c : cases) {
    start(*session);
    followFor(500ms);
    // A write takes 100 ms and the three frames come 1 ms apart, so all are there before the first
    // is through.
    radio->light(kStrip).faults.writeTime = 100ms;
    for (int i = 0; i < 3; ++i) {  // Two are on their way, the third waits.
      capture.play();
      stepped().advance(1ms);
    }
    c.happens();
    stepped().advance(kPause);
    EXPECT_TRUE(c.isRight()) << c.what;
    // A waiting frame that was sent after all would show here as music over the scene. For a dark
    // light its music does not matter.
    EXPECT_TRUE(!glow().on || glow().music.isEmpty()) << c.what;
    // Set back before the stop, so that the next case starts with a quick light.
    radio->light(kStrip).faults.writeTime = 0ms;
    session->toggleSync(false);
    stepped().advance(kPause);
  }
}

TEST_F(LightsAndMusicTest, ALightThatWasTakenIsInAgainAtTheNextStart) {
  const auto session = sessionWith({kStrip, kBulb}, SyncMode::Music);
  const auto lights = devices.devices();
  start(*session);
  followFor(500ms);
  play(*lights[0], scene(101));
  followFor(500ms);
  // A tapped scene takes its light out of the session, which goes on for the rest.
  EXPECT_TRUE(glow(kStrip).scenePlays && glow(kStrip).music.isEmpty());
  EXPECT_FALSE(glow(kBulb).music.isEmpty()) << "The other dances on";
  play(*lights[1], scene(101));
  followFor(500ms);
  // With the second scene there is no light left to play for, so the session ends and says why.
  EXPECT_FALSE(session->isRunning());
  EXPECT_EQ(translate(session->stopReason()), "Your lights are showing something else.");

  start(*session);
  // A new start forgets the reason of the last end, and the lights need not be chosen again.
  EXPECT_TRUE(session->stopReason().isEmpty());
  followFor(500ms);
  for (const size_t place : {kStrip, kBulb}) EXPECT_FALSE(glow(place).music.isEmpty());
}

TEST_F(LightsAndMusicTest, ALightThatWasSwitchedOffDancesWhenItIsOnAgain) {
  const auto session = sessionWith({kStrip}, SyncMode::Music);
  BleDevice& light = *devices.devices().first();
  start(*session);
  followFor(500ms);
  spawn(light.setPower(false), "[Test]");
  // Frames that were on their way may still arrive in this time; what is heard afterwards counts.
  followFor(100ms);
  heard.clear();
  followFor(500ms);
  EXPECT_FALSE(glow().on);
  EXPECT_TRUE(heard[kStrip].isEmpty());
  // The session has not ended meanwhile, so switching on is enough to have frames again.
  spawn(light.setPower(true), "[Test]");
  followFor(500ms);
  EXPECT_FALSE(heard[kStrip].isEmpty());
}

TEST_F(LightsAndMusicTest, ALightThatWasSwitchedOffAndDimmedAtOnceDancesOn) {
  const auto session = sessionWith({kStrip}, SyncMode::Music);
  BleDevice& light = *devices.devices().first();
  // With slower writes the two commands meet more frames on their way, and the result must be the
  // same.
  for (const auto writeTime : {0ms, 30ms, 100ms}) {
    SCOPED_TRACE(writeTime.count());
    play(light, scene(101));
    stepped().advance(kPause);
    start(*session);
    followFor(500ms);
    radio->light(kStrip).faults.writeTime = writeTime;
    spawn(light.setPower(false), "[Test]");
    // The clock does not move between the two, so the dimming comes while the switching off is
    // still under way. It is the later wish, and a light that is dimmed is expected to be on.
    light.setBrightness(0.3);
    followFor(kPause);
    EXPECT_TRUE(glow().on && !glow().music.isEmpty());
    EXPECT_TRUE(light.power());
    radio->light(kStrip).faults.writeTime = 0ms;
    session->toggleSync(false);
    stepped().advance(kPause);
    expectTold(light, glow(), "after the music");
    EXPECT_TRUE(glow().on);
    // The brightness chosen during the music is kept, not the one from before it.
    EXPECT_NEAR(glow().brightness, 0.3, 0.01);
  }
}

// It would have to shine to be told anything when the music ends.
TEST_F(LightsAndMusicTest, ALightThatWasSwitchedOffStaysDark) {
  const auto session = sessionWith({kStrip}, SyncMode::Music);
  BleDevice& light = *devices.devices().first();
  // Hides the fixture's list of notices in this test, and counts what travels to the light.
  int told = 0;
  // Made after the counter and so destroyed before it, which cuts the connection while the counter
  // still exists.
  QObject listener;
  QObject::connect(&radio->light(kStrip), &SimulatedLight::bytesTravelled, &listener,
                   [&told](bool toTheLight) { told += toTheLight; });
  const struct {
    const char* what;
    std::function<void()> before;
    Mode mode;
  } cases[] = {
      {"a white", [&] { whites.pick(devices.devices().first(), 3000); }, Mode::White},
      {"colours",
       [&] {
         light.setColors(QList<PickedColor>(5, services.pickedColorFromXy({0.3, 0.5})));
       },
       Mode::Color},
      {"a scene that moves", [&] { play(light, scene(101)); }, Mode::Scene},
  };
  for (const auto& c : cases) {
    c.before();
    stepped().advance(kPause);
    start(*session);
    followFor(500ms);
    spawn(light.setPower(false), "[Test]");
    followFor(500ms);
    // What comes from here on belongs to the stop.
    told = 0;
    session->toggleSync(false);
    stepped().advance(kPause);
    // The dark light is not told a thing, though it has to show something other than the music
    // later.
    EXPECT_EQ(told, 0) << c.what;
    EXPECT_FALSE(glow().on) << c.what;
    // What it showed before the music must come back with the switch, without a further wish.
    spawn(light.setPower(true), "[Test]");
    stepped().advance(kPause);
    EXPECT_EQ(glow().mode, c.mode) << c.what;
    expectTold(light, glow(), c.what);
  }
}

TEST_F(LightsAndMusicTest, WhoDimsALightMeanwhileDimsTheMusic) {
  const auto session = sessionWith({kStrip}, SyncMode::Music);
  BleDevice& light = *devices.devices().first();
  // Both ways to the light are tried: in one the brightness comes with the event, in the other
  // from a picture.
  for (const SyncMode mode : {SyncMode::Music, SyncMode::Game}) {
    light.setBrightness(0.3);
    stepped().advance(kPause);
    session->setMode(mode);
    start(*session);
    // The cases follow each other in one session, and the latest wish counts, wherever it was
    // made. The 0.3 from before the start does not hold the music down, so it begins with 255.
    // Later 0.5 of 255 is 127.5 and gives 128, 0.3 gives 77, 0.8 gives 204 and 0.05 gives 13.
    const struct {
      const char* what;
      std::function<void()> happens;
      int brightest;
    } cases[] = {
        {"dim before", [] {}, 255},
        {"dimmed", [&] { light.setBrightness(0.5); }, 128},
        {"as before again", [&] { light.setBrightness(0.3); }, 77},
        {"brighter on its own page", [&] { session->setMaxBrightness(0.8); }, 204},
        {"as a night light", [&] { light.setBrightness(0.05); }, 13},
        {"bright again", [&] { session->setMaxBrightness(1); }, 255},
        {"as dim as the light is to be later", [&] { light.setBrightness(0.3); }, 77},
        {"back after a power cut",
         [&] {
           // After the power cut nobody has asked for another brightness, so 77 must still hold
           // when the light is back.
           radio->light(kStrip).unplug();
           stepped().advance(kPause);
           radio->light(kStrip).plugIn();
           connectTo(devices.devices().first());
           stepped().advance(20s);
         },
         77},
    };
    for (const auto& c : cases) {
      c.happens();
      for (int i = 0; i < 30; ++i) {
        // For a game the picture is full white, and the session has to apply the limit. For music
        // the event brings the limit with it, so the test puts it in.
        mode == SyncMode::Game ? capture.show(gray(255))
                               : capture.send({{"isCapturing", true},
                                               {"nativeDspValid", true},
                                               {"nativeRhythmFrameSequence", ++capture.frames},
                                               {"seg1Brightness", session->maxBrightness()}});
        stepped().advance(33ms);
      }
      // The first two digits are the brightness of the first segment: 80 is 128.
      EXPECT_EQ(heard[kStrip].last().left(2).toInt(nullptr, 16), c.brightest) << c.what;
      EXPECT_NEAR(session->maxBrightness(), c.brightest / 255.0, 0.01) << c.what;
    }
    session->toggleSync(false);
    stepped().advance(kPause);
    // The limit belongs to the session that ran; the light itself keeps the 0.3 it was given last.
    EXPECT_EQ(session->maxBrightness(), 1);
    EXPECT_NEAR(glow().brightness, 0.3, 0.01);
  }
}

TEST_F(LightsAndMusicTest, OneOfSeveralLightsIsDimmedAlone) {
  const auto session = sessionWith({kStrip, kBulb}, SyncMode::Game);
  start(*session);
  // The last number is the limit that the page shows. It goes with the brightest light: it stays
  // at 1 while one of the two is at full.
  const auto expectGlow = [&](int strip, int bulb, double music) {
    showFor(1s, gray(255));
    EXPECT_EQ(heard[kStrip].last().left(2).toInt(nullptr, 16), strip);
    EXPECT_EQ(heard[kBulb].last().left(2).toInt(nullptr, 16), bulb);
    EXPECT_NEAR(session->maxBrightness(), music, 0.01);
  };
  expectGlow(255, 255, 1);
  devices.devices()[0]->setBrightness(0.2);
  expectGlow(51, 255, 1);
  session->setMaxBrightness(0.5);
  // The page dims both and keeps their relation: 51 becomes 26 and 255 becomes 128.
  expectGlow(26, 128, 0.5);
  devices.devices()[1]->setBrightness(0.2);
  // Now no light is above 51, so the page shows 0.2. The strip stays at 26, as its own brightness
  // was not touched.
  expectGlow(26, 51, 0.2);
}

TEST_F(LightsAndMusicTest, EveryBeatIsAJump) {
  const struct {
    const char* what;
    std::vector<size_t> places;
    Clock::Milliseconds writeTime;
  } cases[] = {
      {"one light", {kStrip}, 0ms},
      {"one that leaves frames out", {kStrip}, 100ms},
      {"several, which take turns", {kStrip, kBulb}, 0ms},
  };
  // One session serves all cases; the lights are exchanged between two runs.
  const auto session = sessionWith({kStrip, kBulb}, SyncMode::Music);
  for (const auto& c : cases) {
    QStringList ids;
    for (const size_t place : c.places) {
      ids << radio->light(place).address();
      // Set for each light again, so the slow strip of the second case is quick in the third.
      radio->light(place).faults.writeTime = c.writeTime;
    }
    session->storeDeviceIds(ids);
    start(*session);
    heard.clear();
    // The transition is 0 for i = 5, 20 and so on up to 140, ten times in 150 events, and 224 for
    // the rest. A light that gets fewer frames, because it is slow or takes turns, must still get
    // all ten.
    for (int i = 0; i < 150; ++i) {
      capture.send({{"isCapturing", true},
                    {"nativeDspValid", true},
                    {"nativeRhythmFrameSequence", ++capture.frames},
                    {"transitionCode", i % 15 == 5 ? 0 : 224}});
      stepped().advance(33ms);
    }
    for (const size_t place : c.places) {
      // Digits three and four are the transition of the first segment. More than ten would mean
      // that a beat was told twice.
      const auto jumps = std::ranges::count_if(
          heard[place], [](const QString& frame) { return frame.mid(2, 2) == "00"; });
      EXPECT_EQ(jumps, 10) << c.what;
    }
    session->toggleSync(false);
    stepped().advance(kPause);
  }
}

TEST_F(LightsAndMusicTest, ALightThatComesLaterStaysOnAfterwards) {
  const auto session = sessionWith({kStrip, kBulb}, SyncMode::Music);
  // The strip alone is there at the start, so the session has seen nothing of what the bulb
  // showed.
  radio->light(kBulb).unplug();
  stepped().advance(kPause);
  start(*session);
  followFor(500ms);
  radio->light(kBulb).plugIn();
  connectTo(devices.devices()[1]);
  // Time for the bulb to connect and to be taken into the running session.
  followFor(3s);
  EXPECT_FALSE(glow(kBulb).music.isEmpty());
  session->toggleSync(false);
  stepped().advance(kPause);
  // It must not be switched off at the end for having been absent at the beginning.
  EXPECT_TRUE(glow(kBulb).on);
  expectTold(*devices.devices()[1], glow(kBulb), "after the music");
}

TEST_F(LightsAndMusicTest, ALightThatRefusesAnotherSceneShowsWhatItDidBefore) {
  const auto session = sessionWith({kStrip}, SyncMode::Music);
  BleDevice& light = *devices.devices().first();
  play(light, scene(101));
  stepped().advance(kPause);
  start(*session);
  followFor(500ms);
  // One write in one is lost for the next 100 ms, so that scene 102 does not get through.
  radio->light(kStrip).faults.losesOneWriteIn = 1;
  play(light, scene(102));
  followFor(100ms);
  // The light hears again before it is given back what it had.
  radio->light(kStrip).faults = {};
  followFor(3s);
  // The tap ends the session although the scene failed. Light and app must then agree on 101, not
  // on the scene that was asked for.
  EXPECT_FALSE(session->isRunning());
  expectTold(light, glow(), "after the music");
  EXPECT_EQ(light.currentScene()->scene().id, 101);
}

TEST_F(LightsAndMusicTest, WhoSwitchesALightOffFindsItOff) {
  const auto session = sessionWith({kStrip}, SyncMode::Music);
  const auto light = devices.devices().first();
  const struct {
    const char* what;
    std::function<void()> leaves, returns;
  } cases[] = {
      {"Bluetooth was off", [&] { radio->setAvailability(BleAvailability::PoweredOff); },
       [&] { radio->setAvailability(BleAvailability::PoweredOn); }},
      {"the light was out of reach", [&] { radio->disconnectDevice(light->deviceId(), 1s); },
       [] {}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    // The cases begin with a light that is on, whatever came before.
    spawn(light->setPower(true), "[Test]");
    stepped().advance(kPause);
    start(*session);
    followFor(500ms);
    c.leaves();
    followFor(500ms);
    // Done at the lamp itself while it is away, so the app hears of it only after the light has
    // returned.
    radio->light(kStrip).operate({light_command::Power, QByteArray(1, 0)});
    c.returns();
    connectTo(light);
    followFor(5s);
    // The session still runs and could send frames, but they must not light it again.
    EXPECT_FALSE(glow().on);
    session->toggleSync(false);
    // A whole minute, so that a late attempt to restore the light would be seen as well.
    stepped().advance(1min);
    EXPECT_FALSE(glow().on);
    EXPECT_FALSE(light->power());
    // Switched on at the lamp again, it has to match the app in all it shows.
    radio->light(kStrip).operate({light_command::Power, QByteArray(1, 1)});
    stepped().advance(kPause);
    expectTold(*light, glow(), c.what);
  }
}

TEST_F(DesktopSyncSessionTest, SeveralLightsTakeTurns) {
  const auto session = sessionWith({kStrip, kBulb}, SyncMode::Game);
  start(*session);
  // 100 pictures in 3.3 seconds, far more than two lights that share the time can get.
  showFor(3300ms, gray(200));
  EXPECT_EQ(heard[kStrip].last(), white(200));
  // The bulb's frame has one segment where the strip's has ten.
  EXPECT_EQ(heard[kBulb].last(), white(200, 1));
  EXPECT_LE(heard[kBulb].size(), 33) << "Each has 100 ms";
  EXPECT_GE(heard[kBulb].size(), 24);
}

// Or it would be in its pause when something changes.
TEST_F(DesktopSyncSessionTest, ALightIsToldOfEachPictureOnce) {
  const auto session = sessionWith({kStrip}, SyncMode::Game);
  start(*session);
  // Ten steps of 33 ms, so ten pictures and ten frames.
  showFor(330ms, gray(200));
  EXPECT_EQ(heard[kStrip].size(), 10) << "Of each new one, also of one that looks the same";
  // Without new pictures nothing may be repeated.
  stepped().advance(2s);
  EXPECT_EQ(heard[kStrip].size(), 10);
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
    // Three dark pictures, then a single white one that nothing follows. It has to arrive without
    // another picture to push it on, though it is held back in the first case and finds the light
    // busy in the second, where a write takes 60 ms and the next picture comes after 33.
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

// In between it got back what it had shown before.
TEST_F(DesktopSyncSessionTest, AStillPictureIsToldAgainAfterAStop) {
  const auto session = sessionWith({kStrip}, SyncMode::Video);
  for (const char* const when : {"at first", "after a stop"}) {
    heard.clear();
    start(*session);
    capture.show(gray(200));
    stepped().advance(1s);
    // Exactly one frame in both rounds. A session that still remembered its last frame would send
    // none in the second.
    EXPECT_EQ(heard[kStrip], QStringList(white(200))) << when;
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
      // The count of pictures is that of the last one shown, so the event says that there is no
      // newer picture and the old one stays in force.
      capture.send({{"isCapturing", true}, {"processedFrames", capture.frames}});
      stepped().advance(33ms);
    }
  };
  showFor(99ms, gray(255));
  rest(2s);
  EXPECT_EQ(heard[kStrip].last(), white(255));
  session->setMaxBrightness(0.5);
  rest(1s);
  // Half of 255, rounded up, for a picture that did not change.
  EXPECT_EQ(heard[kStrip].last(), white(128));
}

// Else it would stay as bright as the last beat made it.
TEST_F(DesktopSyncSessionTest, AStillPictureOfAFilmIsAsBrightInSoundAsInSilence) {
  const auto session = sessionWith({kStrip}, SyncMode::Video);
  session->setVideoWithAudio(true);
  start(*session);
  int64_t sound = 0;
  const auto beat = [&](Clock::Milliseconds time) {
    for (auto passed = 0ms; passed < time; passed += 33ms) {
      // The time of the sound grows with each event, so the sound counts as new while the picture
      // does not.
      capture.send({{"isCapturing", true},
                    {"processedFrames", capture.frames},
                    {"graphicsAudioLeft", 0.4},
                    {"graphicsAudioCapturedAtNs", ++sound}});
      stepped().advance(33ms);
    }
  };
  capture.show(gray(51));
  beat(200ms);
  // The picture alone would give 51, a fifth of full; the sound lifts it to 153, three fifths.
  EXPECT_EQ(heard[kStrip].last(), white(153)) << "While it moves it follows the sound";
  beat(2s);
  // The sound goes on as before, but the picture has been still for two seconds and no longer
  // follows it.
  EXPECT_EQ(heard[kStrip].last(), white(51));
  session->setMaxBrightness(0.5);
  beat(99ms);
  // The limit works at once, within three events: half of 51 is 25.5 and gives 26.
  EXPECT_EQ(heard[kStrip].last(), white(26));
}

TEST_F(DesktopSyncSessionTest, ThirtyPicturesASecondArriveThoughNoneIsOnTime) {
  const auto session = sessionWith({kStrip}, SyncMode::Game);
  start(*session);
  // Gets the stream of frames going; what it sent is cleared before counting.
  showFor(330ms, 0xFF00FF00);
  heard.clear();
  for (int i = 0; i < 30; ++i) {
    capture.show(i % 2 ? 0xFF000000 : 0xFFFFFFFF);
    // The steps are 37 and 29 ms, 33 on average. A rule that wanted a full 33 ms between two
    // frames would drop the early picture of each pair and send about half of the thirty.
    stepped().advance(i % 2 ? 29ms : 37ms);
  }
  EXPECT_GE(heard[kStrip].size(), 29);
}

TEST_F(DesktopSyncSessionTest, ASlowLightGetsNoOldPictures) {
  const auto session = sessionWith({kStrip}, SyncMode::Video);
  // A write takes longer than the 33 ms between two pictures, so some have to be left out.
  radio->light(kStrip).faults.writeTime = 50ms;
  start(*session);
  showFor(2s, gray(0));  // At first the light also tells when it is to wake somebody.
  std::array<Clock::Milliseconds, 256> sentAt{};  // With the next picture, as films are.
  auto latest = 0ms;
  onHeard = [&](const QByteArray& payload) {
    // The brightness in the first byte tells which picture this is, and so how old it is.
    latest = std::max(latest, clock->elapsed() - sentAt[uint8_t(payload[0])]);
  };
  for (int i = 1; i <= 300; ++i) {
    // Picture i - 1 is sent when picture i comes, so its time starts now. After 256 pictures, more
    // than 8 seconds, a place is used again, which is far longer than the delay allowed here.
    sentAt[(i - 1) % 256] = clock->elapsed();
    capture.show(gray(i % 256));
    stepped().advance(33ms);
  }
  onHeard = [](const QByteArray&) {};  // The light hears more while the session closes.
  EXPECT_GT(heard[kStrip].size(), 100);
  // If pictures queued up instead of being left out, the delay would grow with each of the 300.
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
  // Sent twice with the same sequence number, 3, and heard once.
  capture.send(event);
  stepped().advance(1s);
  // 1.2 is cut to ff, 0.5 gives 80 and -0.1 is cut to 00. 60 is the transition 96, which holds
  // when the event names none.
  const QString first = "ff60500d5439", second = "8060500d5439", third = "0060500d5439";
  const QString three = first + second + third;
  // Three colours for ten segments: the row of three goes in three times, and the tenth segment
  // begins it anew.
  EXPECT_EQ(heard[kStrip], QStringList{three + three + three + first + "01"});
}

TEST_F(DesktopSyncSessionTest, WithoutLightsItAsksForThem) {
  bool isAsked = false;
  pages.chooseLights = [&](QStringList) -> QCoro::Task<std::optional<MusicSyncPickerResult>> {
    isAsked = true;
    // Nothing was picked, so the start ends here without touching the capture.
    co_return std::nullopt;
  };
  const auto session = openSession();
  session->toggleSync(true);
  // The question comes after 240 ms, so it must not be there one millisecond before.
  stepped().advance(239ms);
  EXPECT_FALSE(isAsked);
  stepped().advance(1ms);
  EXPECT_TRUE(isAsked);
  EXPECT_FALSE(session->isRunning());
  EXPECT_FALSE(capture.methods.contains("startCapture"));
}

TEST_F(DesktopSyncSessionTest, WhatEndsItIsTold) {
  const auto session = sessionWith({kStrip}, SyncMode::Game);
  // The cases share one session, which has to start again after each end. Bluetooth comes last,
  // since nothing turns it on again.
  const struct {
    const char* what;
    std::function<void()> happens;
    QStringList told;
  } cases[] = {
      {"the sound device is gone",
       [&] {
         capture.send({{"isCapturing", false}});
       },
       {"Sync Stopped: The sound device is gone."}},
      {"the screen is gone",
       [&] {
         EXPECT_EQ(session->source()->title, "Primary Display") << "It was kept till now";
         // The screen goes before the event does, so the session finds it missing when it looks
         // for the cause.
         capture.hasDisplay = false;
         capture.send({{"isCapturing", false}});
         EXPECT_FALSE(session->source());
         capture.hasDisplay = true;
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
    // Empties the list too, so that a case sees its own notices.
    EXPECT_EQ(std::exchange(told, {}), c.told) << c.what;
    EXPECT_TRUE(capture.methods.contains("stopCapture")) << c.what;
  }
}

TEST_F(DesktopSyncSessionTest, AScreenIsCalledAfterItsNewSize) {
  const auto session = sessionWith({kStrip}, SyncMode::Game);
  start(*session);
  capture.displayTitle = "Primary Display (1280x720)";
  // The real screen keeps its size, so the signal is sent by hand. It makes the session ask for
  // the titles again.
  emit QGuiApplication::primaryScreen()->geometryChanged({});
  EXPECT_EQ(session->source()->title, "Primary Display (1280x720)");
}

TEST_F(DesktopSyncSessionTest, AStartThatFailsIsTold) {
  const auto session = sessionWith({kStrip}, SyncMode::Music);
  capture.refuses = true;
  session->toggleSync(true);
  // The refusal is dealt with in the steps that are due at once.
  stepped().advance(0ms);
  EXPECT_FALSE(session->isRunning());
  // A session that stayed busy could not be started again.
  EXPECT_FALSE(session->isBusy());
  EXPECT_THAT(told,
              testing::ElementsAre("Failed to Start Capture: Please verify system audio and screen "
                                   "recording permissions and try again."));
}

TEST_F(DesktopSyncSessionTest, WithoutSoundLightsFollowTheScreenAllTheSame) {
  const auto session = sessionWith({kStrip}, SyncMode::Music);
  capture.hasSound = false;
  for (const SyncMode mode : {SyncMode::Music, SyncMode::Game, SyncMode::Video}) {
    session->setMode(mode);
    told.clear();
    // Not by start(), which demands a running session, as music without sound is not to run.
    session->toggleSync(true);
    stepped().advance(0ms);
    const bool needsSound = mode == SyncMode::Music;
    EXPECT_EQ(session->isRunning(), !needsSound) << int(mode);
    // A film and a game go on without a word about the missing sound.
    EXPECT_EQ(told.isEmpty(), !needsSound) << int(mode);
    session->toggleSync(false);
    stepped().advance(1s);
  }
}

TEST_F(DesktopSyncSessionTest, BluetoothThatGoesDuringTheStartIsNoticed) {
  const auto session = sessionWith({kStrip}, SyncMode::Game);
  // The adapter goes off inside the start, after the session has begun it and before it runs.
  capture.whileStarting = [this] { bluetooth.storeState(AdapterBluetoothState::Off); };
  session->toggleSync(true);
  stepped().advance(0ms);
  EXPECT_FALSE(session->isRunning());
  // The capture came up all the same and has to be stopped again, not left running without a
  // session.
  EXPECT_EQ(capture.methods.last(), "stopCapture");
  EXPECT_THAT(told, testing::ElementsAre(
                        "Sync Stopped: Bluetooth unavailable. Desktop rhythm stopped safely."));
}

TEST_F(DesktopSyncSessionTest, ASyncEndsWithItsLastPage) {
  const auto session = sessionWith({kStrip}, SyncMode::Music);
  start(*session);
  closeSession();
  // start() cleared the list, so this is all that was asked of the capture since: it was stopped
  // once, though nobody switched the sync off.
  EXPECT_THAT(capture.methods, testing::ElementsAre("stopCapture"));
}
