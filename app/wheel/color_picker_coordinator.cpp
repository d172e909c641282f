/*
 * Holds the one selection that the wheels and panels share: an active light, the lights coloured
 * with it, and groups that tie single slots of those others to an anchor slot of the active one. A
 * new selection passes through `select`, while lights that merely drop out pass through
 * `keepSelected`. Gestures have one owner at a time and are ended for everybody by
 * `cancelGestures`. Changes made inside `runOwnedChange` carry an owner, by which listeners tell
 * them from a person's choice.
 */
#include "color_picker_coordinator.h"

#include <algorithm>

#include "lights_watch.h"
#include "log.h"
#include "palette_source.h"

namespace {

std::shared_ptr<BleDevice> findDevice(const DeviceList& devices, const QString& deviceId) {
  const auto found = std::find_if(devices.begin(), devices.end(), [&](const auto& device) {
    return device->deviceId() == deviceId;
  });
  return found == devices.end() ? nullptr : *found;
}

// Ignores null, so the result of `findDevice` can be passed in unchecked.
void appendOnce(DeviceList& devices, const std::shared_ptr<BleDevice>& device) {
  if (device && !findDevice(devices, device->deviceId())) devices.append(device);
}

// Groups that lose their last member are dropped as well, so that an empty map means that no slot
// is tied; `splitOut` relies on this.
template <typename Keep>
PickerGroups filtered(const PickerGroups& groups, Keep keep) {
  PickerGroups kept;
  for (auto group = groups.begin(); group != groups.end(); ++group) {
    QList<ColorPickerElementId> members;
    std::copy_if(group->begin(), group->end(), std::back_inserter(members), keep);
    if (!members.isEmpty()) kept.insert(group.key(), members);
  }
  return kept;
}

// The slots of the grouping index the colours directly, so it has to be the grouping of this very
// light.
bool hasOneColorEach(const BleDevice& light, const PointMergeGrouping& merged) {
  const QList<PaletteColorPoint> shown = paletteSource(light);
  return std::ranges::all_of(merged.groups(), [&](const PointMergeGroup& group) {
    return std::ranges::all_of(group.members, [&](int slot) {
      return isSameColor(shown[slot].xy, shown[group.anchor].xy);
    });
  });
}

}  // namespace

ColorPickerCoordinator::ColorPickerCoordinator(const std::shared_ptr<BleDevice>& light) {
  storeSelectedDevices({light});
  storeActiveDevice(light);
}

// ---- Which lights

void ColorPickerCoordinator::switchDevice(const std::shared_ptr<BleDevice>& device,
                                          PickerSelectionMode mode, const PickerGroups& groups,
                                          const DeviceList& devices) {
  const DeviceList wanted = devices.isEmpty() ? DeviceList{device} : devices;
  const DeviceList current = selectedDevices();
  // Equal sizes and every current light found among the wanted ones make the same set, in whatever
  // order, as neither list names a light twice.
  const bool isSameSet = wanted.size() == current.size() &&
                         std::all_of(current.begin(), current.end(), [&](const auto& selected) {
                           return findDevice(wanted, selected->deviceId());
                         });
  // Choosing the same lights again changes only the mode: a gesture goes on, and `groups` is not
  // looked at. After `endSession` the selection isn't ready, so even the same light takes the full
  // path below.
  if (device == activeDevice() && isSameSet && selectionReady()) return storeMode(mode);

  // Comes before the new selection is stored, so that the listeners wind up their gestures while
  // the old light is still the active one.
  cancelGestures(QStringLiteral("device_switched"));
  storeMode(mode);
  storePinSelection(mode == PickerSelectionMode::Pin);
  if (mode == PickerSelectionMode::Pin) storePinRevision(pinRevision() + 1);
  storeSelectionReady(true);
  select(device, wanted, groups);
}

void ColorPickerCoordinator::selectDevices(const DeviceList& devices,
                                           const std::shared_ptr<BleDevice>& active,
                                           const PickerGroups& groups) {
  if (devices.isEmpty()) return;
  // The active light goes first and is not repeated: [B, A, C] with A active becomes [A, B, C].
  DeviceList wanted{active};
  for (const auto& device : devices) appendOnce(wanted, device);
  switchDevice(active, PickerSelectionMode::Pin, groups, wanted);
}

