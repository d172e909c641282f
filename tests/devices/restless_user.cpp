#include <QGuiApplication>
#include <cstdio>

#include "area_manager.h"

// A program to be killed: renames, reorders and moves the lights in the database given, without
// end.
int main(int argc, char** argv) {
  QGuiApplication application(argc, argv);
  AppDatabase database([&] { return application.arguments().at(1); });
  SystemClock clock;
  LightServices services{clock};
  DeviceStatusService status(clock);
  DeviceManager devices(database, services, status);
  AreaManager areas(database, clock, devices);
  devices.loadDevices();
  areas.loadAreasFromDb();
  QStringList friends;
  for (const auto& light : devices.devices()) {
    if (light->deviceId().toInt() % 2) friends << light->deviceId();
  }
  for (int round = 0;; ++round) {
    DeviceList order = devices.devices();
    order.append(order.takeFirst());
    devices.updateDeviceOrder(order);
    areas.saveArea(round % 2 ? "attic" : "cellar", "Party", "sofa", friends);
    order[0]->storeName(QString(2000, QChar('a' + round % 26)));
    devices.updateDevice(order[0]);
    if (round > 0) continue;
    std::puts("busy");
    std::fflush(stdout);
  }
}
