#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "app_in_window.h"
#include "scene_library_view.h"
#include "simulated_ble_plugin.h"

using namespace std::chrono_literals;

namespace {

MakeBlePlugin simulated() {
  return [](Clock& clock, const Settings&) { return std::make_shared<SimulatedBlePlugin>(clock); };
}

}  // namespace

TEST(Leaving, InASearch) {
  for (const int ms : {0, 10, 300, 3000, 5000}) {
    for (int i = 0; i < 2; ++i) {
      QTemporaryDir folder;
      AppInWindow app(folder.path(), {}, simulated());
      fprintf(stderr, "NOTE round %d %d\n", ms, i);
      app.clock().advance(3s);
      app.context.navigator.push("/scan");
      QTest::qWait(100);
      app.clock().advance(std::chrono::milliseconds(ms));
      QTest::qWait(50);
    }
  }
}

TEST(Leaving, InAPreview) {
  for (const int ms : {0, 10, 30, 300, 3000}) {
    for (int i = 0; i < 2; ++i) {
      QTemporaryDir folder;
      AppAtHome app(folder.path(), {}, simulated());
      app.context.devices.loadDevices();
      for (const LightModel& model : simulatedRoster()) {
        app.context.devices.addDevice(
            BleDevice::create(model.icon, model.address, model.name, app.context.lightServices));
      }
      app.open();
      app.clock().advance(30s);
      fprintf(stderr, "NOTE preview %d %d\n", ms, i);
      app.context.navigator.push("/scene-pod");
      QTest::qWait(100);
      app.context.container.find<SceneLibraryView>()->preview(2);
      app.clock().advance(std::chrono::milliseconds(ms));
      QTest::qWait(50);
    }
  }
}
