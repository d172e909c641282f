#pragma once

#include <QPointer>
#include <QSet>

#include "container.h"
#include "device_manager.h"
#include "picker_element_id.h"
#include "point_merge_grouping.h"
#include "turns.h"

class ColorWriteSession;
class LightRegistry;

// Where a selection came from: a card, a pin on the wheel, or the application itself.
enum class PickerSelectionMode { LampList, Pin, Programmatic };

// Which lights the colour picker means: one that is selected, others that are coloured with it, and
// which of their colours follow which of its points. One for each open picker; every wheel, the
// panel of whites and the page follow it.
class ColorPickerCoordinator : public PageController {
  Q_OBJECT
  OBSERVABLE(ColorPickerCoordinator, std::shared_ptr<BleDevice>, activeDevice, storeActiveDevice)
  // The active one first.
  OBSERVABLE(ColorPickerCoordinator, DeviceList, selectedDevices, storeSelectedDevices)
  OBSERVABLE(ColorPickerCoordinator, PickerGroups, groups, storeGroups)
  OBSERVABLE(ColorPickerCoordinator, PickerSelectionMode, mode, storeMode,
             PickerSelectionMode::Programmatic)
  // False once the picker's light is gone.
  OBSERVABLE(ColorPickerCoordinator, bool, selectionReady, storeSelectionReady, true)
  // Grows with every other selection.
  OBSERVABLE(ColorPickerCoordinator, int, selectionRevision, storeSelectionRevision, 0)
  // What a drop would merge with: keys of lights or of their colours.
  OBSERVABLE(ColorPickerCoordinator, QSet<QString>, anticipatedTargets, storeAnticipatedTargets)
  // Lights that a colour is just switching on. They count as lit.
  OBSERVABLE(ColorPickerCoordinator, QSet<QString>, poweringOn, storePoweringOn)

 public:
  // Without a session and a registry nothing is written.
  ColorPickerCoordinator(std::shared_ptr<BleDevice> light,
                         std::shared_ptr<ColorWriteSession> session = {},
                         LightRegistry* lights = nullptr);

  // ---- Which lights

  // Other lights may come along, with those of their colours that follow points of the new one.
  void switchDevice(const std::shared_ptr<BleDevice>& device, PickerSelectionMode mode,
                    const PickerGroups& groups = {}, const DeviceList& devices = {});
  void selectDevices(const DeviceList& devices, const std::shared_ptr<BleDevice>& active,
                     const PickerGroups& groups = {});
  // The same in the middle of a drag, which goes on.
  void selectDeviceGroup(const std::shared_ptr<BleDevice>& device, const DeviceList& devices = {},
                         const PickerGroups& groups = {});
  DeviceList secondaryDevices() const;  // All but the active one.
  bool isSelectedSecondary(const QString& deviceId) const;

  // Whole lights, for the panel of whites.
  void mergeIntoGroup(const DeviceList& devices);
  void splitOut(const std::shared_ptr<BleDevice>& device);

  // ---- Which of their colours follow a point of the active light

  void recordMerge(int anchor, const DeviceList& devices,
                   const QList<ColorPickerElementId>& members, int elementCount);
  void splitDeviceOut(const std::shared_ptr<BleDevice>& device, int slot,
                      std::optional<int> groupKey);
  void moveGroupMembers(int fromAnchor, int toAnchor);
  void remapGroupKeys(const QMap<int, int>& slotMap);
  QList<ColorPickerElementId> groupMembers(int anchor) const { return groups().value(anchor); }
  bool isGroupedElsewhere(const ColorPickerElementId& element) const;
  QSet<int> slotsOfDevice(const QString& deviceId) const;

  // How the points of each light are merged, as long as it keeps its colours.
  std::optional<PointMergeGrouping> groupingOf(const QString& deviceId) const;
  void setDeviceEntries(const std::shared_ptr<BleDevice>& device,
                        const PointMergeGrouping& grouping);
  void removeDeviceEntries(const QString& deviceId);

  // ---- The gesture that is under way

  // Keys of lights, or of their colours, joined by "+".
  void setAnticipatedTargets(const QStringList& targets);
  void clearAnticipation();
  // Ends the gestures of all wheels and panels. Each gets the reason, for its log.
  void cancelGestures(const QString& reason);
  [[nodiscard]] Subscription onCancel(std::function<void(const QString& reason)> cancel);

  // A change that a wheel makes by itself. The others must not take it for a person's.
  void runOwnedChange(QObject* owner, const std::function<void()>& change,
                      bool keepSpecialPalette = false);
  QObject* changeOwner() const { return changeOwner_; }
  bool keepsSpecialPalette() const { return keepSpecialDepth_ > 0; }

  // ---- The page

  void onDeviceListChanged(const DeviceList& devices);
  void endSession(const QString& reason);

 private:
  const std::shared_ptr<ColorWriteSession> session_;
  LightRegistry* const lights_;
  QHash<QString, PointMergeGrouping> groupings_;
  QPointer<QObject> changeOwner_;
  int changeDepth_ = 0;
  int keepSpecialDepth_ = 0;
};
