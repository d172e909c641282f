#pragma once

#include "container.h"
#include "paired_light_list.h"

// The lights that the home page and the pages above it work on. All their strips of cards show the
// same list, scrolled to the same place.
class SceneDeviceScope : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(QAbstractItemModel* lights READ lights CONSTANT)
  ADJUSTABLE(SceneDeviceScope, double, scrollPosition, setScrollPosition)
  // Where in the window the home page's strip stands, and how far from its place it is drawn while
  // the cards fly to another page.
  ADJUSTABLE(SceneDeviceScope, double, stripPlace, setStripPlace, 0)
  ADJUSTABLE(SceneDeviceScope, QPointF, flight, setFlight)

 public:
  SceneDeviceScope(DeviceManager& devices, DeviceStatusService& status, Container& container)
      : lights_(devices, status, container) {}

  QAbstractItemModel* lights() { return &lights_; }

 private:
  PairedLightList lights_;
};
