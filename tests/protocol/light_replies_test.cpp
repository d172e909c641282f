#include "light_replies.h"

#include <gtest/gtest.h>

namespace {

QByteArray hex(const char* text) { return QByteArray::fromHex(text); }

PickedColor onTheLeft(XyPoint xy) { return PickedColor::create(xy, {-1, 0}, Qt::white); }

const QByteArray kWhite = hex("500d5439");

TEST(LightReplies, BrightnessComesInTwoSizes) {
  const struct {
    const char* payload;
    double brightness;
    BrightnessEncoding encoding;
  } cases[] = {
      {"fe", 1, BrightnessEncoding::OneByte},
      {"ff", 1, BrightnessEncoding::OneByte},
      {"2710", 1, BrightnessEncoding::TwoBytes},
      {"1388", 0.5, BrightnessEncoding::TwoBytes},
  };
  for (const auto& c : cases) {
    const auto reply = parseBrightness(hex(c.payload));
    ASSERT_TRUE(reply) << c.payload;
    EXPECT_EQ(reply->brightness, c.brightness) << c.payload;
    EXPECT_EQ(reply->encoding, c.encoding) << c.payload;
  }
  EXPECT_FALSE(parseBrightness(hex("010203")));
}

TEST(LightReplies, ColorsComeAloneOrWithTheSceneThatPlays) {
  const auto still = parseColors(kWhite.repeated(5));
  ASSERT_TRUE(still);
  EXPECT_EQ(still->colors.size(), 5);
  EXPECT_NEAR(still->colors[4].y, 0.329, 1e-5);
  EXPECT_FALSE(still->scene);

  const auto playing = parseColors(kWhite.repeated(5) + hex("ff0902"));
  ASSERT_TRUE(playing && playing->scene);
  EXPECT_EQ(playing->scene->brightness, 1);
  EXPECT_EQ(playing->scene->speed, 9);
  EXPECT_EQ(playing->scene->playState, 2);
  EXPECT_FALSE(parseColors(kWhite.repeated(4)));
}

TEST(LightReplies, ColorTemperatureComesWithOrWithoutItsRange) {
  const auto both = parseColorTemperature(hex("0fa00a8c1964"));
  ASSERT_TRUE(both && both->kelvin && both->range);
  EXPECT_EQ(*both->kelvin, 4000);
  EXPECT_EQ(both->range->min, 2700);
  EXPECT_EQ(both->range->max, 6500);
  EXPECT_FALSE(parseColorTemperature(hex("0a8c1964"))->kelvin);
  EXPECT_FALSE(parseColorTemperature(hex("0fa0"))->range);
  EXPECT_FALSE(parseColorTemperature(hex("0fa000")));
  EXPECT_FALSE(parseColorTemperatureRange(hex("02"))) << "a range that nobody knows";
}

TEST(LightReplies, ADeviceIntroducesItself) {
  const auto info = parseDeviceInfo(hex("05010201030007414243440199"));
  EXPECT_EQ(info, (DeviceInfo{5, 1, 2, 0x0103, 7, "ABCD", FirmwareType::Matter}));
  EXPECT_EQ(parseDeviceInfo(hex("050102010300074142434409"))->firmwareType, FirmwareType::Zigbee);
  EXPECT_FALSE(parseDeviceInfo(hex("0501020103000741424344")));
}

TEST(LightReplies, PowerOnSettingsAreToldApartByTheirLength) {
  EXPECT_EQ(parsePowerOnSettings(hex("00"))->option, PowerOnOption::DefaultOption);
  EXPECT_EQ(parsePowerOnSettings(hex("05"))->option, PowerOnOption::LastUsed);
  EXPECT_EQ(parsePowerOnSettings(hex("c80fa0")),
            (PowerOnSettings{PowerOnOption::PowerRecovery, 200, 4000}));
  const auto custom = parsePowerOnSettings(hex("c8") + kWhite);
  EXPECT_EQ(custom->option, PowerOnOption::Custom);
  EXPECT_NEAR(custom->color.x, 0.3127, 1e-5);
  EXPECT_FALSE(parsePowerOnSettings(hex("c80f")));
}

TEST(LightReplies, ATimerWithUnknownWordsStillHasATime) {
  const auto slot = parseProgramScheduleData(hex("ffffffff090b09070103"));
  EXPECT_EQ(slot, (ProgramScheduleData{
                      .timestamp = 0xFFFFFFFF, .reserved = 7, .enabled = true, .index = 3}));
  EXPECT_TRUE(parseProgramScheduleData(hex("00000000000000000008"))->isEmpty());
  EXPECT_FALSE(parseProgramScheduleData(hex("0000000000000000000c"))->isEmpty()) << "no such slot";
  EXPECT_FALSE(parseProgramScheduleData(hex("00")));
}

TEST(LightReplies, MicrophoneSettingsMustFitTheirMode) {
  const QByteArray colors = kWhite.repeated(5);
  const QByteArray edge = hex("00005439") + kWhite.repeated(4);
  const struct {
    const char* what;
    QByteArray payload;
    DeviceMicMode mode;  // Unknown: refused.
  } cases[] = {
      {"off", hex("00"), DeviceMicMode::Disabled},
      {"off, with something behind", hex("0001"), DeviceMicMode::Unknown},
      {"music", hex("0103") + colors, DeviceMicMode::Music},
      {"music with its brightness", hex("010380") + colors, DeviceMicMode::Music},
      {"music in the dark", hex("010300") + colors, DeviceMicMode::Unknown},
      {"music in a colour that does not exist", hex("0105") + edge, DeviceMicMode::Unknown},
      {"music without its colours", hex("01"), DeviceMicMode::Unknown},
      {"sleep", hex("020305"), DeviceMicMode::Sleep},
      {"a mode that nobody knows", hex("ff"), DeviceMicMode::Unknown},
      {"nothing", {}, DeviceMicMode::Unknown},
  };
  for (const auto& c : cases) {
    const auto settings = parseDeviceMicSettings(c.payload);
    EXPECT_EQ(settings.value_or(DeviceMicSettings{}).mode, c.mode) << c.what;
  }
}

TEST(LightReplies, ARepeatedColorKeepsItsPlaceOnTheWheel) {
  const PickedColor red = PickedColor::create({0.64, 0.33}, {0.9, 0.1}, Qt::red, "palette");
  const auto merged = mergeReportedColorPoints({{0.641, 0.331}, {0.3, 0.3}}, {red, red}, onTheLeft);
  ASSERT_EQ(merged.size(), 2);
  EXPECT_EQ(merged[0], red);
  EXPECT_EQ(merged[1], onTheLeft({0.3, 0.3}));
  EXPECT_EQ(mergeReportedColorPoints({{0.3, 0.3}}, {}, onTheLeft).size(), 1);
}

TEST(LightReplies, AnEffectIsOneTheApplicationKnows) {
  const auto effect = parseEffect(hex("02ff2001500d5439"), onTheLeft);
  ASSERT_TRUE(effect);
  EXPECT_EQ(effect->effectType, EffectType::Fireplace);
  EXPECT_EQ(effect->brightness, 254);
  EXPECT_EQ(effect->speed, 12);
  EXPECT_NEAR(effect->color.xy().x, 0.3127, 1e-5);
  EXPECT_FALSE(parseEffect(hex("0bff2001500d5439"), onTheLeft));
}

TEST(LightReplies, AModeWithoutANameIsNone) {
  EXPECT_EQ(parseCurrentMode(hex("02")), LightMode::Color);
  EXPECT_FALSE(parseCurrentMode(hex("00")));
  EXPECT_FALSE(parseCurrentMode(hex("ff"))) << "no light reports the mode before a scene";
}

}  // namespace
