// What one light can do and another can't stands in one table. What has been forgotten beside it
// fails here.
#include "light_abilities.h"

#include "device_row.h"
#include "devices_dao.h"
#include "session_with_light.h"
#include "temporary_database.h"

namespace {

QStringList supportedBy(const DeviceCapabilities& capabilities) {
  QStringList supported;
  for (const LightAbility& ability : lightAbilities()) {
    if (ability.support && (capabilities.*ability.support)() == CapabilitySupport::Supported) {
      supported << enumName(ability.question);
    }
  }
  return supported;
}

class LightAbilitiesTest : public SessionWithLight, public testing::WithParamInterface<size_t> {
 protected:
  LightAbilitiesTest() : SessionWithLight(GetParam()) {}
};

TEST_P(LightAbilitiesTest, ALightTellsAtEachStartWhatItCanDo) {
  assumeSupport(device->capabilities(), CapabilitySupport::Supported);  // By its older firmware.
  meet();
  QStringList able;
  for (const LightAbility& ability : lightAbilities()) {
    const bool understands = lamp().model().understands(uint16_t(ability.question));
    if (ability.support && understands) able << enumName(ability.question);
  }
  EXPECT_EQ(supportedBy(device->capabilities()), able);
}

TEST_P(LightAbilitiesTest, ALightIsAskedForEverySettingThatItKeeps) {
  meet();
  for (const uint16_t setting : light_command::keptAsTold) {
    if (!lamp().model().understands(setting)) continue;
    const QString question = QString::fromLatin1(bytesOf(setting).toHex());
    EXPECT_TRUE(heard.contains(question)) << question.toStdString();
  }
}

INSTANTIATE_TEST_SUITE_P(OfEachKind, LightAbilitiesTest, testing::Range<size_t>(0, 5),
                         [](const auto& info) {
                           return simulatedRoster()[info.param].number.toStdString();
                         });

TEST(LightAbilities, AreStoredEachInItsOwnColumn) {
  SteppedClock clock;
  LightServices services{clock};
  TemporaryDatabase database;
  DevicesDao rows(*database, clock);
  const auto light = BleDevice::create(2, "A1", "Strip", services);
  rows.upsertRecord(toRow(*light, 1, clock.now()));
  for (const LightAbility& ability : lightAbilities()) {
    if (!ability.column) continue;
    assumeSupport(light->capabilities(), CapabilitySupport::Unknown);
    (light->capabilities().*ability.setSupport)(CapabilitySupport::Supported);
    rows.updateCapabilities(toRow(*light, 1, clock.now()));
    DeviceCapabilities restored;
    restoreCapabilities(rows.selectAllOrdered()[0], restored);
    EXPECT_EQ(supportedBy(restored), QStringList(enumName(ability.question)));
  }
}

}  // namespace
