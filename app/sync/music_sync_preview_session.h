#pragma once

#include "light_loans.h"

struct PreviewRestoreResult {
  QStringList failedDeviceIds;

  bool allRestored() const { return failedDeviceIds.isEmpty(); }
};

// Lets lights glow in one colour each, so that a person knows which is which. It borrows them until
// restoreAllOnce(). One that the person changes meanwhile is left alone from then on. Only the
// newest colour reaches a light, however fast they come.
class MusicSyncPreviewSession : public std::enable_shared_from_this<MusicSyncPreviewSession> {
 public:
  MusicSyncPreviewSession(DeviceManager& devices, DeviceStatusService& status, LightLoans& loans)
      : devices_(devices), status_(status), borrowed_(loans, LightLoans::ByHand::Counts) {}

  // Nothing happens to a light that is not ready, follows music already, or shows something that
  // can't be put back.
  void requestPreviewColor(const QColor& color, const QString& deviceId);
  // Ends the previews. Asked again, it answers the same.
  QFuture<PreviewRestoreResult> restoreAllOnce();

 private:
  struct Shown {
    QColor color;
    int sessionEpoch = 0;  // Of the light: a new link may find it in another state.
    bool operator==(const Shown&) const = default;
  };
  struct Trial {
    std::optional<QColor> requested;
    std::optional<QColor> inFlight;
    std::optional<Shown> shown;
    QFuture<void> work;  // Unfinished while colours are on their way.
    bool isBorrowed = false;
  };

  QCoro::Task<void> work(QString deviceId);
  bool isSpared(BleDevice& light) const;
  QCoro::Task<bool> show(std::shared_ptr<BleDevice> light, QColor color);
  bool isPreviewed(const BleDevice& light);

  QCoro::Task<PreviewRestoreResult> restoreAll();

  DeviceManager& devices_;
  DeviceStatusService& status_;
  BorrowedLights borrowed_;
  std::map<QString, Trial> trials_;
  bool isStopped_ = false;
  Shared<PreviewRestoreResult> restoreAll_{[this] { return restoreAll(); }};
};