void ColorPickerCoordinator::selectDeviceGroup(const std::shared_ptr<BleDevice>& device,
                                               const DeviceList& devices,
                                               const PickerGroups& groups) {
  // Unlike `switchDevice` this cancels no gesture. The owned change below keeps wheels that follow
  // the active light from taking it for a person's switch, which would end the drag.
  selectByPin();
  storeSelectionReady(true);
  runOwnedChange(this,
                 [&] { select(device, devices.isEmpty() ? DeviceList{device} : devices, groups); });
}

void ColorPickerCoordinator::selectByPin() {
  storeMode(PickerSelectionMode::Pin);
  storePinSelection(true);
  // Mode and flag may be set already when another pin is chosen. The number changes even then.
  storePinRevision(pinRevision() + 1);
}

void ColorPickerCoordinator::select(const std::shared_ptr<BleDevice>& active,
                                    const DeviceList& devices, const PickerGroups& groups) {
  clearAnticipation();
  storeGroups(filtered(groups, [&](const ColorPickerElementId& member) {
    // Groups name only slots of other lights. How the active light's own points are merged is kept
    // in `groupings_`.
    return member.deviceId != active->deviceId();
  }));
  storeSelectedDevices(devices);
  storeSelectionRevision(selectionRevision() + 1);
  // Last, so that whoever follows the active light finds all else settled.
  storeActiveDevice(active);
}

DeviceList ColorPickerCoordinator::secondaryDevices() const {
  DeviceList others;
  for (const auto& device : selectedDevices()) {
    if (device->deviceId() != activeDevice()->deviceId()) others.append(device);
  }
  return others;
}

bool ColorPickerCoordinator::isSelectedSecondary(const QString& deviceId) const {
  return findDevice(secondaryDevices(), deviceId) != nullptr;
}

void ColorPickerCoordinator::mergeIntoGroup(const DeviceList& devices) {
  DeviceList merged{activeDevice()};
  // The lights already selected come before the new ones, so their order stays.
  for (const auto& device : selectedDevices() + devices) appendOnce(merged, device);
  clearAnticipation();
  // The merged list holds all that was selected, so an equal size means that nothing was added and
  // the revision may stay.
  if (merged.size() == selectedDevices().size()) return;
  storeSelectedDevices(merged);
  storeSelectionRevision(selectionRevision() + 1);
  appLog(QStringLiteral("[SMOKE_COLOR_PICKER_GROUP] event=merge count=%1 members=%2")
             .arg(merged.size())
             .arg(idsOf(merged).join(u',')));
}

void ColorPickerCoordinator::splitOut(const std::shared_ptr<BleDevice>& device) {
  // A light that is alone and has no ties can't be split, and must not count as a new choice by
  // pin.
  if (selectedDevices().size() <= 1 && groups().isEmpty()) return;
  selectByPin();
  runOwnedChange(this, [&] { select(device, {device}, {}); });
  appLog(QStringLiteral("[SMOKE_COLOR_PICKER_GROUP] event=split active=") + device->deviceId());
}

// ---- Which of their colours follow a point of the active light

void ColorPickerCoordinator::recordMerge(int anchor, const DeviceList& devices,
                                         const QList<ColorPickerElementId>& members,
                                         int pointCount) {
  clearAnticipation();
  PickerGroups merged = groups();
  // This may create the group, but only in the copy. If no member is new, the return below leaves
  // the stored groups without an empty entry.
  QList<ColorPickerElementId>& group = merged[anchor];
  const qsizetype before = group.size();
  for (const ColorPickerElementId& member : members) {
    if (member.deviceId != activeDevice()->deviceId() && !group.contains(member)) {
      group.append(member);
    }
  }
  if (group.size() == before) return;
  QStringList points;
  for (const ColorPickerElementId& member : group) points.append(pickerElementKey(member));
  // For the log only: 2 points of the active light and 3 members of others make 5 elements.
  const qsizetype count = pointCount + group.size();
  storeGroups(merged);
  // Reads the groups stored just before. Lights that were selected without a tied slot stay
  // selected.
  rebuildSelectedFromGroups(devices, true);
  storeSelectionRevision(selectionRevision() + 1);
  appLog(QStringLiteral("[SMOKE_COLOR_PICKER_GROUP] event=merge count=%1 element_count=%2 "
                        "members=%3 elements=%4")
             .arg(selectedDevices().size())
             .arg(count)
             .arg(idsOf(selectedDevices()).join(u','), points.join(u',')));
}

