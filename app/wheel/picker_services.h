#pragma once

struct ColorBridge;
class LightServices;
class DeviceManager;
class DeviceStatusService;
class LightLoans;
class LightRegistry;
class Preferences;

// What the wheels and panels of the colour picker need of the application, which outlives them.
struct PickerServices {
  ColorBridge& colors;
  DeviceManager& devices;
  DeviceStatusService& status;
  LightRegistry& lights;
  LightLoans& loans;
  LightServices& lightServices;
  Preferences& preferences;
};
