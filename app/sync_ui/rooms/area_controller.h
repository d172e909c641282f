/*
 * Two value types hand a light and a scene to QML as plain data, and AreaController holds lists of
 * them beside the room itself. QML reads the properties and calls the invokable methods, while
 * refresh() replaces the lists as a whole. Signals and watch_ both lead to refresh() through
 * refresh_. The controller shares ownership of its AreaLights but holds the services by reference,
 * so those must outlive it.
 */
#pragma once

#include "area_lights.h"
#include "bluetooth_availability_gate.h"
#include "firmware_flow_registry.h"
#include "lights_watch.h"
#include "navigator.h"
#include "notices.h"
#include "scene_runtime_store.h"

// A light in the list of its room.
struct AreaLight {
  Q_GADGET
  QML_VALUE_TYPE(areaLight)
  Q_PROPERTY(QString id MEMBER id)
  Q_PROPERTY(QString name MEMBER name)
  Q_PROPERTY(bool isConnected MEMBER isConnected)
  Q_PROPERTY(QString presence MEMBER presence)
  Q_PROPERTY(bool hears MEMBER hears)
  Q_PROPERTY(bool mayLearnToHear MEMBER mayLearnToHear)

 public:
  QString id;
  QString name;
  // Taken from the presence's isReady(), while `presence` is the text for the same state.
  bool isConnected = false;
  QString presence;             // "Connected".
  bool hears = false;           // With its own microphone.
  // Never true together with `hears`: it needs a light that doesn't hear yet and has an update
  // model.
  bool mayLearnToHear = false;  // From the update that waits for it.

  bool operator==(const AreaLight&) const = default;
};

// A scene to play in a room.
struct AreaScene {
  Q_GADGET
  QML_VALUE_TYPE(areaScene)
  Q_PROPERTY(int id MEMBER id)
  Q_PROPERTY(QString name MEMBER name)
  Q_PROPERTY(bool isCurrent MEMBER isCurrent)

 public:
  int id = 0;
  QString name;
  bool isCurrent = false;

  bool operator==(const AreaScene&) const = default;
};

// The page of one room: its scenes, who listens to the music there, and its lights.
class AreaController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(AreaLights* area READ area CONSTANT)
  OBSERVABLE(AreaController, QList<AreaLight>, lights, storeLights)
  OBSERVABLE(AreaController, QList<AreaScene>, scenes, storeScenes)
  OBSERVABLE(AreaController, bool, someMayLearnToHear, storeSomeMayLearnToHear, false)
  // The place of the mode among the three.
  OBSERVABLE(AreaController, int, rhythmMode, storeRhythmMode, 0)

 public:
  // The values are places in kRhythmModes, so both must keep the same order: Device is 2, as
  // "device" is there.
  enum RhythmMode { Off, Phone, Device };
  Q_ENUM(RhythmMode)
  struct Services {
    AreaManager& areas;
    DeviceManager& devices;
    DeviceStatusService& status;
    SceneManager& scenes;
    SceneRuntimeStore& runtime;
    BluetoothAvailabilityGate& bluetooth;
    FirmwareFlowRegistry& firmware;
    Navigator& navigator;
    Notices& notices;
  };
  AreaController(Services services, std::shared_ptr<AreaLights> area)
      : services_(services), area_(std::move(area)) {}

  AreaLights* area() const { return area_.get(); }

  Q_INVOKABLE void playScene(int sceneId);
  Q_INVOKABLE void chooseRhythmMode(int mode);
  Q_INVOKABLE void updateFirmware(const QString& deviceId);
  Q_INVOKABLE void edit();

 protected:
  void onInit() override;

 private:
  void followLights();
  void refresh();
  QCoro::Task<void> play(int sceneId);

  const Services services_;
  const std::shared_ptr<AreaLights> area_;
  Coalesced refresh_{[this] { refresh(); }};
  // Declared after services_ and refresh_, as it takes an address from the one and requests the
  // other. Being destroyed first, it can't call a refresh_ that is already gone.
  LightsWatch watch_{{.look = {&BleDevice::nameChanged, &BleDevice::updateModelChanged},
                      .abilities = {&DeviceCapabilities::deviceMicrophoneSupportChanged},
                      .links = &services_.status},
                     [this] { refresh_.request(); }};
};
