/*
 * Follows one ColorPickerCoordinator through changes of its selection: which lights are chosen,
 * which of them is active, and which colours of other lights are grouped under a point of the
 * active one. The tests change the selection by switching, merging, splitting, losing lights or
 * restoring a snapshot, then read all three back together, as they have to agree. Cancel reasons
 * are gathered through a subscription, so a test also sees which changes end a gesture. No wheel
 * is needed; a plain QObject stands in as the owner of a gesture or change.
 */
#include "color_picker_coordinator.h"

#include <gtest/gtest.h>

namespace {

class CoordinatorTest : public testing::Test {
 protected:
  // The same number gives the same address but a new object, which is how a light that was removed
  // and found again is played.
  std::shared_ptr<BleDevice> makeLight(int number) {
    return BleDevice::create(1, QStringLiteral("C4:00:00:00:00:0%1").arg(number),
                             QStringLiteral("Lamp %1").arg(number), services);
  }
  ColorPickerElementId element(const std::shared_ptr<BleDevice>& light, int slot) const {
    return {light->deviceId(), slot};
  }

  // Members are built in this order and destroyed in reverse: the lights need services, these need
  // the clock, and the subscription has to end before the list that it appends to.
  SteppedClock clock;
  LightServices services{clock};
  std::shared_ptr<BleDevice> desk = makeLight(1), shelf = makeLight(2), hall = makeLight(3);
  ColorPickerCoordinator picker{desk};
  QStringList cancelled;
  Subscription cancels =
      picker.onCancel([this](const QString& reason) { cancelled.append(reason); });
};

TEST_F(CoordinatorTest, AnotherLightEndsWhatWasUnderWay) {
  picker.switchDevice(desk, PickerSelectionMode::LampList);
  EXPECT_TRUE(cancelled.isEmpty()) << "it was selected already";

  // Shelf becomes active, so its own elements drop out of the groups: group 0 keeps hall, and
  // group 2, which held nothing else, disappears.
  picker.selectDevices({shelf, desk, hall}, shelf,
                       {{0, {element(shelf, 1), element(hall, 0)}}, {2, {element(shelf, 2)}}});
  EXPECT_EQ(cancelled, QStringList{"device_switched"});
  EXPECT_EQ(picker.activeDevice(), shelf);
  EXPECT_EQ(picker.selectedDevices(), (DeviceList{shelf, desk, hall}));
  EXPECT_EQ(picker.groups(), (PickerGroups{{0, {element(hall, 0)}}}))
      << "a light does not follow itself";
  EXPECT_TRUE(picker.isSelectedSecondary(hall->deviceId()));
  EXPECT_FALSE(picker.isSelectedSecondary(shelf->deviceId()));
}

TEST_F(CoordinatorTest, ColorsOfOtherLightsJoinAPointAndLeaveItAgain) {
  picker.recordMerge(0, {desk}, {element(desk, 2)}, 1);
  EXPECT_TRUE(picker.groups().isEmpty()) << "these are merged on the wheel itself";

  // Shelf's first colour is given twice and kept once.
  picker.recordMerge(0, {shelf, hall}, {element(shelf, 0), element(hall, 0), element(shelf, 0)}, 1);
  EXPECT_EQ(picker.groupMembers(0), (QList{element(shelf, 0), element(hall, 0)}));
  EXPECT_EQ(picker.selectedDevices(), (DeviceList{desk, shelf, hall}));
  EXPECT_TRUE(picker.isGroupedElsewhere(element(shelf, 0)));
  EXPECT_FALSE(picker.isGroupedElsewhere(element(shelf, 1)));

  picker.moveGroupMembers(0, 4);
  EXPECT_EQ(picker.groups().keys(), QList<int>{4});

  // Splitting out the active light leaves it alone in the selection; splitting out another, as
  // below, makes that one active.
  picker.splitDeviceOut(desk, 0, 4);
  EXPECT_EQ(picker.selectedDevices(), DeviceList{desk});
  picker.recordMerge(0, {shelf}, {element(shelf, 0)}, 1);
  picker.splitDeviceOut(shelf, 0, 0);
  EXPECT_EQ(picker.activeDevice(), shelf);
  EXPECT_TRUE(picker.groups().isEmpty());
}

TEST_F(CoordinatorTest, LightsThatAreGoneLeaveTheSelection) {
  picker.recordMerge(0, {shelf, hall}, {element(shelf, 0), element(hall, 0)}, 1);
  picker.onDeviceListChanged({desk, hall});
  EXPECT_EQ(picker.selectedDevices(), (DeviceList{desk, hall}));
  EXPECT_EQ(picker.groupMembers(0), QList{element(hall, 0)});
  EXPECT_TRUE(picker.selectionReady());

  // Readiness depends on the object and not on its id. Losing shelf above cancelled nothing, so
  // the one reason heard comes from this loss of the active light.
  picker.onDeviceListChanged({makeLight(1), hall});
  EXPECT_FALSE(picker.selectionReady()) << "the same id, but another life";
  EXPECT_EQ(cancelled, QStringList{"device_removed"});
  EXPECT_TRUE(picker.selectedDevices().isEmpty());

  picker.switchDevice(hall, PickerSelectionMode::LampList);
  EXPECT_TRUE(picker.selectionReady()) << "and a new beginning";
}

TEST_F(CoordinatorTest, ASelectionComesBackWithoutTheLightsThatAreGone) {
  picker.recordMerge(0, {shelf, hall}, {element(shelf, 0), element(hall, 0)}, 1);
  const auto before = picker.selection();
  picker.switchDevice(hall, PickerSelectionMode::Pin);

  QObject* owner = nullptr;
  // The owner is known only while the change runs, so it has to be noted from within the signal.
  QObject::connect(&picker, &ColorPickerCoordinator::activeDeviceChanged, &picker,
                   [&] { owner = picker.changeOwner(); });
  QObject wheel;
  picker.runOwnedChange(&wheel, [&] { picker.applySelectionSnapshot(before, {desk, shelf}); });
  EXPECT_EQ(owner, &wheel) << "nobody takes it for a person's choice";
  EXPECT_FALSE(picker.isOwnedChange());
  EXPECT_EQ(picker.activeDevice(), desk);
  EXPECT_EQ(picker.selectedDevices(), (DeviceList{desk, shelf}));
  EXPECT_EQ(picker.groupMembers(0), QList{element(shelf, 0)});

  // Desk was active in the snapshot and isn't among the lights given, so it isn't restored; the
  // groups are emptied all the same.
  picker.applySelectionSnapshot(before, {hall});
  EXPECT_EQ(picker.activeDevice(), desk) << "nothing to go back to";
  EXPECT_TRUE(picker.groups().isEmpty());
}

TEST_F(CoordinatorTest, LightsCountAsLitUntilTheirOwnGestureIsDone) {
  QObject wheel, other;
  picker.beginGesture(&wheel);
  const int first = picker.queuePowerOn({desk->deviceId()});
  picker.beginGesture(&other);
  const int second = picker.queuePowerOn({shelf->deviceId()});
  // The first number is out of date once the second gesture has queued its light, so releasing it
  // frees nothing; the second frees both lights.
  picker.releasePowerOn(first);
  EXPECT_EQ(picker.poweringOn().size(), 2) << "a newer gesture holds them";
  picker.releasePowerOn(second);
  EXPECT_TRUE(picker.poweringOn().isEmpty());
}

TEST_F(CoordinatorTest, WholeLightsJoinAndPart) {
  picker.mergeIntoGroup({shelf, desk});
  EXPECT_EQ(picker.selectedDevices(), (DeviceList{desk, shelf}));
  const int revision = picker.selectionRevision();
  // Shelf is in the selection already, and a merge that changes nothing must not raise the
  // revision.
  picker.mergeIntoGroup({shelf});
  EXPECT_EQ(picker.selectionRevision(), revision);
  picker.splitOut(shelf);
  EXPECT_EQ(picker.selectedDevices(), DeviceList{shelf});
  EXPECT_EQ(picker.activeDevice(), shelf);
}

}  // namespace
