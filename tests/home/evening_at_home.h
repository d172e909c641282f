#pragma once

#include <gtest/gtest.h>

#include <QQmlEngine>
#include <QTemporaryDir>

#include "app_context.h"
#include "fake_capture.h"
#include "routes.h"
#include "simulated_ble_plugin.h"

class PairedLight;
class SceneGlobalController;

// The whole application but for its window, in a home with simulated lights. It knows what home
// says of each light, and what the light shows.
class EveningAtHome {
 public:
  using Folder = std::shared_ptr<QTemporaryDir>;

  // Ready lights, and no page above home. In the folder of an earlier evening, they and the program
  // remember that one.
  explicit EveningAtHome(const QList<LightModel>& roster,
                         Folder folder = std::make_shared<QTemporaryDir>());
  ~EveningAtHome();

  SteppedClock& clock() { return static_cast<SteppedClock&>(*context.clock); }
  void wait(Clock::Milliseconds time) { clock().advance(time); }

  const Folder& folder() const { return folder_; }
  int count() const { return int(plugin_->lights().size()); }
  SimulatedLight& lamp(int index) { return plugin_->light(size_t(index)); }
  void loseRadio() { plugin_->setAvailability(BleAvailability::PoweredOff); }
  void regainRadio() { plugin_->setAvailability(BleAvailability::PoweredOn); }
  std::shared_ptr<BleDevice> light(int index) const { return context.devices.devices()[index]; }
  PairedLight& card(int index);
  template <typename Controller>
  Controller& page() {
    return *context.container.find<Controller>();
  }

  // From now on this light tells late, and unasked, what it was told to show. Some do.
  void letRepeat(int index);

  // Five colours that are evenly spread, beginning with a hue in degrees.
  SceneModel scene(int hue);
  SceneModel keep(const SceneModel& scene) { return context.scenes.createCustomScene(scene); }
  // As a tap on its card does.
  void tap(const SceneModel& scene);

  // What can be seen of a lamp, in words.
  QString lookOf(int index);
  // What home says of a light that is not so. Empty: all is true.
  QStringList untruthsAbout(int index);
  // The same of all lights together, and of those of each room.
  QStringList untruthsAboutAll();
  // Of the scene that it is said to show. Nobody sees that while another page lies over home.
  QStringList untruthsAboutTheScene(int index);

 private:
  using IsMember = std::function<bool(const QString& deviceId)>;
  QStringList untruthsAbout(const SceneGlobalController& all, const IsMember& isIn);
  QList<QColor> colorsOf(const SimulatedLamp::Glow& glow);

  const Folder folder_;
  QQmlEngine engine_;
  QObject listener_;
  SimulatedBlePlugin* plugin_ = nullptr;  // Belongs to the context, whose clock it needs.

 public:
  AppContext context;
  FakeCapture capture{context.plugins};
};
