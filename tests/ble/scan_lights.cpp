/*
 * Collects scan results while the Qt event loop runs. A timer prints them and ends the loop
 * normally; a failed scan prints its reason and ends it with exit code 1.
 */
#include <QCoreApplication>
#include <QMap>
#include <cstdio>

#include "clock.h"
#include "qt_ble_plugin.h"
#include "settings.h"
#include "simulated_ble_plugin.h"
#include "windows_ble_adapter.h"

// Lists what advertises around this computer for five seconds; with VANTREL_LIGHTS=simulated, the
// simulated lights.

using namespace std::chrono_literals;

int main(int argc, char** argv) {
  QCoreApplication application(argc, argv);
  SystemClock clock;
  const Settings settings = Settings::fromEnvironment();
  std::shared_ptr<BlePlugin> plugin;
  if (settings.simulatedLights) {
    plugin = std::make_shared<SimulatedBlePlugin>(clock);
  } else {
    plugin = std::make_shared<QtBlePlugin>(clock);
  }
  const auto adapter = BleAdapterFactory(plugin, clock).create();

  // One entry for each id, the latest result replacing the one before, printed in the order of the
  // ids. The scan and the timer both hold it by reference, so it must outlive the event loop.
  QMap<QString, AdapterScanResult> found;
  const auto scan = adapter->startScan().listen(
      {.value = [&found](const AdapterScanResult& result) { found[result.id] = result; },
       .error =
           [](const std::exception_ptr& error) {
             std::printf("%s\n", qPrintable(describe(error)));
             QCoreApplication::exit(1);
           }});
  clock.schedule(5s, [&found] {
    for (const AdapterScanResult& result : found) {
      // The advertised name is preferred; the other one fills in where there is none.
      std::printf("%s  %4d dBm  %s\n", qPrintable(result.id), result.rssi,
                  qPrintable(result.advName.value_or(result.name)));
    }
    QCoreApplication::quit();
  });
  return QCoreApplication::exec();
}
