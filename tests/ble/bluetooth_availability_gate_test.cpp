/*
 * Checks when the gate in front of the lights closes and what it says then. Each test reports an
 * availability through a simulated plugin, lets the clock move on, and reads the gate's state and
 * texts.
 */
#include "bluetooth_availability_gate.h"

#include <gtest/gtest.h>

#include "simulated_ble_plugin.h"
#include "translation_store.h"

using namespace std::chrono_literals;

namespace {

class BluetoothAvailabilityGateTest : public testing::Test {
 protected:
  BluetoothAvailabilityGateTest() { initTranslations(); }
  // The 100ms give the news time to travel from the plugin to the gate.
  void report(BleAvailability availability) {
    plugin->setAvailability(availability);
    clock.advance(100ms);
  }

  // The order matters: each member is built from those above it.
  SteppedClock clock;
  std::shared_ptr<SimulatedBlePlugin> plugin = std::make_shared<SimulatedBlePlugin>(clock);
  BleAdapterFactory adapters{plugin, clock};
  LightServices services{clock, &adapters};
  BluetoothAvailabilityGate gate{services};
};

TEST_F(BluetoothAvailabilityGateTest, SaysWhatIsMissing) {
  EXPECT_FALSE(gate.isClosed()) << "before the lights come other questions";
  gate.start();
  clock.advance(1s);
  EXPECT_FALSE(gate.isClosed());
  const struct {
    BleAvailability availability;
    const char* title;
    bool canTurnOn, canOpenSettings;
  } cases[] = {
      {BleAvailability::PoweredOff, "Bluetooth Is Turned Off", true, false},
      {BleAvailability::Unsupported, "Bluetooth Hardware Not Found", false, false},
      {BleAvailability::Unauthorized, "Bluetooth permissions denied", false, true},
      {BleAvailability::Unknown, "Bluetooth unavailable", false, true},
  };
  // All cases run on one gate with no recovery between them, so the text must also follow a change
  // from one loss to another.
  for (const auto& c : cases) {
    report(c.availability);
    EXPECT_TRUE(gate.isClosed()) << c.title;
    EXPECT_EQ(gate.title(), c.title);
    EXPECT_EQ(gate.canTurnOn(), c.canTurnOn) << c.title;
    EXPECT_EQ(gate.canOpenSettings(), c.canOpenSettings) << c.title;
  }
}

TEST_F(BluetoothAvailabilityGateTest, GivesASlowComputerEightSeconds) {
  gate.start();
  report(BleAvailability::Resetting);
  clock.advance(7s);
  EXPECT_TRUE(gate.isClosed());
  // Closed but without a title while the adapter may still be starting. 7.1s have passed here; the
  // next second makes it 8.1s, and the title appears.
  EXPECT_EQ(gate.title(), "");
  clock.advance(1s);
  EXPECT_EQ(gate.title(), "Bluetooth unavailable");
  // Starts the wait anew, which clears the title again.
  gate.refresh();
  clock.advance(100ms);
  EXPECT_EQ(gate.title(), "") << "it is still starting";
  report(BleAvailability::PoweredOn);
  EXPECT_FALSE(gate.isClosed());
}

// The choice holds as long as Bluetooth stays away, even if the reason changes. Only its return
// makes the next loss count again.
TEST_F(BluetoothAvailabilityGateTest, WhoGoesOnWithoutIsAskedAgainAfterTheNextLoss) {
  gate.start();
  report(BleAvailability::PoweredOff);
  gate.continueWithout();
  EXPECT_FALSE(gate.isClosed());
  report(BleAvailability::Unsupported);
  EXPECT_FALSE(gate.isClosed());
  report(BleAvailability::PoweredOn);
  report(BleAvailability::PoweredOff);
  EXPECT_TRUE(gate.isClosed());
}

}  // namespace
