#pragma once

#include <QQuickPaintedItem>

#include "layout_device_list_state.h"

// The lights in the picture of a room: each as a glowing point, a selected one as long as it is and
// in the colours of its parts, with their shadows on the floor.
class SpatialLayoutPainter : public QQuickPaintedItem {
  Q_OBJECT
  QML_ELEMENT
  ADJUSTABLE(SpatialLayoutPainter, SpatialLayoutSession, session, setSession)
  ADJUSTABLE(SpatialLayoutPainter, QString, selectedDeviceId, setSelectedDeviceId)
  // Only this light, where it is not empty.
  ADJUSTABLE(SpatialLayoutPainter, QString, onlyDeviceId, setOnlyDeviceId)
  // With a stem below each light, and colours that follow the height.
  ADJUSTABLE(SpatialLayoutPainter, bool, heightView, setHeightView, false)
  // In pixels, while a light says that it can't be moved.
  ADJUSTABLE(SpatialLayoutPainter, double, shakeOffset, setShakeOffset, 0)
  // How far each light is lit up. Without it the selected one is, and no other.
  Q_PROPERTY(LayoutDeviceListState* highlights MEMBER highlights_ NOTIFY highlightsChanged)

 public:
  explicit SpatialLayoutPainter(QQuickItem* parent = nullptr);
  void paint(QPainter* painter) override;

 signals:
  void highlightsChanged();

 private:
  LayoutDeviceListState* highlights_ = nullptr;
};