void ColorPickerCoordinator::splitDeviceOut(const std::shared_ptr<BleDevice>& device, int slot,
                                            std::optional<int> anchor) {
  selectByPin();
  // Taking the active light's point out of its group dissolves that group alone. A light remains
  // selected only if another group still names it: with 0:[B] and 2:[B, C], splitting anchor 2
  // keeps B and drops C. In the other case the light that is split out becomes the whole
  // selection.
  if (device == activeDevice() && anchor) {
    PickerGroups rest = groups();
    rest.remove(*anchor);
    clearAnticipation();
    storeGroups(rest);
    rebuildSelectedFromGroups({}, false);
    storeSelectionRevision(selectionRevision() + 1);
  } else {
    runOwnedChange(this, [&] { select(device, {device}, {}); });
  }
  appLog(QStringLiteral("[SMOKE_COLOR_PICKER_GROUP] event=split active=%1 slot=%2")
             .arg(device->deviceId())
             .arg(slot));
}

// Puts the active light first, then those that the groups name, then, if asked, the rest of the
// earlier selection. Members are looked up among the earlier lights and `known`; one that is in
// neither is passed over. The groups must be stored before this is called.
void ColorPickerCoordinator::rebuildSelectedFromGroups(const DeviceList& known,
                                                       bool includeSelected) {
  const DeviceList before = selectedDevices();
  DeviceList selected{activeDevice()};
  for (const auto& members : groups()) {
    for (const ColorPickerElementId& member : members) {
      appendOnce(selected, findDevice(before + known, member.deviceId));
    }
  }
  if (includeSelected) {
    for (const auto& device : before) appendOnce(selected, device);
  }
  storeSelectedDevices(selected);
}

void ColorPickerCoordinator::moveGroupMembers(int fromAnchor, int toAnchor) {
  remapGroupKeys({{fromAnchor, toAnchor}});
}

void ColorPickerCoordinator::remapGroupKeys(const QMap<int, int>& slotMap) {
  PickerGroups remapped;
  const PickerGroups before = groups();
  for (auto group = before.begin(); group != before.end(); ++group) {
    // Anchors missing from the map keep their key. Two that land on the same key are joined
    // without repeats: with 1 mapped to 0, 0:[a] and 1:[a, b] become one group 0 of a and b.
    QList<ColorPickerElementId>& members = remapped[slotMap.value(group.key(), group.key())];
    for (const ColorPickerElementId& member : *group) {
      if (!members.contains(member)) members.append(member);
    }
  }
  storeGroups(remapped);
}

void ColorPickerCoordinator::partWhatDiffers(const DeviceList& recolored) {
  if (gestureOwner_) return;  // They all get the colour of the pin in hand.
  for (const auto& light : recolored) {
    const auto grouping = groupingOf(light->deviceId());
    // Only the record of merged points goes here. Whether the light itself stays selected is
    // decided below.
    if (grouping && !hasOneColorEach(*light, *grouping)) removeDeviceEntries(light->deviceId());
  }
  DeviceList rest = selectedDevices();
  rest.removeIf([&](const auto& light) {
    // New colours on the active light put every companion to the test, as the pins they follow
    // have changed. New colours on a companion test that one alone.
    const bool isNew = recolored.contains(light) || recolored.contains(activeDevice());
    return light != activeDevice() && isNew && !isColoredAsJoined(*light);
  });
  if (rest.size() < selectedDevices().size()) keepSelected(rest);
}

void ColorPickerCoordinator::partWhatIsDark() {
  DeviceList lit = selectedDevices();
  lit.removeIf([this](const auto& light) {
    // A light that has not told its look yet isn't known to be dark, and one being switched on may
    // still report that it is off. Both stay.
    return light->hasToldLook() && !light->power() && !poweringOn().contains(light->deviceId());
  });
  // If all are dark nothing changes, as the picker needs an active light. Equal sizes mean that
  // none is dark.
  if (gestureOwner_ || lit.isEmpty() || lit.size() == selectedDevices().size()) return;
  if (lit.contains(activeDevice())) return keepSelected(lit);
  // The active light itself is dark, so the first lit one takes over alone: of A (dark), B and C,
  // only B stays selected. The groups go too, since their anchors were points of A.
  switchDevice(lit.first(), mode());
}

