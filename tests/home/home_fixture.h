#pragma once

#include <gtest/gtest.h>

#include <QTest>

#include "meet_light.h"
#include "scene_device_scope.h"
#include "scene_global_controller.h"
#include "simulated_ble_plugin.h"
#include "temporary_database.h"
#include "translation_store.h"

// What the home page works with: stored lights, some of them simulated ones that answer.
class HomeTest : public testing::Test {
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

  TemporaryDatabase database;
  SteppedClock clock;
  std::shared_ptr<SimulatedBlePlugin> plugin = std::make_shared<SimulatedBlePlugin>(clock);
  BleAdapterFactory adapters{plugin, clock};
  LightServices services{clock, &adapters};
  DeviceStatusService status{clock};
  DeviceManager devices{*database, services, status};
  Container container;
};
