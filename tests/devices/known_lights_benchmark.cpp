/*
 * Measures three costs with 200 lights in the database: reading their rows, building the managers
 * from them, and storing a changed name. Each benchmark makes its Home before the loop, so filling
 * the database is not part of the measured time.
 */
#include <benchmark/benchmark.h>

#include <QTemporaryDir>

#include "area_manager.h"

namespace {

constexpr int lights = 200;

// What the start of the program does before its first picture, with many lights in ten rooms.
struct Home {
  Home() {
    // The first ten lights each bring their room along, so a room is there before a light refers
    // to it. Light 10 goes to room 0 again, which makes 20 lights a room.
    for (int i = 0; i < lights; ++i) {
      const QString room = QString::number(i % 10);
      if (i < 10) database.insert(db::Area{.id = room, .name = room});
      database.insert(db::Device{.id = QString::number(i),
                                 .name = QString("Lamp %1").arg(i),
                                 .areaId = room,
                                 .sortOrder = i + 1});
    }
  }

  // Declared before the database, so the folder outlives it and is deleted after the database is
  // gone.
  QTemporaryDir folder;
  AppDatabase database{[this] { return folder.filePath("vantrel_app.db"); }};
  SystemClock clock;
  LightServices services{clock};
};

void readRows(benchmark::State& state) {
  Home home;
  for (auto _ : state) {
    benchmark::DoNotOptimize(DevicesDao(home.database, home.clock).selectAllOrdered());
  }
}
BENCHMARK(readRows)->Unit(benchmark::kMillisecond);

void loadLights(benchmark::State& state) {
  Home home;
  for (auto _ : state) {
    // New managers in each pass, so nothing that an earlier pass has loaded is reused. Making and
    // destroying them counts as well.
    DeviceStatusService status(home.clock);
    DeviceManager devices(home.database, home.services, status);
    AreaManager areas(home.database, home.clock, devices);
    devices.loadDevices();
    areas.loadAreasFromDb();
    benchmark::DoNotOptimize(areas.areaDeviceIds());
  }
}
BENCHMARK(loadLights)->Unit(benchmark::kMillisecond);

void renameLight(benchmark::State& state) {
  Home home;
  DeviceStatusService status(home.clock);
  DeviceManager devices(home.database, home.services, status);
  devices.loadDevices();
  const auto light = devices.devices()[100];
  for (auto _ : state) {
    // The name differs from the last one in each pass: "a" first, then "b", then "a" again.
    // Storing an equal name could measure an update with nothing to change.
    light->storeName(light->name() == "a" ? "b" : "a");
    devices.updateDevice(light);
  }
}
BENCHMARK(renameLight)->Unit(benchmark::kMillisecond);

}  // namespace
