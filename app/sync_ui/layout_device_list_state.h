#pragma once

#include "glyphs.h"
#include "paired_light.h"
#include "spatial_layout_controller.h"

// One way for a strip to lie or stand, or one end for its cable.
struct OrientationOption {
  Q_GADGET
  QML_VALUE_TYPE(orientationOption)
  Q_PROPERTY(QString text MEMBER text)
  Q_PROPERTY(MountingIcon::Option picture MEMBER picture)
  Q_PROPERTY(bool isSelected MEMBER isSelected)

 public:
  QString text;
  MountingIcon::Option picture = MountingIcon::LyingFlat;
  bool isSelected = false;
  PlacementChange change;

  bool operator==(const OrientationOption&) const = default;
};

// The lights of a room as a strip of tiles below it: which of them is lit up, and how far the strip
// has to move until one can see it.
class LayoutDeviceListState : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(SpatialLayoutController* layout READ layout CONSTANT)
  OBSERVABLE(LayoutDeviceListState, QVariantList, lights, storeLights)  // As PairedLight.
  // Of the selected strip, in pairs. None for a light that can't be turned.
  OBSERVABLE(LayoutDeviceListState, QList<OrientationOption>, options, storeOptions)
  // From 0 to 1 after each selection, while one light fades and another comes up.
  ADJUSTABLE(LayoutDeviceListState, double, highlightTime, setHighlightTime, 1.0)

 public:
  LayoutDeviceListState(std::shared_ptr<SpatialLayoutController> layout,
                        DeviceStatusService& status)
      : layout_(std::move(layout)), status_(status) {}

  SpatialLayoutController* layout() const { return layout_.get(); }

  // 0..1
  double highlightOf(const QString& deviceId) const;
  Q_INVOKABLE bool isStrip(const QString& deviceId) const;
  Q_INVOKABLE void chooseOption(int index);
  // Where the strip comes to rest when the selected tile is to be seen, with the button that grows
  // beside it. `offset` when it is already.
  Q_INVOKABLE double offsetForSelected(double offset, double viewport) const;

  static constexpr double tileSize = 104;
  static constexpr double tileGap = 16;
  static constexpr double margin = 12;
  static constexpr double buttonSize = 48;

 protected:
  void onInit() override;

 private:
  void followLights();
  void beginHighlight();
  void refreshOptions();

  const std::shared_ptr<SpatialLayoutController> layout_;
  DeviceStatusService& status_;
  QList<PairedLight*> tiles_;  // Its children.
  QHash<QString, double> startHighlights_;
  QString highlighted_;
};