// A light with tied slots is judged by those alone, each against its anchor's colour; its other
// slots may show anything. Without tied slots it is compared slot by slot with the active light.
bool ColorPickerCoordinator::isColoredAsJoined(const BleDevice& other) const {
  const QList<PaletteColorPoint> pins = paletteSource(*activeDevice());
  const QList<PaletteColorPoint> shown = paletteSource(other);
  const auto isSame = [&](int slot, int pin) { return isSameColor(shown[slot].xy, pins[pin].xy); };
  bool isWhole = true;
  const PickerGroups joined = groups();
  for (auto group = joined.begin(); group != joined.end(); ++group) {
    for (const ColorPickerElementId& member : *group) {
      if (member.deviceId != other.deviceId()) continue;
      if (!isSame(member.slot, group.key())) return false;
      isWhole = false;
    }
  }
  // Chosen as a whole, it shows what the wheel shows.
  for (int slot = 0; isWhole && slot < colorSlotCount(other); ++slot) {
    if (!isSame(slot, slot)) return false;
  }
  return true;
}

bool ColorPickerCoordinator::isGroupedElsewhere(const ColorPickerElementId& point) const {
  return point.deviceId != activeDevice()->deviceId() &&
         slotsOfDevice(point.deviceId).contains(point.slot);
}

QSet<int> ColorPickerCoordinator::slotsOfDevice(const QString& deviceId) const {
  QSet<int> found;
  for (const auto& members : groups()) {
    for (const ColorPickerElementId& member : members) {
      if (member.deviceId == deviceId) found.insert(member.slot);
    }
  }
  return found;
}

std::optional<PointMergeGrouping> ColorPickerCoordinator::groupingOf(
    const QString& deviceId) const {
  const auto grouping = groupings_.constFind(deviceId);
  return grouping == groupings_.cend() ? std::nullopt : std::optional(*grouping);
}

void ColorPickerCoordinator::setDeviceEntries(const QString& deviceId,
                                              const PointMergeGrouping& grouping) {
  groupings_.insert(deviceId, grouping);
}

// ---- The colours of the special wheel

void ColorPickerCoordinator::bindSpecialSource(ColorBridge& bridge,
                                               const std::optional<SceneModel>& scene,
                                               const BleDevice& light, bool keep, bool clear) {
  const bool isOfAnother = light.deviceId() != specialLight_;
  // Keeping comes before a new scene: the palette that is there stays and now counts as this
  // light's, so the next call doesn't take the light for another one and clear it.
  if ((keep || keepsSpecialPalette()) && specialPalette()) {
    specialLight_ = light.deviceId();
  } else if (scene && scene->sceneType == SceneType::Gradient && !scene->colors.isEmpty()) {
    specialLight_ = light.deviceId();
    storeSpecialPalette(buildGradientAnchorSet(bridge, scene->colorPointEntries()));
  } else if (clear || isOfAnother) {
    // Reached without a usable gradient scene. For the same light, and without `clear`, neither
    // branch runs and the palette stays.
    specialLight_.clear();
    storeSpecialPalette(std::nullopt);
  }
}

// ---- The gesture that is under way

void ColorPickerCoordinator::setAnticipatedTargets(const QStringList& targets) {
  const QSet<QString> wanted(targets.begin(), targets.end());
  if (wanted == anticipatedTargets()) return;
  storeAnticipatedTargets(wanted);
  if (wanted.isEmpty()) return;
  appLog(QStringLiteral("[SMOKE_COLOR_PICKER_GROUP] event=anticipate targets=") +
         targets.join(u','));
}

void ColorPickerCoordinator::beginGesture(QObject* owner) {
  // A new owner makes older numbers from `queuePowerOn` void, so a late release can't clear the
  // lights of the newer gesture. The same owner beginning again keeps the number.
  if (gestureOwner_ != owner) ++hold_;
  gestureOwner_ = owner;
}

void ColorPickerCoordinator::releaseGesture(QObject* owner) {
  // One that has lost its hold meanwhile must not end the gesture of its successor.
  if (gestureOwner_ == owner) gestureOwner_ = nullptr;
}

void ColorPickerCoordinator::cancelGestures(const QString& reason) {
  // Cleared before the reason is sent, so that listeners no longer find a hand on any wheel.
  gestureOwner_ = nullptr;
  storePoweringOn({});
  cancels_.send(reason);
}

Subscription ColorPickerCoordinator::onCancel(std::function<void(const QString&)> cancel) {
  return cancels_.subscribe([cancel](const QString& reason) {
    try {
      cancel(reason);
    } catch (const std::exception& error) {  // The others must hear of it all the same.
      appLog(QStringLiteral("[ColorPickerCoordinator] error cancelling gesture: ") +
             QString::fromUtf8(error.what()));
    }
  });
}

