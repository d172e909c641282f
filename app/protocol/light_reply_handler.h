#pragma once

#include "ble_device.h"
#include "ble_packet.h"

class LightSession;

// Turns a light's answers and its own reports into the values of its BleDevice. A payload that does
// not fit its command changes nothing.
class LightReplyHandler {
 public:
  LightReplyHandler(BleDevice& device, LightServices& services, LightSession& session)
      : device_(device), services_(services), session_(session) {}

  void handle(const BlePacket& packet);

 private:
  void apply(const BlePacket& packet);
  void handleBrightness(const QByteArray& payload);
  void handleColors(const QByteArray& payload);
  void handleColorTemperature(const QByteArray& payload);
  void handleTemperatureRange(const QByteArray& payload);
  void handleMode(const QByteArray& payload);
  void handleEffect(const QByteArray& payload);
  void handleDeviceVersion(const QByteArray& payload);
  void handleBootVersion(const QByteArray& payload);
  void handleTimerSlot(const QByteArray& payload);
  void handleMicrophone(const QByteArray& payload);
  void handleEnergy(const BlePacket& packet);

  BleDevice& device_;
  LightServices& services_;
  LightSession& session_;
};
