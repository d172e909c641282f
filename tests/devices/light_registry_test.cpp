/*
 * Checks the picture that LightRegistry gives of the devices in a DeviceManager: what each light
 * can do, which colour it shows, and when its revision or generation moves on. The tests store
 * values straight into a BleDevice, as if the lamp had told them, and compare the next snapshot or
 * lookup. Where change signals matter, they are delivered by processEvents, so the tests decide
 * which changes fall together. The last test needs no registry and covers the value types, which
 * refuse impossible input when they are made.
 */
#include "light_registry.h"

#include <gmock/gmock.h>

#include <QCoreApplication>

#include "temporary_database.h"

using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

constexpr auto unknown = CapabilitySupport::Unknown;
constexpr auto yes = CapabilitySupport::Supported;
constexpr auto no = CapabilitySupport::Unsupported;

DeviceInfo info(int deviceType, int colorPoints) {
  return {.colorPoints = colorPoints, .deviceType = deviceType};
}

// The red is a filler that PickedColor asks for. The expectations rest on the points alone.
QList<PickedColor> colors(const QList<XyPoint>& points) {
  QList<PickedColor> colors;
  for (const XyPoint& point : points) colors << PickedColor::create(point, {}, Qt::red);
  return colors;
}

class LightRegistryTest : public testing::Test {
 protected:
  std::shared_ptr<BleDevice> add(const QString& id) {
    const auto light = BleDevice::create(3, id, "Lamp", services_);
    devices_.addDevice(light);
    return light;
  }
  // The light has to be in the snapshot, as the result of find is used without a check. A socket
  // has no entry there.
  VersionedLightIdentity identityOf(const QString& id) {
    return registry_.snapshot().lights.find(LightIdentity::forDevice(id))->state.identity;
  }

  TemporaryDatabase database_;
  SteppedClock clock_;
  LightServices services_{clock_};
  DeviceStatusService status_{clock_};
  DeviceManager devices_{*database_, services_, status_};
  LightRegistry registry_{devices_, status_};
};

TEST_F(LightRegistryTest, KnowsWhatALightCanDo) {
  const auto light = add("a");
  const LightIdentity identity = LightIdentity::forDevice("a");
  // A gradient needs more than three colour points: five give the slots 0 to 4, while three are
  // treated like one. Unknown is not the same as unsupported: a lamp with colours has not said
  // anything about white yet, and type 9 stays unknown in spite of its five points.
  const struct {
    const char* what;
    std::optional<DeviceInfo> info;
    CapabilitySupport color, temperature, gradient;
    std::optional<QSet<int>> editable;
  } cases[] = {
      {"nothing told yet", std::nullopt, unknown, unknown, unknown, std::nullopt},
      {"five colours", info(1, 5), yes, unknown, yes, QSet{0, 1, 2, 3, 4}},
      {"one colour", info(1, 1), yes, unknown, no, QSet{0}},
      {"white only", info(1, 0), no, yes, no, QSet{0}},
      {"three colours show one", info(1, 3), yes, unknown, no, QSet{0}},
      {"of a type nobody knows", info(9, 5), unknown, unknown, unknown, std::nullopt},
  };
  for (const auto& c : cases) {
    light->storeDeviceInfo(c.info);
    const LightCapabilities can = deriveCapabilities(*light, identity, 0);
    EXPECT_EQ(can.color, c.color) << c.what;
    EXPECT_EQ(can.temperature, c.temperature) << c.what;
    EXPECT_EQ(can.gradient, c.gradient) << c.what;
    EXPECT_EQ(can.editableColorSlots, c.editable) << c.what;
  }
  // The light still has the unknown type of the last case, so it is the range alone that proves it
  // can do white.
  light->setTemperatureRange(2000, 6500);
  EXPECT_EQ(deriveCapabilities(*light, identity, 0).temperature, yes);
}

