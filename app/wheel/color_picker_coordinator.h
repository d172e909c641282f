#pragma once

#include <QPointer>
#include <QSet>

#include "container.h"
#include "device_manager.h"
#include "palette_anchors.h"
#include "picker_element_id.h"
#include "point_merge_grouping.h"
#include "turns.h"

// Where a selection came from: a card, a pin, or the application itself.
enum class PickerSelectionMode { LampList, Pin, Programmatic };

// Which lights the colour picker means: the active one, others that are coloured with it, and which
// of their colours follow which of its points. Every wheel, the panel of whites and the page follow
// it. It tells nobody what to show.
class ColorPickerCoordinator : public PageController {
  Q_OBJECT
  OBSERVABLE(ColorPickerCoordinator, std::shared_ptr<BleDevice>, activeDevice, storeActiveDevice)
  // The active one first.
  OBSERVABLE(ColorPickerCoordinator, DeviceList, selectedDevices, storeSelectedDevices)
  OBSERVABLE(ColorPickerCoordinator, PickerGroups, groups, storeGroups)
  OBSERVABLE(ColorPickerCoordinator, PickerSelectionMode, mode, storeMode,
             PickerSelectionMode::Programmatic)
  // False once the picker's light has gone.
  OBSERVABLE(ColorPickerCoordinator, bool, selectionReady, storeSelectionReady, true)
  // Grows with every other selection.
  OBSERVABLE(ColorPickerCoordinator, int, selectionRevision, storeSelectionRevision, 0)
  // Grows with every selection that is made by a pin.
  OBSERVABLE(ColorPickerCoordinator, int, pinRevision, storePinRevision, 0)
  // A pin was just chosen, and nothing done with it yet.
  OBSERVABLE(ColorPickerCoordinator, bool, pinSelection, storePinSelection, false)
  // What a drop would merge with: ids of lights, or keys of their colours.
  OBSERVABLE(ColorPickerCoordinator, QSet<QString>, anticipatedTargets, storeAnticipatedTargets)
  // Lights that are just being switched on by a colour. They count as lit.
  OBSERVABLE(ColorPickerCoordinator, QSet<QString>, poweringOn, storePoweringOn)
  // The colours of the special wheel: those of the light's gradient scene.
  OBSERVABLE(ColorPickerCoordinator, std::optional<PaletteAnchorSet>, specialPalette,
             storeSpecialPalette)

 public:
  explicit ColorPickerCoordinator(const std::shared_ptr<BleDevice>& light);

  // ---- Which lights

  // Other lights may come along, with those of their colours that follow points of the new one.
  void switchDevice(const std::shared_ptr<BleDevice>& device, PickerSelectionMode mode,
                    const PickerGroups& groups = {}, const DeviceList& devices = {});
  // Several by their pins.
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

  // `pointCount` is how many points of the active light lie there.
  void recordMerge(int anchor, const DeviceList& devices,
                   const QList<ColorPickerElementId>& members, int pointCount);
  void splitDeviceOut(const std::shared_ptr<BleDevice>& device, int slot,
                      std::optional<int> anchor);
  void moveGroupMembers(int fromAnchor, int toAnchor);
  void remapGroupKeys(const QMap<int, int>& slotMap);
  // Others have coloured these lights. Those that no longer shine like the pin they follow leave
  // it, and points that were merged part.
  void partWhatDiffers(const DeviceList& recolored);
  // Of several, those that were switched off leave: the next drag would light them.
  void partWhatIsDark();
  QList<ColorPickerElementId> groupMembers(int anchor) const { return groups().value(anchor); }
  bool isGroupedElsewhere(const ColorPickerElementId& point) const;
  QSet<int> slotsOfDevice(const QString& deviceId) const;

  // How the points of each light are merged, as long as it keeps its colours.
  std::optional<PointMergeGrouping> groupingOf(const QString& deviceId) const;
  void setDeviceEntries(const QString& deviceId, const PointMergeGrouping& grouping);
  void removeDeviceEntries(const QString& deviceId) { groupings_.remove(deviceId); }

  // ---- The colours of the special wheel

  // Takes them from a gradient scene. With `keep` those that are there stay, for another light.
  // Without a scene they go when the light is another one, or with `clear`.
  void bindSpecialSource(ColorBridge& bridge, const std::optional<SceneModel>& scene,
                         const BleDevice& light, bool keep, bool clear);

  // ---- The gesture that is under way

  void setAnticipatedTargets(const QStringList& targets);
  void clearAnticipation() { storeAnticipatedTargets({}); }

  // The wheel or panel that a person has hold of.
  void beginGesture(QObject* owner);
  void releaseGesture(QObject* owner);
  QObject* gestureOwner() const { return gestureOwner_; }
  // Ends the gestures of all wheels and panels. Each gets the reason, for its log.
  void cancelGestures(const QString& reason);
  [[nodiscard]] Subscription onCancel(std::function<void(const QString& reason)> cancel);

  // Returns what releases them again; newer lights stay.
  int queuePowerOn(const QStringList& deviceIds);
  void releasePowerOn(int hold);

  // A change that a wheel makes by itself. Nobody may take it for a person's.
  void runOwnedChange(QObject* owner, const std::function<void()>& change,
                      bool keepSpecialPalette = false);
  QObject* changeOwner() const { return changeOwner_; }
  bool isOwnedChange() const { return changeDepth_ > 0; }
  bool keepsSpecialPalette() const { return keepSpecialDepth_ > 0; }

  // ---- All of it, to be put back after a drag that was cancelled

  struct Selection {
    std::shared_ptr<BleDevice> activeDevice;
    DeviceList selectedDevices;
    PickerGroups groups;
    QHash<QString, PointMergeGrouping> groupings;
    std::optional<PaletteAnchorSet> specialPalette;
    QString specialLight;
  };
  Selection selection() const;
  // Lights that are gone are left out.
  void applySelectionSnapshot(const Selection& selection, const DeviceList& present);

  // ---- The page

  void onDeviceListChanged(const DeviceList& devices);
  void endSession(const QString& reason);

 protected:
  void onClose() override { cancelGestures(QStringLiteral("coordinator_closed")); }

 private:
  void select(const std::shared_ptr<BleDevice>& active, const DeviceList& devices,
              const PickerGroups& groups);
  void selectByPin();
  void rebuildSelectedFromGroups(const DeviceList& known, bool includeSelected);
  void keepSelected(const DeviceList& rest);
  bool isColoredAsJoined(const BleDevice& other) const;

  QHash<QString, PointMergeGrouping> groupings_;
  QString specialLight_;  // Whose scene the special palette is of.
  Broadcast<QString> cancels_;
  QPointer<QObject> gestureOwner_;
  QPointer<QObject> changeOwner_;
  int changeDepth_ = 0;
  int keepSpecialDepth_ = 0;
  int hold_ = 0;
};
