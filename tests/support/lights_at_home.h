#pragma once

#include "ble_permissions.h"
#include "reconnect_scheduler.h"
#include "scan_controller.h"
#include "simulated_ble_plugin.h"
#include "temporary_database.h"
#include "white_by_hand.h"

// All of the application that lights need, in a home with simulated ones.
struct LightsAtHome {
  using MakePlugin = std::function<std::shared_ptr<SimulatedBlePlugin>(Clock&)>;

  explicit LightsAtHome(const MakePlugin& makePlugin) : plugin(makePlugin(clock)) {}
  explicit LightsAtHome(const QList<LightModel>& roster = simulatedRoster())
      : plugin(std::make_shared<SimulatedBlePlugin>(clock, roster)) {}
  // What is under way ends before the home does.
  ~LightsAtHome() {
    reconnects.setVisible(false);
    clock.advance(std::chrono::minutes(1));
    // A light that fades is asked on and on.
    while (clock.giveUp()) clock.advance(std::chrono::milliseconds(0));
  }

  // As if it had been added some day before.
  std::shared_ptr<BleDevice> know(const SimulatedLight& light) {
    const auto device =
        BleDevice::create(light.model().icon, light.address(), light.model().name, services);
    devices.addDevice(device);
    return device;
  }
  QList<db::Device> rows() { return DevicesDao(*database, clock).selectAllOrdered(); }

  SteppedClock clock;
  std::shared_ptr<SimulatedBlePlugin> plugin;
  BleAdapterFactory adapters{plugin, clock};
  LightServices services{clock, &adapters};
  TemporaryDatabase database;
  DeviceStatusService status{clock};
  DeviceManager devices{*database, services, status};
  WhiteByHand whites{devices, status, services};
  ReconnectScheduler reconnects{devices, status, services};
  WindowsPermissionService permissions;
  QStringList refused;
};
