#pragma once

#include <map>

#include "light_state_snapshot.h"

// What the lights of a room are to show while somebody arranges them.
struct LayoutPreviewState {
  QHash<QString, QList<QColor>> colors;  // By light, from its one end to the other.
  QString newlySelected;                 // Blinks once, so that one finds it in the room.
};

// Shows the arranged room on the real lights, and puts back what they showed before. A light that
// is gone by then gets it back when it returns. There is one, so that a room that is opened again
// at once still knows it.
class LayoutPreviewOutput : public QObject,
                            public std::enable_shared_from_this<LayoutPreviewOutput> {
  Q_OBJECT

 public:
  LayoutPreviewOutput(Clock& clock, DeviceManager& devices, DeviceStatusService& status)
      : clock_(clock), devices_(devices), status_(status) {}

  void show(const LayoutPreviewState& state);
  void restore();

 private:
  struct Remembered {
    LightStateSnapshot state;
    std::shared_ptr<QObject> returnWatch = {};  // Of a light that is gone.
  };

  bool remember(BleDevice& light);
  void color(BleDevice& light, const QList<QColor>& colors);
  QCoro::Task<void> identify(std::weak_ptr<BleDevice> blinking);
  QCoro::Task<void> putBack(std::shared_ptr<BleDevice> light);
  void putBackOnReturn(const std::shared_ptr<BleDevice>& light);

  Clock& clock_;
  DeviceManager& devices_;
  DeviceStatusService& status_;
  std::map<std::shared_ptr<BleDevice>, Remembered> before_;
  QHash<BleDevice*, QList<PickedColor>> shown_;
  QSet<BleDevice*> blinking_;
  int session_ = 0;  // Grows whenever the preview begins or ends.
  bool isOn_ = false;
};