TEST_F(LightRegistryTest, ShowsNoColorThatCannotBe) {
  const auto light = add("a");
  const auto state = [&] { return registry_.snapshot().lights.begin()->state; };
  light->storeLightMode(LightMode::Color);
  light->storeColorTemperature(2700);
  // The second point adds up to 1.2, and x and y together may not exceed 1. One bad point spoils
  // the whole colour, and the stored 2700 K serve as the fallback.
  light->storePickedColors(colors({{0.3, 0.3}, {0.6, 0.6}}));
  const ColorTarget white = TemperatureColorTarget{KelvinTemperature(2700)};
  EXPECT_EQ(state().colorTarget, ColorTarget(NoColorTarget{}));
  EXPECT_EQ(state().fallbackTarget, white);

  // Now the sum is exactly 1, which is allowed, and each point keeps its index as its slot.
  light->storePickedColors(colors({{0.3, 0.3}, {0.6, 0.4}}));
  const ColorTarget gradient =
      GradientColorTarget({{0, Chromaticity(0.3, 0.3)}, {1, Chromaticity(0.6, 0.4)}});
  EXPECT_EQ(state().colorTarget, gradient);
  // In this mode the picked colours are not what the lamp shows, but they remain the best guess
  // and so move to the fallback.
  light->storeLightMode(LightMode::PreScene);
  EXPECT_EQ(state().colorTarget, ColorTarget(NoColorTarget{}));
  EXPECT_EQ(state().fallbackTarget, gradient);

  // Such a value is dropped and not clamped: 1.5 does not become 1.
  for (const double odd : {1.5, -0.1, std::nan("")}) {
    light->storeBrightness(odd);
    EXPECT_EQ(state().brightness, std::nullopt) << odd;
  }
}

TEST_F(LightRegistryTest, CountsOnlyChangesThatCanBeSeen) {
  const auto light = add("a");
  light->storeLightMode(LightMode::Temperature);
  light->storeColorTemperature(2700);
  const LightSnapshot before = registry_.snapshot();
  QList<qint64> heard;
  QObject::connect(&registry_, &LightRegistry::changed, [&](const LightSnapshot& snapshot) {
    heard << snapshot.revision - before.revision;
  });
  // Two changes before the events are processed make one signal and one step of the revision. The
  // colour has a revision of its own, which power and brightness leave alone.
  light->storePower(true);
  light->storeBrightness(0.5);
  QCoreApplication::processEvents();
  EXPECT_EQ(heard, QList<qint64>({1}));
  const LightState state = registry_.snapshot().lights.begin()->state;
  EXPECT_EQ(state.revision, before.lights.begin()->state.revision + 1);
  EXPECT_EQ(state.colorRevision, before.lights.begin()->state.colorRevision);

  // Losing the 2700 K can be seen and makes revision 2. From -1 to 0 nothing changes in the
  // snapshot, so there is no third signal.
  light->storeColorTemperature(-1);  // From one that shows no colour
  light->storeLightMode(std::nullopt);
  QCoreApplication::processEvents();
  light->storeColorTemperature(0);  // to another.
  QCoreApplication::processEvents();
  EXPECT_EQ(heard, QList<qint64>({1, 2}));
}

TEST_F(LightRegistryTest, AReplacedLightIsAnotherLight) {
  add("a");
  const VersionedLightIdentity old = identityOf("a");
  ASSERT_TRUE(registry_.lookup(old));
  // Ids that differ only in case mean the same light, so this takes the place of the first one.
  // The higher generation is what keeps an old reference from reaching the new device.
  add("A");
  EXPECT_FALSE(registry_.lookup(old)) << "what was meant for the old one is lost";
  EXPECT_GT(identityOf("a").generation(), old.generation());
  EXPECT_TRUE(registry_.lookup(identityOf("a")));
}

