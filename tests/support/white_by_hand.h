#pragma once

#include "reactive_ble_facade.h"
#include "temperature_write_back.h"

// Gives lights a white on the road that the page for picking colours takes.
class WhiteByHand {
 public:
  WhiteByHand(DeviceManager& devices, DeviceStatusService& status, LightServices& services)
      : lights_(devices, status),
        queues_(std::make_unique<ReactiveBlePlatform>(), services.clock),
        writeBack_(std::make_shared<ColorWriteSession>(lights_, writer_), lights_, status,
                   services) {}

  // A person lets go of the pin there. The light shows it a moment later.
  void pick(const std::shared_ptr<BleDevice>& light, int kelvin) {
    writeBack_.writeTemperature(light, kelvin, true);
  }

 private:
  LightRegistry lights_;
  ReactiveBleFacade queues_;
  DeviceColorWriter writer_{queues_};
  TemperatureWriteBack writeBack_;
};
