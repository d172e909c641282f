/*
 * Drives the picker by tapping rows, as its list would, and checks the choice, the toasts and what
 * may be done next. The fixture fills a home with six lights and keeps the latest toast in a
 * string, and each test opens a picker on an earlier choice.
 */
#include "music_sync_device_picker.h"

#include <gtest/gtest.h>

#include "lights_at_home.h"
#include "translation_store.h"

namespace {

// Lights that are always there, and one that is not; the last can't follow music.
class MusicSyncDevicePickerTest : public testing::Test {
 protected:
  MusicSyncDevicePickerTest() {
    initTranslations();
    translationStore().setLocale({"en", {}});
    QObject::connect(&notices, &Notices::toastRequested,
                     [this](const QString& message) { told = message; });
    // Tests tap by row, so this order matters: "gone" is row 4 and "mock-5" row 5. Being last is
    // what makes "mock-5" lose its support below.
    for (const char* id : {"mock-1", "mock-2", "mock-3", "mock-4", "gone", "mock-5"}) {
      const auto light = BleDevice::create(1, id, id, home.services);
      light->capabilities().setPhoneMicrophoneRhythmSupport(CapabilitySupport::Supported);
      home.devices.addDevice(light);
    }
    home.devices.devices().last()->capabilities().setPhoneMicrophoneRhythmSupport(
        CapabilitySupport::Unsupported);
    home.clock.advance(std::chrono::seconds(1));
  }

  std::shared_ptr<MusicSyncDevicePicker> open(const QStringList& chosen) {
    return std::make_shared<MusicSyncDevicePicker>(
        chosen, home.devices.devices(), home.status, notices,
        std::make_shared<MusicSyncPreviewSession>(home.devices, home.status, loans));
  }
  static void tap(MusicSyncDevicePicker& picker, int row) {
    auto lights = picker.lights();
    // The list is passed to its own accessor by address, so it has to be a named variable.
    picker.toggle(lights.at(&lights, row));
  }
  static QStringList saved(const MusicSyncDevicePicker& picker) {
    return picker.result(false).value<MusicSyncPickerResult>().deviceIds;
  }

  // Members are built in this order, and the loans take references into the home, so the home must
  // come first.
  LightsAtHome home;
  LightLoans loans{home.devices, home.status, home.services};
  Notices notices;
  QString told;
};

TEST_F(MusicSyncDevicePickerTest, TakesUpToThreeLightsThatCanFollow) {
  const auto picker = open({"mock-3", "mock-5", "gone"});
  EXPECT_EQ(saved(*picker), QStringList({"mock-3", "gone"})) << "in the order of the home page";
  const struct {
    const char* what;
    int row;
    int count;
    QString told;
  } taps[] = {
      {"it can't follow music", 5, 2, {}},
      {"one more", 0, 3, {}},
      {"one too many", 1, 3, "Select up to 3 lights"},
      {"no longer", 4, 2, {}},
      {"it is not there", 4, 2, "Light is offline. Power it on first."},
  };
  for (const auto& c : taps) {
    // Without this, a toast from the tap before would pass for one from this tap.
    told.clear();
    tap(*picker, c.row);
    EXPECT_EQ(picker->count(), c.count) << c.what;
    EXPECT_EQ(told, c.told) << c.what;
  }
  // "mock-1" was chosen last but is saved first, since rows set the order.
  EXPECT_EQ(saved(*picker), QStringList({"mock-1", "mock-3"}));
}

TEST_F(MusicSyncDevicePickerTest, OnlyALightThatIsThereCanBePutIntoTheRoom) {
  const auto picker = open({"gone"});
  EXPECT_TRUE(picker->canSave());
  EXPECT_FALSE(picker->canEditLayout());
  // Row 0 is "mock-1"; "gone" stays chosen, so one light that is there is enough.
  tap(*picker, 0);
  EXPECT_TRUE(picker->canEditLayout());
}

}  // namespace