TEST_F(LightRegistryTest, ASocketIsNoLight) {
  const auto light = add("a");
  const VersionedLightIdentity identity = identityOf("a");
  light->storePower(true);
  const qint64 revision = registry_.lookup(identity)->entry.state.revision;
  // The device stays in the manager, but counts as a light no longer and leaves both the snapshot
  // and the lookup.
  light->storeDeviceInfo(info(2, 0));
  EXPECT_TRUE(registry_.snapshot().lights.isEmpty());
  EXPECT_FALSE(registry_.lookup(identity));
  // Unlike a replaced light, it comes back under its old generation, so references from before
  // work again.
  light->storeDeviceInfo(std::nullopt);
  EXPECT_EQ(registry_.lookup(identity)->entry.state.revision, revision) << "goes on from there";
}

TEST_F(LightRegistryTest, OffersTheColorsThatTheLightHasNow) {
  const auto light = add("a");
  // Asks with the generation of the moment, so a refusal comes from the slot and not from an
  // outdated reference.
  const auto writable = [&](int slot) {
    return registry_.isSlotWritable(
        {LightColorSlot(LightIdentity::forDevice("a"), slot), identityOf("a").generation()});
  };
  light->storeDeviceInfo(info(1, 5));
  light->storeLightMode(LightMode::Color);
  EXPECT_TRUE(writable(2));
  EXPECT_FALSE(writable(5));
  // White has no separate colours: slot 0 stays writable and slot 2 does not, though the lamp
  // still has its five points.
  light->storeColorTemperature(4000);
  light->storeLightMode(LightMode::Temperature);
  EXPECT_FALSE(writable(2));
  EXPECT_TRUE(writable(0));
  light->storeDeviceInfo(info(1, 1));
  light->storeLightMode(LightMode::Color);
  EXPECT_FALSE(writable(1));

  // Being known is not enough to be controlled. The light can be resolved before, but only the
  // session state makes it controllable.
  EXPECT_FALSE(registry_.resolveLight(identityOf("a"))->availability.controllable);
  light->setSessionState(BleDeviceState::Authored);
  EXPECT_TRUE(registry_.resolveLight(identityOf("a"))->availability.controllable);
}

TEST(Values, RefuseWhatCannotBe) {
  const LightIdentity light = LightIdentity::forDevice(" a ");
  EXPECT_EQ(light.device().deviceId(), " a ");
  const double nan = std::nan("");
  // The messages are compared in part, from the name of the refused value onwards, so a case
  // cannot pass because something else was wrong.
  const struct {
    std::function<void()> make;
    const char* message;
  } cases[] = {
      {[] { BleDeviceIdentity("  "); }, "deviceId): empty identity"},
      {[&] { VersionedLightIdentity(light, -1); }, "generation): must be non-negative"},
      {[] { KelvinTemperature(0); }, "kelvin): must be positive"},
      {[] { ColorTemperatureRange(KelvinTemperature(6500), KelvinTemperature(2000)); },
       "Reversed temperature range"},
      {[] { Chromaticity(1.2, 0.1); }, "x): must be finite and in [0, 1]"},
      {[&] { Chromaticity(0.1, nan); }, "y): must be finite and in [0, 1]"},
      {[] { Chromaticity(0.6, 0.40001); }, "CIE x+y must be <= 1"},
      {[] { GradientColorTarget({}); }, "Gradient colors cannot be empty"},
      {[] {
         // The first slot is valid, so the check has to go through all of them.
         GradientColorTarget({{0, Chromaticity(0, 0)}, {-1, Chromaticity(0, 0)}});
       },
       "slot): must be non-negative"},
  };
  for (const auto& c : cases) {
    EXPECT_THAT(c.make, ThrowsMessage<std::invalid_argument>(HasSubstr(c.message)));
  }
  // Rounding may push a sum slightly over 1: 5e-10 too much is accepted, while the 1e-5 above is
  // refused. A range may also consist of a single temperature.
  EXPECT_NO_THROW(Chromaticity(0.6, 0.4 + 5e-10));
  EXPECT_NO_THROW(ColorTemperatureRange(KelvinTemperature(2700), KelvinTemperature(2700)));
}

}  // namespace
