#include "wheel_layout.h"

#include "light_on_wheel.h"
#include "log.h"

namespace {

class Builder {
 public:
  Builder(const DeviceList& devices, ColorWheelController& wheel,
          const ColorPickerCoordinator& picker, DeviceStatusService& status)
      : devices_(devices), wheel_(wheel), picker_(picker), status_(status) {}

  WheelLayout build() {
    addActiveLight();
    for (const auto& light : devices_) {
      const QString id = light->deviceId();
      const bool followsAsAWhole =
          picker_.isSelectedSecondary(id) && picker_.slotsOfDevice(id).isEmpty();
      if (light == picker_.activeDevice() || followsAsAWhole || !status_.isWritable(*light))
        continue;
      try {
        addRestingLight(*light);
      } catch (const std::exception& error) {
        appLog(QStringLiteral("[ColorWheel] no place for %1: %2")
                   .arg(light->name(), QString::fromUtf8(error.what())));
      }
    }
    return layout_;
  }

 private:
  // What the points of one pin share.
  struct Pin {
    QPointF position;
    QColor color;
    QString key;
    bool onWheel = true;
  };

  void add(const BleDevice& light, int slot, const Pin& pin) {
    const ColorPickerElementId id{light.deviceId(), slot};
    if (layout_.positions.contains(id)) return;
    layout_.points.append({.id = id,
                           .name = light.name(),
                           .iconNumber = light.iconCode(),
                           .lit = light.power() || picker_.poweringOn().contains(light.deviceId()),
                           .color = pin.color,
                           .isWhite = showsColorTemperature(light) || isFade(light.lightMode()),
                           .onWheel = pin.onWheel,
                           .pinKey = pin.key});
    layout_.positions.insert(id, pin.position);
  }
  void addActive(const BleDevice& light, int slot, const Pin& pin, int key) {
    add(light, slot, pin);
    const ColorPickerElementId id{light.deviceId(), slot};
    layout_.activeIds.insert(id);
    layout_.groupKeys.insert(id, key);
  }

  void addActiveLight() {
    const auto active = picker_.activeDevice();
    const WheelPalette& palette = *wheel_.palette();
    bool isFirst = true;
    for (const PointMergeGroup& group : palette.grouping().groups()) {
      const auto shown = palette.pin(group.anchor);
      if (!shown) continue;
      const Pin pin{
          .position = onPage(shown->point.displayPoint),
          .color = shown->point.color,
          .key = QStringLiteral("active:%1:%2").arg(active->deviceId()).arg(group.anchor)};
      for (const int slot : group.members) addActive(*active, slot, pin, group.anchor);
      addFollowers(pin, group);
      if (std::exchange(isFirst, false)) addWholeLights(pin, group.anchor);
    }
  }

  void addFollowers(const Pin& pin, const PointMergeGroup& group) {
    for (const int slot : group.members) {
      for (const ColorPickerElementId& member : picker_.groupMembers(slot)) {
        for (const auto& light : picker_.selectedDevices()) {
          if (light->deviceId() == member.deviceId)
            addActive(*light, member.slot, pin, group.anchor);
        }
      }
    }
  }

  // Lights that were chosen without saying which of their colours is to follow which point.
  void addWholeLights(const Pin& pin, int anchor) {
    for (const auto& light : picker_.secondaryDevices()) {
      const int count = colorSlotClassOfDevice(*light);
      if (count == 0 || !picker_.slotsOfDevice(light->deviceId()).isEmpty()) continue;
      const PointMode mode = wheel_.layoutModeFor(light->deviceId());
      for (const int slot : arrangementSlotIndices(mode, count)) {
        addActive(*light, slot, pin, anchor);
      }
    }
  }

  void addRestingLight(const BleDevice& light) {
    const QString id = light.deviceId();
    const PointMode mode = wheel_.layoutModeFor(id);
    const QList<PointColor> points = wheel_.lightColorPoints(light);
    QList<int> shown = arrangementSlotIndices(mode, points.size());
    shown.removeIf([&](int slot) { return picker_.isGroupedElsewhere({id, slot}); });

    const bool onWheel = isOnColorSpectrum(light);
    const PointMergeGrouping grouping = groupingOf(id, mode, shown, points);
    for (const PointMergeGroup& group : grouping.groups()) {
      const PointColor& point = points[group.anchor];
      Pin pin{.position = onPage(point.displayPoint), .color = point.color, .onWheel = onWheel};
      // Others share a pin with whoever lies near. Moving it must not wake a light that is off.
      if (mode == PointMode::Scatter) {
        pin.key = QStringLiteral("resting-scatter:%1:%2").arg(id).arg(group.anchor);
      } else if (!onWheel || !light.power()) {
        pin.key = QStringLiteral("resting-other:%1:%2").arg(id).arg(group.anchor);
      }
      for (const int slot : group.members) add(light, slot, pin);
    }
  }

  PointMergeGrouping groupingOf(const QString& id, PointMode mode, const QList<int>& shown,
                                const QList<PointColor>& points) const {
    if (mode == PointMode::Scatter) return PointMergeGrouping::singles(shown);
    if (const auto known = picker_.groupingOf(id)) return known->restrictedTo(shown);
    QMap<int, QPointF> places;
    for (const int slot : shown) places[slot] = points[slot].displayPoint;
    return groupPointsByOverlap(shown, places, wheel_.palette()->mergeDistance());
  }

  QPointF onPage(QPointF displayPoint) const {
    return wheel_.palette()->canvas().displayPointToCanvasOffset(displayPoint);
  }

  const DeviceList& devices_;
  ColorWheelController& wheel_;
  const ColorPickerCoordinator& picker_;
  DeviceStatusService& status_;
  WheelLayout layout_;
};

}  // namespace

WheelLayout buildWheelLayout(const DeviceList& devices, ColorWheelController& wheel,
                             const ColorPickerCoordinator& picker, DeviceStatusService& status) {
  return Builder(devices, wheel, picker, status).build();
}