int ColorPickerCoordinator::queuePowerOn(const QStringList& deviceIds) {
  QSet<QString> queued = poweringOn();
  for (const QString& id : deviceIds) queued.insert(id);
  // The number grows only when a light is added. If A is queued under 4 and B then under 5,
  // releasing 4 does nothing and releasing 5 clears both.
  if (queued != poweringOn()) ++hold_;
  storePoweringOn(queued);
  return hold_;
}

void ColorPickerCoordinator::releasePowerOn(int hold) {
  if (hold == hold_) storePoweringOn({});
}

void ColorPickerCoordinator::runOwnedChange(QObject* owner, const std::function<void()>& change,
                                            bool keepSpecialPalette) {
  // The destructor takes the counts back even if `change` throws; otherwise all later changes
  // would seem owned.
  struct Hold {
    ColorPickerCoordinator& of;
    const bool keepsPalette;
    ~Hold() {
      if (keepsPalette) --of.keepSpecialDepth_;
      if (--of.changeDepth_ == 0) of.changeOwner_ = nullptr;
    }
  } hold{*this, keepSpecialPalette};
  // The outermost call names the owner. If a wheel's own change leads to `splitOut`, the depth is
  // 2 and the wheel remains the owner until it is back at 0.
  if (changeDepth_++ == 0) changeOwner_ = owner;
  if (keepSpecialPalette) ++keepSpecialDepth_;
  change();
}

// ---- All of it

ColorPickerCoordinator::Selection ColorPickerCoordinator::selection() const {
  return {activeDevice(), selectedDevices(), groups(), groupings_, specialPalette(), specialLight_};
}

void ColorPickerCoordinator::applySelectionSnapshot(const Selection& selection,
                                                    const DeviceList& present) {
  // If the remembered active light is gone, the present one stays, alone and without groups,
  // because the remembered groups are tied to points of the lost light. The special palette is
  // then left as it is.
  const bool isActiveThere = present.contains(selection.activeDevice);
  const auto active = isActiveThere ? selection.activeDevice : activeDevice();
  DeviceList selected{active};
  if (isActiveThere) {
    for (const auto& device : selection.selectedDevices) {
      if (present.contains(device)) appendOnce(selected, device);
    }
    specialLight_ = selection.specialLight;
    storeSpecialPalette(selection.specialPalette);
  }
  // Set before `select`, so that a wheel loading in answer to the change finds the restored
  // merging of points.
  groupings_ = selection.groupings;
  runOwnedChange(
      this,
      [&] {
        select(active, selected,
               filtered(isActiveThere ? selection.groups : PickerGroups(),
                        [&](const ColorPickerElementId& member) {
                          return findDevice(selected, member.deviceId) != nullptr;
                        }));
      },
      selection.specialPalette.has_value());
}

// ---- The page

void ColorPickerCoordinator::onDeviceListChanged(const DeviceList& devices) {
  if (!devices.contains(activeDevice())) return endSession(QStringLiteral("device_removed"));
  DeviceList rest{activeDevice()};
  for (const auto& device : selectedDevices()) {
    if (devices.contains(device)) appendOnce(rest, device);
  }
  // Must run before `keepSelected`, while `selectedDevices()` still lists the lights that are
  // gone.
  for (const auto& gone : selectedDevices()) {
    if (!rest.contains(gone)) removeDeviceEntries(gone->deviceId());
  }
  keepSelected(rest);
}

// Leaves the active light and the revision alone: lights dropping out are no new selection. `rest`
// has to contain the active light. Groups are cut down first, so that they name no missing light
// when the new list is announced.
void ColorPickerCoordinator::keepSelected(const DeviceList& rest) {
  storeGroups(filtered(groups(), [&](const ColorPickerElementId& member) {
    return findDevice(rest, member.deviceId) != nullptr;
  }));
  storeSelectedDevices(rest);
}

// The active light stays stored, so its readers still find one. That the session is over shows in
// `selectionReady`, which `switchDevice` sets again.
void ColorPickerCoordinator::endSession(const QString& reason) {
  cancelGestures(reason);
  clearAnticipation();
  storeGroups({});
  storeSelectedDevices({});
  storeSelectionRevision(selectionRevision() + 1);
  storeSelectionReady(false);
}

#include "moc_color_picker_coordinator.cpp"
