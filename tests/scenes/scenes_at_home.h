/*
 * Sets up the services that scenes need around simulated lights, on a clock that moves only when
 * told to. The constructor lets the lights connect, then empties the record of frames, so a test
 * starts from quiet. From then on each frame sent to a light lands in `heard`, and told() hands it
 * out and forgets it. A test starts an action with run(), which also moves the clock, and then
 * asks told() what reached each light.
 */
#pragma once

#include <QTemporaryDir>

#include "area_manager.h"
#include "color_bridge.h"
#include "device_preview_service.h"
#include "lights_at_home.h"
#include "scene_runtime_store.h"

// A bulb with five colours side by side.
inline LightModel colorBulb(int number) {
  // Two decimal digits keep the address well formed: bulb 7 ends in 00:07. The fifth byte is 00
  // here, so bulbs never share an address with the lamp (01) or the switch (02).
  return {.address = QStringLiteral("C4:5D:83:20:00:%1").arg(number, 2, 10, QLatin1Char('0')),
          .name = QStringLiteral("Bulb %1").arg(number),
          .number = "LB05",
          .kelvinRange = {{2000, 6500}}};
}

// Shines white only.
inline LightModel whiteLamp() {
  return {.address = QStringLiteral("C4:5D:83:20:01:00"),
          .name = QStringLiteral("White lamp"),
          .number = "LW00",
          .colorPoints = 0,
          .kelvinRange = {{2000, 6500}}};
}

inline LightModel wallSwitch() {
  return {.address = QStringLiteral("C4:5D:83:20:02:00"),
          .name = QStringLiteral("Wall switch"),
          .number = "SW04",
          .type = 4,
          .colorPoints = 0};
}

// All of the application that scenes need, with its lights connected.
struct ScenesAtHome : LightsAtHome {
  explicit ScenesAtHome(const QList<LightModel>& roster) : LightsAtHome(roster) {
    services.askForColors(colors);
    for (const auto& light : plugin->lights()) {
      know(*light);
      QObject::connect(light.get(), &SimulatedLight::bytesTravelled,
                       [this, light = light.get()](bool toTheLight, const QByteArray& bytes) {
                         if (toTheLight)
                           heard[light] << QString::fromLatin1(bytes.toHex(' ')).toUpper();
                       });
    }
    // The minute lets the connecting play out. Only after it is `heard` emptied, or the first
    // told() would also return the frames of the setup.
    reconnects.onFirstFrameDisplayed();
    clock.advance(std::chrono::minutes(1));
    heard = {};
    scenes.initialize();
  }
  // The lights still ask for colours until they are at rest.
  ~ScenesAtHome() {
    // The body of a destructor runs while all members still exist, so what the lights send during
    // this last minute still finds `heard` and the services.
    previews.restoreDeviceStates();
    reconnects.setVisible(false);
    clock.advance(std::chrono::minutes(1));
  }

  std::shared_ptr<BleDevice> device(int index) const { return devices.devices().at(index); }
  SimulatedLight& lamp(int index) const { return plugin->light(size_t(index)); }

  // What a light was told since the last question, without the questions that it was asked.
  QStringList told(int index) {
    QStringList told = std::exchange(heard[&lamp(index)], {});
    // In the hex text each byte takes three characters, so position 9 is the fourth byte: "AA BB
    // CC 00" is dropped, "AA BB CC 01" stays.
    told.removeIf([](const QString& frame) { return frame.mid(9, 2) == QLatin1String("00"); });
    return told;
  }

  // Runs what a tap begins, for a while.
  template <typename T>
  QFuture<T> run(QCoro::Task<T> task, Clock::Milliseconds time = std::chrono::milliseconds(500)) {
    // The task has to start first, so that its timers exist when the clock moves. One that needs
    // longer than `time` comes back unfinished.
    const QFuture<T> result = toFuture(std::move(task));
    clock.advance(time);
    return result;
  }

  // Members are built in this order and many hold references to earlier ones, so a service must
  // stand below whatever it is given.
  ColorBridge colors;
  QTemporaryDir folder;
  AreaManager areas{*database, clock, devices};
  LightRegistry registry{devices, status};
  SceneThumbnailCache thumbnails{[this] { return QDir(folder.path()); }};
  SceneManager scenes{*database, thumbnails, clock};
  SceneViewModelFactory viewModels;
  LightLoans loans{devices, status, services};
  SceneRuntimeStore runtime{{.devices = devices,
                             .status = status,
                             .lights = registry,
                             .areas = areas,
                             .scenes = scenes,
                             .viewModels = viewModels,
                             .lightServices = services,
                             .loans = loans}};
  DevicePreviewService previews{clock, devices, loans, viewModels};
  QHash<const SimulatedLight*, QStringList> heard;
};
