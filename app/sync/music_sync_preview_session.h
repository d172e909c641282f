#pragma once

#include <map>

#include "light_state_snapshot.h"

// What lights showed before a preview, and are still to show again: they are on their way back, or
// were gone when they should. Outlives the sheets that tried them out.
struct PreviewSnapshotCache {
  struct Left {
    LightStateSnapshot before;
    std::optional<QColor> color;  // The preview that the light was left with.
  };
  std::map<QString, Left> lights;
  std::map<QString, QFuture<void>> restorations;  // The last of each light; it may be over.

  // Waits until none of these lights is on its way back. Never throws.
  QCoro::Task<void> restored(QStringList deviceIds) const;
};

struct PreviewRestoreResult {
  QStringList failedDeviceIds;

  bool allRestored() const { return failedDeviceIds.isEmpty(); }
};

// Lets lights glow in one colour each, so that a person knows which is which, and puts back what
// they showed before. A light that the person changes meanwhile is left alone from then on. Only
// the newest colour reaches a light, however fast they come.
class MusicSyncPreviewSession : public std::enable_shared_from_this<MusicSyncPreviewSession> {
 public:
  MusicSyncPreviewSession(DeviceManager& devices, DeviceStatusService& status,
                          LightServices& services, std::shared_ptr<PreviewSnapshotCache> cache);

  // Nothing happens to a light that is not ready, follows music already, or shows something that
  // can't be put back.
  void requestPreviewColor(const QColor& color, const QString& deviceId);
  // Ends the previews. Asked again, it answers the same.
  QFuture<PreviewRestoreResult> restoreAllOnce();
  void forgetDevice(const QString& deviceId);

 private:
  struct Shown {
    QColor color;
    int sessionEpoch = 0;  // Of the light: a new link may find it in another state.
    bool operator==(const Shown&) const = default;
  };
  struct Trial {
    std::optional<LightStateSnapshot> before;
    std::optional<QColor> requested;
    std::optional<QColor> inFlight;
    std::optional<Shown> shown;
    std::optional<QFuture<void>> work;  // While colours are on their way.
    bool isForgotten = false;
  };

  QCoro::Task<void> work(QString deviceId);
  // Whether it is known what the light showed before.
  bool remember(BleDevice& light, Trial& trial);
  std::optional<LightStateSnapshot> restorableState(BleDevice& light);
  bool stillShows(BleDevice& light, const std::optional<QColor>& color);
  QCoro::Task<bool> show(std::shared_ptr<BleDevice> light, QColor color);
  bool isPreviewed(const QString& deviceId) const;

  QCoro::Task<PreviewRestoreResult> restoreAll();
  QCoro::Task<void> restore(QString deviceId);

  DeviceManager& devices_;
  DeviceStatusService& status_;
  const std::shared_ptr<PreviewSnapshotCache> cache_;
  std::map<QString, Trial> trials_;
  bool isStopped_ = false;
  Shared<PreviewRestoreResult> restoreAll_{[this] { return restoreAll(); }};
  Subscription changesByHand_;
};
