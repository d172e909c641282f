#pragma once

#include <QtQml/qqml.h>

#include "container.h"
#include "lights_watch.h"

class Navigator;
class Notices;

// The settings tab.
class SettingsController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(bool isHomeWidgetSupported READ isHomeWidgetSupported CONSTANT)
  // How many lights there are, or for how many of them new firmware waits.
  OBSERVABLE(SettingsController, QString, devicesNote, storeDevicesNote)

 public:
  SettingsController(DeviceManager& devices, Navigator& navigator, Notices& notices)
      : devices_(devices), navigator_(navigator), notices_(notices) {}

  // Home screens with controls are for telephones.
  bool isHomeWidgetSupported() const { return false; }
  Q_INVOKABLE void openPrivacyPolicy();

 protected:
  void onInit() override { watch_.followAll(devices_); }

 private:
  void countDevices();

  DeviceManager& devices_;
  Navigator& navigator_;
  Notices& notices_;
  LightsWatch watch_{{.look = {&BleDevice::updateModelChanged}}, [this] { countDevices(); }};
};
