#pragma once

#include <QJsonObject>

#include "light_loans.h"
#include "lights_watch.h"
#include "scene_memory.h"

// Lights over which something lies for a while: frames of music or a film, or colours to know them
// apart. Where the program ends without a goodbye, or while it can't reach them, they would show
// that for ever. So they are remembered, and the next start lets them show again what lies below.
class CoveredLights {
 public:
  struct Services {
    Preferences& preferences;
    DeviceManager& devices;
    LightLoans& loans;
    SceneMemory& scenes;
    LightServices& lights;
  };
  explicit CoveredLights(Services services);
  ~CoveredLights();

 private:
  void refresh();
  void refresh(BleDevice& light);
  QCoro::Task<void> uncover(std::shared_ptr<BleDevice> light, QJsonObject known);
  QJsonObject describe(const BleDevice& light) const;
  void showBelow(LightLook& look, const QJsonObject& known) const;
  QList<PickedColor> colorsIn(const QJsonValue& points) const;
  void save();

  const Services services_;
  QJsonObject covered_;  // What is known of each, by id.
  QSet<QString> left_;   // Those since the last time, and not lit since.
  QObject listener_;
  Coalesced refreshMarks_{[this] { refresh(); }};  // They may change with every step of a drag.
  Timer afterAnswer_{services_.lights.clock};
  Timer saving_{services_.lights.clock};  // Once for all lights that join or leave a film.
  LightsWatch watch_{{.look = {&BleDevice::hasToldLookChanged, &BleDevice::powerChanged,
                               &BleDevice::isCoveredChanged}},
                     [this] { refresh(); }};
};
