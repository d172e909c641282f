#include "command_requests.h"
#include "device_color_writer.h"
#include "reactive_ble_facade.h"
#include "segment_writer.h"
#include "session_with_light.h"

namespace {

class LightOperationsTest : public SessionWithLight {
 protected:
  explicit LightOperationsTest(size_t place = 0) : SessionWithLight(place) {
    meet();
    takeHeard();
  }
};

std::shared_ptr<SceneViewModel> sceneOf(int id, int colorCount, double brightness = 0.5) {
  SceneModel scene{.id = id, .name = "Sunset", .brightness = brightness, .speed = 4};
  for (int i = 0; i < colorCount; ++i) scene.colors << SceneColorPoint{0.1 * (i + 1), 0.3};
  scene.sceneType = SceneType::Gradient;
  return std::make_shared<SceneViewModel>(scene);
}

TEST_F(LightOperationsTest, TheLightHasTheLastWordOnItsPower) {
  run(device->setPower(true));
  EXPECT_TRUE(lamp().glow().on);
  lamp().operate({light_command::Power, QByteArray(1, 0)});
  clock.advance(1s);
  EXPECT_FALSE(device->power());
}

TEST_F(LightOperationsTest, WhiteReturnsAfterColorAtTheSameTemperature) {
  device->selectTemperatureMode(3000);
  clock.advance(1s);
  lamp().operate({light_command::Color, QByteArray::fromHex("500d5439")});
  clock.advance(1s);
  ASSERT_EQ(device->lightMode(), LightMode::Color);
  device->selectTemperatureMode(3000);
  clock.advance(1s);
  EXPECT_EQ(lamp().glow().mode, SimulatedLamp::Mode::White);
  EXPECT_EQ(device->lightMode(), LightMode::Temperature);
}

// ---- Scenes

TEST_F(LightOperationsTest, AScenePlaysOnTheLight) {
  const auto scene = sceneOf(100, 7);
  EXPECT_TRUE(run(device->applySceneWithResult(scene, true)).result());
  EXPECT_EQ(lamp().glow().mode, SimulatedLamp::Mode::Scene);
  EXPECT_TRUE(lamp().glow().scenePlays);
  EXPECT_EQ(lamp().glow().sceneSpeed, 4);
  EXPECT_NEAR(lamp().glow().brightness, 0.5, 0.01);
  EXPECT_EQ(device->currentScene(), scene);
  EXPECT_EQ(device->lightMode(), LightMode::PreScene);
  EXPECT_TRUE(device->isLightModeConfirmed());
  EXPECT_TRUE(device->scenePlaying());

  device->setEffect({.effectType = EffectType::Candle});
  EXPECT_FALSE(device->currentScene()) << "an effect takes its place";
}

TEST_F(LightOperationsTest, ALightShowsFiveColorsOrTheFirstOne) {
  run(device->setCustomScene(sceneOf(100, 3)->scene()));
  const QByteArray first = encodeBleXyColor({0.1, 0.3});
  EXPECT_EQ(lamp().glow().colors, first.repeated(5));
}

TEST_F(LightOperationsTest, TheDimmestSceneNeedsASecondCommand) {
  run(device->setCustomScene(sceneOf(100, 5, 0.005)->scene()));
  EXPECT_EQ(takeHeard("000(e|2)").size(), 2);
  EXPECT_DOUBLE_EQ(lamp().glow().brightness, 0.005);
  EXPECT_DOUBLE_EQ(device->brightness(), 0.005);
}

TEST_F(LightOperationsTest, ASceneThatFailsLeavesTheLightAsItWas) {
  lamp().operate({light_command::Temperature, QByteArray::fromHex("0bb8")});  // 3000 K
  clock.advance(1s);
  const double brightness = device->brightness();
  EXPECT_FALSE(run(device->applySceneWithResult(sceneOf(100, 0), true)).result());
  EXPECT_FALSE(device->currentScene());
  EXPECT_EQ(device->lightMode(), LightMode::Temperature);
  EXPECT_EQ(device->brightness(), brightness);

  // A newer choice is not undone by the failure of the older.
  lamp().faults.writeTime = 11s;
  const auto failing = toFuture(device->applySceneWithResult(sceneOf(101, 5), true));
  clock.advance(2s);
  lamp().faults.writeTime = 0s;
  device->setEffect({.effectType = EffectType::Candle});
  clock.advance(15s);
  EXPECT_FALSE(failing.result());
  EXPECT_EQ(device->lightMode(), LightMode::Effect);
}

TEST_F(LightOperationsTest, ASceneThatIsLeftAtOnceIsNotWhatTheLightShows) {
  lamp().faults.writeTime = 60ms;
  const auto scene = toFuture(device->applySceneWithResult(sceneOf(100, 5), true));
  const SendOptions back{.withoutResponse = true,
                         .shows = [](LightLook& look) { look.showTemperature(3000); }};
  run(device->session().send(colorTemperatureRequest(3000), back));
  EXPECT_EQ(lamp().glow().mode, SimulatedLamp::Mode::White);
  EXPECT_EQ(device->lightMode(), LightMode::Temperature);
}

TEST_F(LightOperationsTest, AGuardStopsAScene) {
  bool wanted = false;
  const SceneApplyOptions options{.guard = [&wanted] { return wanted; }};
  EXPECT_FALSE(run(device->applySceneWithResult(sceneOf(100, 5), true, options)).result());
  EXPECT_FALSE(device->currentScene());
  EXPECT_EQ(takeHeard(), QStringList());
}

// ---- Settings

TEST_F(LightOperationsTest, TheLightKeepsItsSettings) {
  run(device->setLightStripTotalLength(40));
  run(device->saveFadeTimes(7, device->secondFadeTime()));
  const PowerOnSettings settings{
      .option = PowerOnOption::Custom, .brightness = 100, .color = {0.25, 0.5}};
  run(device->setPowerOnSettings(settings));
  EXPECT_EQ(takeHeard().size(), 3) << "what has not changed is not sent";

  // All of it comes back from the light alone.
  run(device->session().disconnect());
  device->storeLightStripLength(-1);
  device->storeTurnOnFadeTime(0);
  device->storePowerOnSettings({});
  meet();
  EXPECT_EQ(device->lightStripLength(), 40);
  EXPECT_EQ(device->turnOnFadeTime(), 7);
  EXPECT_EQ(device->powerOnSettings().option, PowerOnOption::Custom);
  EXPECT_EQ(device->powerOnSettings().brightness, 100);
  EXPECT_NEAR(device->powerOnSettings().color.y, 0.5, 1e-4);
}

TEST_F(LightOperationsTest, AVersionIsAskedAnew) {
  device->storeDeviceInfo({});
  EXPECT_EQ(run(device->queryVersion(false)).result().softwareVersion, 0x0104);
  EXPECT_EQ(run(device->queryVersion(true)).result().softwareVersion, 0x0102);
  lamp().faults.silentOn = {bytesOf(uint16_t(light_command::Version))};
  EXPECT_EQ(failureOf(run(device->queryVersion(false), 13s)), "The light did not tell its version");
}

TEST_F(LightOperationsTest, AResetLightForgetsAndGoes) {
  run(device->setLightStripTotalLength(40));
  run(device->resetDevice());
  EXPECT_FALSE(lamp().isConnected());
  EXPECT_EQ(device->sessionState(), BleDeviceState::Offline);
}

class WallSwitchTest : public LightOperationsTest {
 protected:
  WallSwitchTest() : LightOperationsTest(3) {}
};

TEST_F(WallSwitchTest, TellsHowItIsPressedAndCanBeTold) {
  EXPECT_EQ(device->switchType(), SwitchType::RockerSwitch);
  run(device->updateSwitchType(SwitchType::PushButton));
  EXPECT_EQ(takeHeard(), QStringList("001401"));
}

TEST_F(LightOperationsTest, ALampHasNoSwitchType) {
  run(device->updateSwitchType(SwitchType::PushButton));
  EXPECT_EQ(takeHeard(), QStringList());
  EXPECT_FALSE(device->switchType());
}

// ---- Timers

TEST_F(LightOperationsTest, TimersLiveInTheLight) {
  const ProgramScheduleData wake{.timestamp = clock.now().addSecs(3600).toSecsSinceEpoch(),
                                 .fadeTime = FadeTime::TwentyMinutes,
                                 .enabled = true,
                                 .index = 3};
  run(device->saveTimerWakeSleepSlot(wake));
  device->storeProgramSlots({});
  run(device->queryAllTimerWakeSleepSlots());
  EXPECT_EQ(device->programSlots(), ProgramSlots({{3, wake}}));

  run(device->deleteTimerWakeSleepSlot(3));
  device->storeProgramSlots({{3, wake}});
  run(device->queryTimerWakeSleepSlot(3));
  EXPECT_TRUE(device->programSlots().isEmpty()) << "the light says that it is free";

  takeHeard();
  for (const int index : {-1, 9}) {
    EXPECT_EQ(failureOf(run(device->queryTimerWakeSleepSlot(index))),
              "Timer wake/sleep index must be between 0 and 8");
  }
  EXPECT_EQ(takeHeard(), QStringList());
}

// ---- Energy

TEST_F(LightOperationsTest, AMonthOfEnergyIsReadOnceForAll) {
  clock.advance(std::chrono::hours(48));
  const auto first = toFuture(device->fetchPowerStats());
  const auto second = toFuture(device->fetchPowerStats());
  clock.advance(5s);
  EXPECT_TRUE(first.isFinished() && second.isFinished());
  EXPECT_EQ(takeHeard("0023").size(), EnergyStats::days);
  EXPECT_GT(device->energy().currentPowerW(), 0);
  EXPECT_GT(device->energy().dailyEnergyKwh()[1], 0);
  EXPECT_EQ(device->energy().dailyEnergyKwh()[29], 0) << "known, and nothing used";

  run(device->clearEnergyStats());
  EXPECT_EQ(device->energy().dailyEnergyKwh(), QList<double>(EnergyStats::days, -1));
}

TEST_F(LightOperationsTest, ASilentDayEndsTheHistoryBeforeDaysAreMixedUp) {
  clock.advance(std::chrono::hours(24 * 10));
  lamp().faults.silentOn = {QByteArray::fromHex("002305")};
  run(device->fetchPowerStats(), 10s);
  const QList<double> days = device->energy().dailyEnergyKwh();
  for (int day = 0; day < 5; ++day) EXPECT_GT(days[day], 0) << day;
  EXPECT_EQ(days.mid(5), QList<double>(25, -1));
  // The answer comes after all.
  lamp().say(encodeBlePacket(CommandType::ReadDailyEnergy, bytesOf(uint32_t(10000))));
  clock.advance(1s);
  EXPECT_EQ(device->energy().dailyEnergyKwh(), days);
}

// ---- The microphone

TEST_F(LightOperationsTest, TheLightStopsFollowingMusicByItself) {
  const QByteArray music = QByteArray::fromHex("0102") + encodeBleXyColor({0.3, 0.3}).repeated(5);
  run(device->session().send(deviceMicrophoneRequest(music)));
  EXPECT_EQ(run(device->readDeviceMicSettings()).result().mode, DeviceMicMode::Music);
  EXPECT_TRUE(device->isHardwareRhythmActive());
  int stopped = 0;
  QObject::connect(&services, &LightServices::hardwareRhythmStoppedHook, [&] { ++stopped; });
  EXPECT_EQ(failureOf(run(device->stopHardwareRhythm())), "");
  EXPECT_EQ(device->micSettings()->mode, DeviceMicMode::Disabled);
  EXPECT_FALSE(device->isHardwareRhythmActive());
  EXPECT_EQ(stopped, 1);
}

TEST_F(LightOperationsTest, AMicrophoneReadAlwaysEnds) {
  lamp().faults.silentOn = {bytesOf(uint16_t(light_command::Microphone))};
  const auto silent = run(device->readDeviceMicSettings(), 2s);
  EXPECT_FALSE(silent.isFinished());
  clock.advance(2s);
  EXPECT_EQ(silent.result(), DeviceMicSettings());
  EXPECT_EQ(device->micSettings(), DeviceMicSettings());

  const auto overtaken = run(device->readDeviceMicSettings(), 100ms);
  run(device->stopHardwareRhythm(), 100ms);
  EXPECT_TRUE(overtaken.isFinished());

  const auto lost = toFuture(device->readDeviceMicSettings());
  clock.advance(4s);
  const auto last = run(device->readDeviceMicSettings(), 100ms);
  lamp().unplug();
  clock.advance(100ms);
  EXPECT_TRUE(lost.isFinished() && last.isFinished()) << "at once when the link is lost";
}

// ---- Frames of music and films

TEST_F(LightOperationsTest, AFrameNeverWaitsBehindAnOlderOne) {
  SegmentWriter writer(clock);
  const auto frame = [](uint8_t brightness) {
    return SegmentWriter::Segments{{brightness, 96, whiteD65}};
  };
  lamp().faults.writeTime = 100ms;
  for (const uint8_t brightness : {1, 2, 3}) writer.schedule(device, frame(brightness));
  EXPECT_TRUE(writer.isBusy(*device));
  writer.writeNow(device, frame(4));
  clock.advance(1s);
  EXPECT_EQ(takeHeard("0029"), QStringList({"00290160500d543901", "00290360500d543901"}));

  writer.schedule(device, frame(5));
  writer.schedule(device, frame(6));
  writer.stop();
  clock.advance(1s);
  EXPECT_EQ(takeHeard("0029"), QStringList("00290560500d543901"));
  EXPECT_FALSE(writer.isBusy(*device));
}

// ---- A slow radio

TEST_F(LightOperationsTest, TheLastValueOfASliderIsNeverLate) {
  lamp().faults.writeTime = 150ms;
  double value = 0;
  for (auto dragged = 0ms; dragged < 1s; dragged += 16ms) {
    device->setBrightness(value += 0.01);
    clock.advance(16ms);
  }
  device->setBrightness(0.9);
  clock.advance(350ms);
  EXPECT_DOUBLE_EQ(lamp().glow().brightness, 0.9);
  EXPECT_LE(takeHeard("0002").size(), 8) << "what the light could not take never went out";
}

// Some lights tell each value that they are told.
TEST_F(LightOperationsTest, ALightThatRepeatsCommandsIsAskedOnceAfterADrag) {
  QObject listener;
  QObject::connect(&lamp(), &SimulatedLight::bytesTravelled, &listener,
                   [this](bool toTheLight, const QByteArray& bytes) {
                     const auto told = LightFrame::open(bytes);
                     if (!toTheLight || !told || told->command != light_command::Brightness ||
                         told->payload.isEmpty()) {
                       return;
                     }
                     clock.schedule(50ms, [this, bytes] { lamp().say(bytes); });
                   });
  for (int step = 1; step <= 60; ++step) {
    device->setBrightness(step / 77.0);
    if (step == 20) lamp().operate({light_command::Temperature, QByteArray::fromHex("1388")});
    clock.advance(50ms);
  }
  clock.advance(2s);
  QStringList asked = takeHeard("000[24]$");
  asked.sort();
  EXPECT_EQ(asked, QStringList({"0002", "0004"}));
  EXPECT_EQ(device->colorTemperature(), 5000) << "somebody did that at the light itself";
  EXPECT_NEAR(device->brightness(), 60 / 77.0, 0.01);
}

TEST_F(LightOperationsTest, SwitchedOffIsOffWhateverIsOnItsWay) {
  SegmentWriter writer(clock, [](const auto& light) { return light->power(); });
  lamp().faults.writeTime = 60ms;
  for (auto played = 0ms; played < 10s; played += 33ms) {
    writer.schedule(device, {{uint8_t(played / 40ms), 96, whiteD65}});
    clock.advance(33ms);
  }
  const auto off = toFuture(device->setPower(false));
  for (auto played = 0ms; played < 250ms; played += 25ms) {
    writer.schedule(device, {{uint8_t(played / 1ms), 96, whiteD65}});
    clock.advance(25ms);
  }
  EXPECT_FALSE(lamp().glow().on);
  writer.stop();
  clock.advance(1s);

  run(device->setPower(true));
  for (const double dimmed : {0.5, 0.4, 0.3}) device->setBrightness(dimmed);
  run(device->setPower(false));
  EXPECT_FALSE(lamp().glow().on) << "the last brightness came first";
  EXPECT_DOUBLE_EQ(lamp().glow().brightness, 0.3);
}

// ---- What is picked on the wheel

TEST_F(LightOperationsTest, PickedColorsReachALightWithoutAWriteQueue) {
  ReactiveBleFacade queues(std::make_unique<ReactiveBlePlatform>(), clock);
  DeviceColorWriter writer(queues);
  const QList<PickedColor> picked(5, PickedColor::create({0.25, 0.5}, {}, Qt::green));
  const auto steps = buildLightWriteSteps(
      QList<XyPoint>(5, {0.25, 0.5}), [picked](LightLook& look) { look.showColors(picked); },
      false);
  const auto allowed = [](bool) { return std::optional<CommandRejection>(); };
  const LightingStepOutcome accepted{LightingStepStatus::TransportAccepted};
  EXPECT_EQ(run(writer.writeTarget(device, steps, allowed)).result(),
            QList<LightingStepOutcome>({accepted, accepted}));
  EXPECT_EQ(lamp().glow().colors, encodeBleXyColor({0.25, 0.5}).repeated(5));
  EXPECT_EQ(device->pickedColors(), picked);
  EXPECT_FALSE(device->isCovered()) << "it is no frame of music";

  const auto changed = [](bool hasBegun) {
    return hasBegun ? std::optional(CommandRejection::Updating) : std::nullopt;
  };
  const LightingStepOutcome updating{LightingStepStatus::Skipped, CommandRejection::Updating};
  EXPECT_EQ(run(writer.writeTarget(device, steps, changed)).result(),
            QList<LightingStepOutcome>({accepted, updating}));
  writer.close();
  const LightingStepOutcome disposed{LightingStepStatus::Skipped, CommandRejection::Disposed};
  EXPECT_EQ(run(writer.writeTarget(device, steps, allowed)).result(),
            QList<LightingStepOutcome>({disposed}));
}

// ---- Changes that the light refuses

TEST_F(LightOperationsTest, WhatTheLightRefusesSpringsBack) {
  const QList<PickedColor> green{PickedColor::create({0.2, 0.7}, {0, 0}, Qt::green)};
  const struct {
    const char* what;
    std::function<void()> change;
    std::function<QVariant()> value;
  } cases[] = {
      {"off", [&] { spawn(device->setPower(false), "[Test]"); }, [&] { return device->power(); }},
      {"dimmed", [&] { device->setBrightness(0.3); }, [&] { return device->brightness(); }},
      {"coloured", [&] { device->setColors(green); },
       [&] { return device->pickedColors() == green; }},
      {"white", [&] { device->setColorTemperature(2500); },
       [&] { return device->colorTemperature().value_or(0); }},
      {"an effect", [&] { device->setEffect({.effectType = EffectType::Candle}); },
       [&] { return device->lightMode() == LightMode::Effect; }},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    QStringList refused;
    QObject listener;
    QObject::connect(&services, &LightServices::changeRefused, &listener,
                     [&](const QString& id) { refused << id; });
    const QVariant before = c.value();
    lamp().faults.writeTime = 20s;  // Longer than anybody waits.
    c.change();
    EXPECT_NE(c.value(), before) << "the screen follows at once";
    clock.advance(60s);
    EXPECT_EQ(c.value(), before);
    EXPECT_EQ(refused, QStringList{device->deviceId()}) << "and the person is told, once";
    lamp().faults.writeTime = 0s;
    clock.advance(60s);
  }
}

// Who switches all off and leaves the room reads no message, nor who sets an alarm and falls
// asleep.
TEST_F(LightOperationsTest, WhatGetsLostIsSentOnceMore) {
  int refused = 0;
  QObject listener;
  QObject::connect(&services, &LightServices::changeRefused, &listener, [&] { ++refused; });
  lamp().faults.losesOneWriteIn = 2;
  for (int slot = 0; slot < 4; ++slot) {
    const bool isOn = slot % 2 > 0;
    run(device->setPower(isOn));
    EXPECT_EQ(lamp().glow().on, isOn);
    const int64_t soon = clock.now().toSecsSinceEpoch() + 3600;
    run(device->saveTimerWakeSleepSlot({.timestamp = soon, .enabled = true, .index = slot}));
    EXPECT_TRUE(device->programSlots().contains(slot));
  }
  EXPECT_EQ(refused, 0);
}

// ---- Groups that follow the same music

TEST_F(LightOperationsTest, TellsAboutItsMusicGroup) {
  const QByteArray told = QByteArray::fromHex("7f300100000300") + QByteArray(1, 4) +
                          QByteArray(16, 1) + QByteArray(4, 0);
  lamp().say(told);
  clock.advance(1s);
  RhythmGroupRecord& group = device->rhythmGroup();
  ASSERT_TRUE(group.snapshot().status);
  EXPECT_EQ(group.snapshot().status->networkRole, RhythmGroupNetworkRole::PrivateLeader);
  EXPECT_EQ(device->capabilities().rhythmGroupSupport(), CapabilitySupport::Supported);

  lamp().say(told.chopped(1));
  clock.advance(1s);
  EXPECT_TRUE(group.snapshot().status) << "an unreadable report changes nothing";
  lamp().say(told.chopped(1) + char(1));
  clock.advance(1s);
  EXPECT_FALSE(group.snapshot().status) << "it has left its group";
  EXPECT_EQ(device->capabilities().rhythmGroupSupport(), CapabilitySupport::Unsupported);
}

}  // namespace
