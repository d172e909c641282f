#pragma once

#include "light_loans.h"

// What the lights of a room are to show while somebody arranges them.
struct LayoutPreviewState {
  QHash<QString, QList<QColor>> colors;  // By light, from its one end to the other.
  QString newlySelected;                 // Blinks once, so that one finds it in the room.
};

// Shows the arranged room on the real lights, which it borrows until restore().
class LayoutPreviewOutput : public QObject,
                            public std::enable_shared_from_this<LayoutPreviewOutput> {
  Q_OBJECT

 public:
  LayoutPreviewOutput(Clock& clock, DeviceManager& devices, DeviceStatusService& status,
                      LightLoans& loans)
      : clock_(clock), devices_(devices), status_(status), borrowed_(loans) {}

  void show(const LayoutPreviewState& state);
  void restore();

 private:
  void color(BleDevice& light, const QList<QColor>& colors);
  QCoro::Task<void> identify(std::weak_ptr<BleDevice> blinking);

  Clock& clock_;
  DeviceManager& devices_;
  DeviceStatusService& status_;
  BorrowedLights borrowed_;
  QHash<BleDevice*, QList<PickedColor>> shown_;
  QSet<BleDevice*> blinking_;
  int session_ = 0;  // Grows whenever the preview begins or ends.
  bool isOn_ = false;
};
