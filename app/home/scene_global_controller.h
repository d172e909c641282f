#pragma once

#include <QColor>

#include "color_maths.h"
#include "container.h"
#include "lights_watch.h"
#include "night_light.h"
#include "observable.h"
#include "turns.h"

// All lights as one, or those of one room: what the head of the page shows, and what its switch and
// its slider do.
class SceneGlobalController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  OBSERVABLE(SceneGlobalController, int, lightCount, storeLightCount)
  OBSERVABLE(SceneGlobalController, int, controllableCount, storeControllableCount)
  OBSERVABLE(SceneGlobalController, bool, anyControllable, storeAnyControllable)
  OBSERVABLE(SceneGlobalController, bool, anyLightOn, storeAnyLightOn)
  // The mean of the lights that are on, 0.001 to 1.
  OBSERVABLE(SceneGlobalController, double, globalBrightness, storeGlobalBrightness, 0.01)
  // How many can be reached, in words.
  OBSERVABLE(SceneGlobalController, QString, connectionLabel, storeConnectionLabel)
  // At most four, which stand for what all lights that are on show.
  OBSERVABLE(SceneGlobalController, QList<QColor>, gradientColors, storeGradientColors)
  // Some follow the music that their own microphones hear.
  OBSERVABLE(SceneGlobalController, bool, anyInMusicMode, storeAnyInMusicMode)
  // Or the music of this computer.
  OBSERVABLE(SceneGlobalController, bool, anyFollowsMusic, storeAnyFollowsMusic)

 public:
  using IsMember = std::function<bool(const BleDevice&)>;

  // Without `isMember` they are all.
  SceneGlobalController(DeviceManager& devices, DeviceStatusService& status, IsMember isMember = {})
      : devices_(devices), status_(status), isMember_(std::move(isMember)) {}

  // `before` is what the person began at. Unless they are to shine more, those that are off stay
  // so, and a night light stays as dim as it is.
  Q_INVOKABLE void setAllBrightness(double brightness, double before = 0);
  Q_INVOKABLE void setDevicesOnOff(bool on);
  Q_INVOKABLE void stopMusicMode();

 protected:
  void onInit() override;
  void onClose() override;
  // Lights have come or gone.
  void followMembers();

 private:
  DeviceList lights() const { return membersOf(devices_.devices()); }
  DeviceList reachableLights() const { return membersOf(devices_.connectedDevices()); }
  DeviceList membersOf(DeviceList lights) const;
  DeviceList devicesInMusicMode() const;
  // Without those that somebody sleeps or wakes by.
  DeviceList lightsToDim(double wanted, double before) const;
  void refresh();
  void refreshBrightness(DeviceList lit);
  void refreshColors(const DeviceList& lit);

  DeviceManager& devices_;
  DeviceStatusService& status_;
  const IsMember isMember_;
  DimmedTogether dimmed_;
  std::vector<RgbColor> shownColors_;  // Of all lit lights, before they become four.
  Coalesced stateRefresh_{[this] { refresh(); }};
  LightsWatch watch_{
      {.look = {&BleDevice::powerChanged, &BleDevice::brightnessChanged,
                &BleDevice::lightModeChanged, &BleDevice::currentSceneChanged,
                &BleDevice::displayColorsChanged, &BleDevice::pickedColorsChanged,
                &BleDevice::colorTemperatureChanged, &BleDevice::micSettingsChanged,
                &BleDevice::isHardwareRhythmActiveChanged, &BleDevice::isCoveredChanged},
       .links = &status_},
      [this] { stateRefresh_.request(); }};
};
