#pragma once

#include "lights_watch.h"
#include "pin_board.h"
#include "temperature_picker_controller.h"

// The pins on the disc of whites: one for the selected lights, and a small one for each of the
// others at the height of its own white. Pins that lie close together are one.
class TemperaturePinModel : public PinBoard {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its picker")

 public:
  TemperaturePinModel(std::shared_ptr<TemperaturePickerController> controller,
                      DeviceManager& devices, DeviceStatusService& status, ColorBridge& colors);

 protected:
  void tapPin(const QString& key) override;
  void tapBeside() override { openSplit({}); }
  bool canDrag(const QString& key) const override;
  bool beginDrag(const QString& key) override;
  void moveDraggedPin(QPointF carried) override;
  void dropDraggedPin() override;
  void cancelDrag() override;

 private:
  // Of lights that are not selected.
  struct OtherPin {
    DeviceList lights;
    QList<QPointF> places;
    bool showsTemperature = true;

    QString key() const;
    QPointF place() const;
    std::shared_ptr<BleDevice> face() const;  // What stands for all: the first that is on.
  };

  void followSelection();
  void showPins(std::optional<QPointF> origin = {});
  QList<OtherPin> otherPins(bool onlyTargets) const;
  std::optional<OtherPin> findMergeTarget(QPointF place);
  std::optional<OtherPin> otherPinWithKey(const QString& key) const;
  void openSplit(const DeviceList& lights);
  // Keeps the panel from taking its own change of the selection for a person's.
  void changeSelection(const std::function<void()>& change);

  QPointF placeOnDisc() const;
  PinLook activePin() const;
  PinLook splitPin(const std::shared_ptr<BleDevice>& light) const;
  PinLook lookOf(const OtherPin& pin) const;
  QPointF splitPlace(const std::shared_ptr<BleDevice>& light) const;
  QColor colorAt(QPointF place) const;

  const std::shared_ptr<TemperaturePickerController> controller_;
  ColorPickerCoordinator& picker_;
  DeviceManager& devices_;
  DeviceStatusService& status_;
  ColorBridge& colors_;
  Coalesced refresh_{[this] { showPins(); }};
  LightsWatch watch_{{.look = {&BleDevice::powerChanged, &BleDevice::nameChanged,
                               &BleDevice::colorTemperatureChanged, &BleDevice::lightModeChanged,
                               &BleDevice::currentSceneChanged},
                      .links = &status_},
                     [this] { refresh_.request(); }};

  DeviceList split_;  // The lights of the open pin.
  // A small pin that is picked up, or tapped, is the pin of the selected lights from then on.
  QString activeKey_;
  std::optional<ColorPickerCoordinator::Selection> before_;  // To be put back by a cancel.
  QPointF shift_;                  // From where it is carried to where it lies on its own scale.
  QHash<QString, double> beside_;  // How far away the pins lie beside which the drag began.
};
