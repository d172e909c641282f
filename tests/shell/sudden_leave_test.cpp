#include <gtest/gtest.h>

#include <QQmlEngine>
#include <QTemporaryDir>
#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

#include "app_context.h"
#include "routes.h"
#include "scan_controller.h"
#include "scene_library_view.h"
#include "simulated_ble_plugin.h"

using namespace std::chrono_literals;

namespace {

// All of the application but for its window, with lights that are ready.
struct Home {
  Home() {
    context.devices.loadDevices();
    for (const LightModel& model : simulatedRoster()) {
      context.devices.addDevice(
          BleDevice::create(model.icon, model.address, model.name, context.lightServices));
    }
    context.attachTo(engine);
    defineRoutes(context, engine);
    context.navigator.reset("/");
    context.reconnects.onFirstFrameDisplayed();
    wait(30s);
  }
  void wait(Clock::Milliseconds time) { static_cast<SteppedClock&>(*context.clock).advance(time); }

  const QTemporaryDir folder;
  QQmlEngine engine;
  AppContext context{
      Storage(folder.path(), folder.path()),
      [](Clock& clock, const Settings&) { return std::make_shared<SimulatedBlePlugin>(clock); },
      {},
      std::make_unique<SteppedClock>()};
};

}  // namespace

// Somebody closes the program while the radio is busy. Who waits for an answer must not turn to
// services that are gone, when the event loop runs on.
TEST(SuddenLeave, EndsASearchAndAPreview) {
#ifdef __SANITIZE_ADDRESS__
  const __lsan::ScopedDisabler whoWaitsForTheRadioIsNeverFreed;
#endif
  const std::function<void(Home&)> acts[] = {
      [](Home& home) {
        home.context.navigator.push("/scan");
        home.context.container.find<ScanController>()->startScan();
      },
      [](Home& home) {
        home.context.navigator.push("/scene-pod");
        home.context.container.find<SceneLibraryView>()->preview(2);
      }};
  for (const auto& act : acts) {
    for (const auto moment : {0ms, 7ms, 21ms, 300ms}) {
      auto home = std::make_unique<Home>();
      act(*home);
      home->wait(moment);
      home.reset();
      SteppedClock().advance(1s);
    }
  }
}
