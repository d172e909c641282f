#pragma once

#include <QColor>
#include <QCoreApplication>
#include <functional>

#include "clock.h"
#include "color_values.h"
#include "settings.h"
#include "turns.h"

class BleAdapterFactory;
class BleDevice;

// What every light needs of the application. One object, owned by the application's context, which
// outlives all lights.
struct LightServices {
  Clock& clock;
  Settings settings = {};
  BleAdapterFactory* adapters = nullptr;  // None: no light can be reached.

  // The colour library's answers; the defaults serve where it is missing.
  std::function<QColor(int kelvin)> kelvinToColor = [](int) { return QColor(255, 244, 229); };
  std::function<PickedColor(XyPoint)> pickedColorFromXy = [](XyPoint xy) {
    return PickedColor::create(xy, {0, 0}, Qt::white);
  };

  // Writes what a light can do into its row, when it has one.
  std::function<void(BleDevice&)> persistCapabilities = [](BleDevice&) {};

  // Told before a person's own change of a light. Whoever sets one keeps the value before and puts
  // it back.
  std::function<void(const QString& deviceId)> deviceControlHook = [](const QString&) {};
  // Told after a manual change that takes a light out of a running scene.
  std::function<void(const QString& deviceId)> sceneRuntimeReleaseHook = [](const QString&) {};
  // Told when a light's own microphone no longer leads it.
  std::function<void(BleDevice&)> hardwareRhythmStoppedHook = [](BleDevice&) {};

  // Tells the id of a light that has just told the version of its firmware or of its boot loader.
  Broadcast<QString> versionReplies{};

  // The event loop deletes the lights, and the last one may be over already.
  ~LightServices() { QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete); }
};
