#pragma once

#include "color_write_back_coordinator.h"
#include "light_on_wheel.h"
#include "palette_context.h"
#include "picker_services.h"
#include "wheel_gesture.h"

enum class PaletteStatus { Idle, Ready, Failed, Closed };

// One of the picker's two wheels: shows the colours of the active light, and brings what a person
// does with them to the lights.
//
// Points are named by their slots and places by display points; the pins over the wheel know where
// on the page they lie.
class ColorWheelController : public PageController {
  Q_OBJECT
  OBSERVABLE(ColorWheelController, PaletteStatus, status, storeStatus, PaletteStatus::Idle)

 public:
  ColorWheelController(WheelKind kind, std::shared_ptr<ColorPickerCoordinator> coordinator,
                       std::shared_ptr<ColorWriteSession> session, const PickerServices& services);

  // ---- The page

  WheelPalette* palette() { return &palette_; }
  const WheelColors& colors() const { return colors_; }
  const ColorWheelFSM& fsm() const { return gesture_.fsm; }
  bool isReady() const { return status() == PaletteStatus::Ready; }
  void setPointMode(PointMode mode);
  void flipOrientation();
  // What was loaded last; none before the first load and after one that failed.
  const std::optional<PaletteSnapshot>& paletteContext() const { return context_; }
  // Again, after it has failed.
  void reload();
  // The page shows this wheel now.
  void refreshOnPageEntry();

  // ---- A pin in hand

  // Whether the active light takes changes now.
  bool canEditActiveDevice() const;
  // False when it does not: then nothing has begun.
  bool beginDrag(int slot);
  void dragTo(QPointF displayPoint);
  // Onto other pins or onto none. Those it may merge with follow it from now on.
  void finishDrag(QPointF displayPoint, const QList<ColorPickerElementId>& targets = {});
  // All is as it was before the gesture.
  void cancelActiveInteraction(const QString& reason);
  bool canMergeSlots(int dragged, int target) const;
  void setSplitMode(std::optional<int> slot);
  void onDragHover(const QList<ColorPickerElementId>& hovered);

  // ---- The pins of other lights

  PointMode layoutModeFor(const QString& deviceId) const;
  // Where its colours lie on this wheel. Throws where the colour library has no answer.
  QList<PointColor> lightColorPoints(const BleDevice& light) {
    return lightPoints_.pointsOf(light, colors_);
  }
  bool canEditLightOnWheel(BleDevice& light) const;
  // Makes another light the active one while its pin is in hand. Answers the slot of the pin, or
  // none when the light can't be changed here.
  std::optional<int> selectLightFromWheel(const std::shared_ptr<BleDevice>& light, int slot,
                                          const DeviceList& others, const PickerGroups& groups);
  // Takes a point out of a merged pin. `together` is all that lies in the pin, and `anchor` the
  // slot that stands for it.
  std::optional<int> dropPointOnLight(const std::shared_ptr<BleDevice>& light, int slot,
                                      const QList<ColorPickerElementId>& together,
                                      std::optional<int> anchor, QPointF displayPoint);
  void splitSlotOut(int slot, const std::optional<QPointF>& displayPoint);

 signals:
  // The pin in hand is to go back.
  void interactionCancelled();

 protected:
  void onInit() override;
  void onClose() override;

 private:
  std::shared_ptr<BleDevice> light() const { return coordinator_->activeDevice(); }
  bool isHeldByAnother() const;
  // False where the colour library has no answer. A gesture must not end in an exception.
  static bool attempt(const std::function<void()>& change);

  // Following the light.
  void onSelectedLightChanged();
  void watchActiveDevice();
  void onLightDataChanged();
  void followColors();
  void hydratePalette();
  PaletteSnapshot buildPaletteContext() const;

  // Changing it, and those that are coloured with it.
  DeviceList editedLights() const;  // The active one last: a scene prefers what was coloured last.
  int heldSlot(int slot) const;
  void mergeInto(const QList<ColorPickerElementId>& targets);
  void mergeSlots(int target);
  void endInteraction();
  void takeOver(const std::function<void()>& selection);
  void ensureLightsOn();
  void ensureColorMode(BleDevice& light);
  void endShowingInColor();
  void putBackLights();
  void exitSceneToColor();
  void commitWriteBack(bool isFinal);
  QList<PickedColor> colorPointsForGroupLight(const BleDevice& light) const;

  const std::shared_ptr<ColorPickerCoordinator> coordinator_;
  const PickerServices services_;
  WheelColors colors_;
  WheelPalette palette_{colors_};
  std::optional<PaletteSnapshot> context_;
  LightPointCache lightPoints_;
  int loads_ = 0;
  WheelGesture gesture_;
  ColorWriteBackCoordinator writeBack_;
  Subscription cancels_;
  std::unique_ptr<QObject> lightWatch_;  // Its connections end with it.
  int draggedSlot_ = 0;
  bool hasWritten_ = false;                                // In this gesture.
  std::map<QString, std::shared_ptr<void>> shownInColor_;  // Lights, as long as it lasts.
  std::optional<Clock::Milliseconds> lastWrite_;
  int powerOnHold_ = 0;
  bool isStale_ = false;
};
