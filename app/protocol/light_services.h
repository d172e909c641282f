#pragma once

#include <QColor>
#include <QObject>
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

// What every light needs of the application, and the news of all of them together. One object,
// owned by the application's context, which outlives all lights.
class LightServices : public QObject {
  Q_OBJECT

 public:
  // Without `adapters` no light can be reached.
  explicit LightServices(Clock& clock, BleAdapterFactory* adapters = nullptr,
                         Settings settings = {});
  // The event loop deletes the lights, and the last one may be over already.
  ~LightServices() override { finishDeletions(); }

  // Lights ask the colour library from now on. It must outlive them.
  void askForColors(ColorBridge& colors);

  Clock& clock;
  BleAdapterFactory* const adapters;
  const Settings settings;

  // The colour library's answers; the defaults serve where it is missing.
  std::function<QColor(int kelvin)> kelvinToColor = [](int) { return QColor(255, 244, 229); };
  std::function<PickedColor(XyPoint)> pickedColorFromXy = [](XyPoint xy) {
    return PickedColor::create(xy, {0, 0}, Qt::white);
  };

  // Under way while lights get back what they showed before somebody tried something on them.
  LastWork restorations;

 signals:
  // A person changes a light by hand. Told before it happens, if it is done here.
  void deviceControlHook(const HandChange& byHand);
  // A change takes lights out of a running scene: a person's, or one that the light has told. Those
  // that change together leave it together: the rest hears of it once.
  void sceneRuntimeReleaseHook(const QStringList& deviceIds);
  // A light of a running scene was put out, but not from here, or falls asleep. The others play on:
  // some of them may be off as well by now, and would be lit by whatever they are told.
  void wentDark(const QString& deviceId);
  // A light that was away, dark or lent shows its scene again.
  void returnedInScene(const QString& deviceId);
  // A light did not take a person's change. It shows again what it showed before.
  void changeRefused(const QString& deviceId);
  // Its own microphone no longer leads the light.
  void hardwareRhythmStoppedHook(BleDevice* light);
  // The light has left its music group.
  void rhythmGroupForgotten(const QString& deviceId);
  // The light has told something new about what it can do.
  void capabilitiesTold(const BleDevice& light);
  // The light has told the version of its firmware or of its boot loader.
  void versionTold(const QString& deviceId);
};
