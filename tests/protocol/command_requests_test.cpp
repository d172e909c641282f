#include "command_requests.h"

#include <gtest/gtest.h>

namespace {

TEST(CommandRequests, SayWhatTheyMeanInBytes) {
  const XyPoint white = whiteD65;
  const EffectSelection candle{
      .brightness = 0, .speed = 40, .color = PickedColor::create(white, {}, Qt::white)};
  const ProgramScheduleData wake{.timestamp = 0x65F00000,
                                 .fadeTime = FadeTime::TwentyMinutes,
                                 .style = TimerStyle::Sunset,
                                 .reserved = 7,
                                 .enabled = true,
                                 .index = 3};
  const struct {
    const char* what;
    BlePacket packet;
    const char* payload;
  } cases[] = {
      {"the dimmest glow is not off", brightnessRequest(0, BrightnessEncoding::OneByte), "01"},
      {"half, in one byte", brightnessRequest(0.5, BrightnessEncoding::OneByte), "7f"},
      {"half, in two bytes", brightnessRequest(0.5, BrightnessEncoding::TwoBytes), "1388"},
      {"beyond full is full", brightnessRequest(1.2, BrightnessEncoding::TwoBytes), "2710"},
      {"each colour point its colour", colorRequest({white, {1.2, -0.1}}), "500d5439ffff0000"},
      {"6500 kelvin", colorTemperatureRequest(6500), "1964"},
      {"an effect within its limits", effectRequest(candle), "01010c01500d5439"},
      {"a scene's brightness is cut, not rounded", presetSceneRequest(9, 0.4999), "7e09"},
      {"a scene of one colour", customSceneRequest({white}, 1, 6, true), "500d5439fe0601"},
      {"a frame of music", phoneMicrophoneRhythmRequest({{255, 96, white}}), "ff60500d543901"},
      {"power on with a colour", powerReactionRequest({PowerOnOption::Custom, 200}), "c8500d5439"},
      {"power on in white", powerReactionRequest({PowerOnOption::PowerRecovery, 200, 4000}),
       "c80fa0"},
      {"power on as it was", powerReactionRequest({PowerOnOption::LastUsed}), "01"},
      {"a timer", setTimerRequest(wake),
       "65f000000114030701"
       "03"},
      {"a timer deleted", deleteTimerRequest(3), "0300"},
      {"a timer asked for", queryTimerRequest(3), "03"},
      {"the boot loader", setFirmwareTypeRequest(FirmwareType::Boot), "03"},
      {"the clock", syncTimestampRequest(0x65F01234), "65f01234"},
      {"the last word", resetDeviceRequest(0x52534554), "52534554"},
  };
  for (const auto& c : cases) EXPECT_EQ(c.packet.payload().toHex(), c.payload) << c.what;
}

TEST(CommandRequests, MusicOnALongStripStillFitsIntoOneWrite) {
  const BlePacket packet = phoneMicrophoneRhythmRequest(QList<RhythmSegmentColor>(60));
  EXPECT_EQ(packet.frame().size(), 240);
  EXPECT_EQ(packet.payload().back(), 1);
}

}  // namespace
