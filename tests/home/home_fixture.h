#pragma once

#include <gtest/gtest.h>

#include <QTest>

#include "lights_at_home.h"
#include "meet_light.h"
#include "scene_device_scope.h"
#include "scene_global_controller.h"
#include "translation_store.h"

// What the home page works with: stored lights, some of them simulated ones that answer.
class HomeTest : public testing::Test, protected LightsAtHome {
 protected:
  HomeTest() {
    initTranslations();
    translationStore().setLocale({"en", {}});
  }

  void storeLights(int count) {
    for (int i = 1; i <= count; ++i) {
      const QString id = QStringLiteral("mock-lamp-%1").arg(i, 2, 10, QLatin1Char('0'));
      database->insert(db::Device{.id = id, .name = "Lamp", .sortOrder = i, .colorPointCount = 5});
    }
    devices.loadDevices();
  }
  // One that speaks over the radio, connected or not.
  std::shared_ptr<BleDevice> addSimulatedLight(bool connected = true) {
    const auto light = BleDevice::create(1, plugin->light(0).address(), "Real", services);
    devices.addDevice(light);
    if (connected) {
      spawn(meetLight(light), "[Test]");
      clock.advance(std::chrono::seconds(20));
    }
    return light;
  }
  std::shared_ptr<BleDevice> light(int index) const { return devices.devices().at(index); }

  Container container;
};
