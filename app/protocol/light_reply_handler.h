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
  // These answer false to a payload that does not fit its command.
  bool apply(const BlePacket& packet);
  bool handleBrightness(const QByteArray& payload);
  bool handleColors(const QByteArray& payload);
  bool handleColorTemperature(const QByteArray& payload);
  bool handleMode(const QByteArray& payload);
  bool handleEffect(const QByteArray& payload);
  bool handleDeviceVersion(const QByteArray& payload);
  bool handleBootVersion(const QByteArray& payload);
  bool handleTimerSlot(const QByteArray& payload);
  bool hearAbility(const BlePacket& answer);
  bool isNews(CommandType told) const;
  PickedColor colorOf(XyPoint told) const;

  BleDevice& device_;
  LightServices& services_;
  LightSession& session_;
};
