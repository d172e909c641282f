#include "lights_watch.h"

#include <gtest/gtest.h>

#include "lights_at_home.h"

namespace {

TEST(LightsWatch, HearsOfTheLightsThatAreThereByThen) {
  LightsAtHome home;
  const auto lamp = home.know(home.plugin->light(0));
  int news = 0;
  LightsWatch watch({.look = {&BleDevice::powerChanged},
                     .abilities = {&DeviceCapabilities::deviceMicrophoneSupportChanged},
                     .links = &home.status},
                    [&] { ++news; });
  watch.followAll(home.devices);
  const auto added = home.know(home.plugin->light(1));

  const auto press = [](BleDevice& light) {
    light.learn([](LightLook& look) { look.power = !look.power; });
  };
  const struct {
    const char* what;
    std::function<void()> happens;
    int news;
  } cases[] = {
      {"a light is switched", [&] { press(*lamp); }, 1},
      {"so is one that came later", [&] { press(*added); }, 1},
      {"it can do more",
       [&] { added->capabilities().setDeviceMicrophoneSupport(CapabilitySupport::Supported); }, 1},
      {"one is removed", [&] { home.devices.removeDevice(lamp); }, 1},
      {"and switched elsewhere", [&] { press(*lamp); }, 0},
      {"the other is still followed", [&] { press(*added); }, 1},
  };
  for (const auto& c : cases) {
    news = 0;
    c.happens();
    EXPECT_EQ(news, c.news) << c.what;
  }
}

}  // namespace
