#include <gtest/gtest.h>
#include <sys/resource.h>

#include "ble_scanner.h"
#include "simulated_ble_plugin.h"

using namespace std::chrono_literals;

#ifndef __SANITIZE_ADDRESS__  // Which keeps memory that was freed, to find its later uses.

// While a known light is away we listen for it, for weeks, and phones change their addresses.
TEST(BleScanner, ForgetsWhoPassesBy) {
  SteppedClock clock;
  const auto plugin = std::make_shared<SimulatedBlePlugin>(clock, QList<LightModel>());
  const auto scanner = std::make_shared<BleScanner>(plugin, clock);
  rusage before{}, after{};
  getrusage(RUSAGE_SELF, &before);
  for (int minute = 0; minute < 1000; ++minute) {
    const QFuture<void> wait = toFuture(scanner->awaitAdvertisement("c4:5d:83:10:1a:2b"));
    for (int phone = 0; phone < 100; ++phone) {
      emit plugin->advertisementReceived(
          {.deviceId = QStringLiteral("phone %1").arg(minute * 100 + phone),
           .name = "Somebody's phone",
           .serviceData = {{"0000FD6F-0000-1000-8000-00805F9B34FB", QByteArray(20, 'x')}}});
    }
    clock.advance(1min);
    ASSERT_TRUE(wait.isFinished());
  }
  getrusage(RUSAGE_SELF, &after);
  EXPECT_LT(after.ru_maxrss - before.ru_maxrss, 20'000) << "kilobytes";
}

#endif
