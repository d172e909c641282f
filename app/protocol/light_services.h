#pragma once

#include <QColor>
#include <QCoreApplication>
#include <QStringList>
#include <functional>

#include "clock.h"
#include "color_values.h"
#include "light_look.h"
#include "settings.h"
#include "tasks.h"
#include "turns.h"

class BleAdapterFactory;
class BleDevice;
struct ColorBridge;

// A person changes a light by hand: this is what becomes of its look.
struct HandChange {
  QString deviceId;
  LookChange change;
  // How it looked, when the light has told of a change at itself, or by another program.
  std::optional<LightLook> toldAfter = {};
};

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

  // Lights ask the colour library from now on. It must outlive them.
  void askForColors(ColorBridge& colors);

  // Writes what a light can do into its row, when it has one.
  std::function<void(BleDevice&)> persistCapabilities = [](BleDevice&) {};

  // Tells of a person's own change of a light, before it happens if it is made here.
  Broadcast<HandChange> deviceControlHook{};
  // Tells the ids of lights that a change takes out of a running scene: a person's, or one that the
  // light has told. Those that change together leave it together: the rest hears of it once.
  Broadcast<QStringList> sceneRuntimeReleaseHook{};
  // Tells the id of a light that did not take a person's change. It shows again what it showed
  // before.
  Broadcast<QString> refusedChanges{};
  // Tells a light whose own microphone no longer leads it.
  Broadcast<BleDevice*> hardwareRhythmStoppedHook{};

  // Tells the id of a light that has left its music group.
  Broadcast<QString> rhythmGroupForgotten{};

  // Under way while lights get back what they showed before somebody tried something on them.
  LastWork restorations{};

  // Tells the id of a light that has just told the version of its firmware or of its boot loader.
  Broadcast<QString> versionReplies{};

  // The event loop deletes the lights, and the last one may be over already.
  ~LightServices() { QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete); }
};
