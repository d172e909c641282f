/*
 * Lets the application's request builders and reply parsers talk to the simulated lamp, with no
 * radio and no handshake between them. A request is opened as the lamp's kind of frame and handed
 * over; the lamp's callback seals its answer, which is parsed back into the application's kind of
 * packet. The tests then compare what was asked for with what is read back. One lamp serves a
 * whole test, so each step starts from the state that the last one left.
 */
#include <gtest/gtest.h>

#include "command_requests.h"
#include "light_replies.h"
#include "simulated_lamp.h"

// The application and the lights were taught the same language by different teachers. What one side
// says must mean the same to the other.

namespace {

class DialogueTest : public testing::Test {
 protected:
  // What the light answers to `packet`, as the application reads it.
  std::optional<BlePacket> ask(const BlePacket& packet) {
    // Without this, a request that gets no answer would seem to have the previous one's.
    answer.reset();
    const auto frame = LightFrame::open(packet.frame());
    if (!frame) ADD_FAILURE() << packet.toString().toStdString() << " means nothing to the light";
    if (frame) lamp.receive(*frame);
    return answer;
  }
  QByteArray read(CommandType command) {
    const auto packet = ask(readRequest(command));
    if (!packet) ADD_FAILURE() << enumText(command).toStdString() << " has no answer";
    // The failure is noted already; the empty payload lets the caller's parser still run.
    return packet ? packet->payload() : QByteArray();
  }

  SteppedClock clock;
  std::optional<BlePacket> answer;
  // Comes after `clock` and `answer`, as members are built in this order and the lamp needs the
  // one and its callback writes the other.
  SimulatedLamp lamp{simulatedRoster()[0], clock,
                     [this](const LightFrame& frame) { answer = parseBlePacket(frame.seal()); }};
};

PickedColor pick(XyPoint xy) { return PickedColor::create(xy, {}, Qt::white); }

TEST_F(DialogueTest, ALightRepeatsWhatItWasTold) {
  ask(brightnessRequest(0.25, BrightnessEncoding::TwoBytes));
  EXPECT_EQ(parseBrightness(read(CommandType::Brightness))->brightness, 0.25);

  ask(colorTemperatureRequest(2700));
  EXPECT_EQ(parseColorTemperature(read(CommandType::ColorTemperature))->kelvin, 2700);
  EXPECT_EQ(parseCurrentMode(read(CommandType::CurrentMode)), LightMode::Temperature);

  ask(colorRequest({{0.2, 0.3}}));
  // One colour was sent, and the last of the five points has it too. The tolerance leaves room for
  // rounding on the way.
  EXPECT_NEAR(parseColors(read(CommandType::Color))->colors[4].y, 0.3, 1e-4);

  ask(customSceneRequest({{0.2, 0.3}}, 1, 9, true));
  EXPECT_EQ(parseColors(read(CommandType::Color))->scene->speed, 9);
  // While a scene plays the light names no mode that the application knows, so the parser gives
  // nothing.
  EXPECT_FALSE(parseCurrentMode(read(CommandType::CurrentMode)));

  const EffectSelection effect{
      .effectType = EffectType::Prism, .brightness = 100, .speed = 3, .color = pick({0.2, 0.3})};
  ask(effectRequest(effect));
  const auto playing = parseEffect(read(CommandType::Effect), pick);
  EXPECT_EQ(playing->effectType, EffectType::Prism);
  EXPECT_EQ(playing->speed, 3);

  ask(powerReactionRequest({.option = PowerOnOption::Custom, .brightness = 9}));
  EXPECT_EQ(parsePowerOnSettings(read(CommandType::PowerReaction))->option, PowerOnOption::Custom);

  ask(fadeTimeRequest(true, 7));
  // This question carries an argument, which `read()` cannot pass on, so it goes through `ask()`.
  EXPECT_EQ(parseFadeTime(ask(readFadeTimeRequest(true))->payload())->fadeTime, 7);

  const ProgramScheduleData slot{
      .timestamp = 2000000000, .wakeOrSleep = WakeOrSleep::Sleep, .enabled = true, .index = 8};
  ask(setTimerRequest(slot));
  EXPECT_EQ(parseProgramScheduleData(ask(queryTimerRequest(8))->payload()), slot);
  ask(deleteTimerRequest(8));
  // A deleted slot still answers, with data that parses as an empty timer.
  EXPECT_TRUE(parseProgramScheduleData(ask(queryTimerRequest(8))->payload())->isEmpty());
}

TEST_F(DialogueTest, ALightIntroducesItself) {
  const auto info = parseDeviceInfo(read(CommandType::DeviceVersion));
  EXPECT_EQ(info->colorPoints, 5);
  EXPECT_EQ(info->modelNumber, "LS05");
  EXPECT_TRUE(parseText(read(CommandType::ZigbeeSN), 6));
  EXPECT_TRUE(parseText(read(CommandType::MatterPairingCode), 11));
  EXPECT_TRUE(parseText(read(CommandType::MatterQRCode), 22));
  EXPECT_TRUE(parseWord(read(CommandType::GetBootVer)));
  EXPECT_TRUE(parseWord(read(CommandType::GetProtocolVersion)));
  EXPECT_EQ(parseColorTemperatureRange(read(CommandType::ColorTemperatureRange))->max, 20000);
  EXPECT_EQ(parseDeviceMicSettings(read(CommandType::DeviceMicrophone))->mode,
            DeviceMicMode::Disabled);
  EXPECT_EQ(parseByte(read(CommandType::GetRhythmSegmentCount)), 10);
  EXPECT_EQ(parseByte(read(CommandType::LightStripTotalLength)), 10);
  EXPECT_EQ(parseEnergy(read(CommandType::ReadCurrentPower)), 24);
  EXPECT_TRUE(parseEnergy(ask(readDailyEnergyRequest(29))->payload()));
  EXPECT_TRUE(ask(clearEnergyRequest()));
  // Ten colours, as many as the segment count that the light gave above.
  EXPECT_TRUE(ask(phoneMicrophoneRhythmRequest(QList<RhythmSegmentColor>(10))));
}

}  // namespace
