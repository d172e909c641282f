#include "music_sync_preview_session.h"

#include "color_maths.h"
#include "command_requests.h"
#include "light_session.h"
#include "log.h"

namespace {

bool hasActiveRhythmGroupRole(BleDevice& light) {
  constexpr int kHasRole = 4;
  const RhythmGroupSnapshot group = light.rhythmGroup().snapshot();
  return group.status && group.sessionEpoch == light.sessionEpoch() &&
         (group.status->flags & kHasRole) != 0;
}

// It follows music by itself or with its group.
bool isDeviceRhythmBusy(BleDevice& light) {
  return light.isBusyWithOwnMusic() || hasActiveRhythmGroupRole(light);
}

}  // namespace

void MusicSyncPreviewSession::requestPreviewColor(const QColor& color, const QString& deviceId) {
  const std::shared_ptr<BleDevice> light = devices_.findById(deviceId);
  if (!light || !isPreviewed(*light) || isSpared(*light)) return;
  Trial& trial = trials_[deviceId];
  const bool isWorking = !trial.work.isFinished();
  const bool isShown = !isWorking && trial.shown == Shown{color, light->sessionEpoch()};
  const bool isOnItsWay = trial.inFlight == color && !trial.requested;
  if (trial.isBorrowed && (isShown || isOnItsWay)) return;
  trial.requested = color;
  if (!isWorking) trial.work = toFuture(work(deviceId));
}

QCoro::Task<void> MusicSyncPreviewSession::work(QString deviceId) {
  const auto alive = shared_from_this();
  Trial& trial = trials_[deviceId];
  while (trial.requested) {
    const std::shared_ptr<BleDevice> light = devices_.findById(deviceId);
    const QColor color = *std::exchange(trial.requested, std::nullopt);
    if (!light || !isPreviewed(*light)) co_return;
    trial.isBorrowed |= borrowed_.borrow(*light);
    if (!trial.isBorrowed) co_return;
    trial.shown.reset();
    trial.inFlight = color;
    bool isShown = false;
    try {
      isShown = co_await show(light, color);
    } catch (...) {
      appLog(QStringLiteral("[MusicSync] Preview on %1 failed: %2")
                 .arg(deviceId, describe(std::current_exception())));
    }
    trial.inFlight.reset();
    if (isShown) trial.shown = Shown{color, light->sessionEpoch()};
  }
}

// What these show can't be put back.
bool MusicSyncPreviewSession::isSpared(BleDevice& light) const {
  const auto mode = light.lightMode();
  return !status_.isWritable(light) || isDeviceRhythmBusy(light) || mode == LightMode::Effect ||
         isFade(mode);
}

QCoro::Task<bool> MusicSyncPreviewSession::show(std::shared_ptr<BleDevice> light, QColor color) {
  const SendGuard isValid = [this, light, session = light->sessionEpoch()] {
    return isPreviewed(*light) && devices_.findById(light->deviceId()) == light &&
           session == light->sessionEpoch() && status_.isWritable(*light) &&
           !isDeviceRhythmBusy(*light);
  };
  if (!light->power()) {
    const SendOptions confirmed{.guard = isValid,
                                .shows = [](LightLook& look) { look.power = true; }};
    const bool isOn = co_await light->session().send(powerOnOffRequest(true), confirmed);
    if (!isOn) co_return false;
  }
  const XyPoint point = rgbToXy(RgbColor::of(color));
  const QList<XyPoint> points(light->capabilities().colorPointCount(), point);
  borrowed_.mark(*light, {PickedColor::create(point, {}, color)});
  const SendOptions options{.withoutResponse = true, .guard = isValid};
  const bool isSent = co_await light->session().send(colorRequest(points), options);
  co_return isSent&& isValid();
}

// Until the sheet closes, or the person takes the light back.
bool MusicSyncPreviewSession::isPreviewed(const BleDevice& light) {
  return !isStopped_ && (!trials_[light.deviceId()].isBorrowed || borrowed_.has(light));
}

// ---- Back to what they showed

QFuture<PreviewRestoreResult> MusicSyncPreviewSession::restoreAllOnce() {
  return restoreAll_.get();
}

// All at a time: one that does not answer holds up no other.
QCoro::Task<PreviewRestoreResult> MusicSyncPreviewSession::restoreAll() {
  const auto alive = shared_from_this();
  isStopped_ = true;
  std::vector<QFuture<QStringList>> answers;
  for (const auto& [id, trial] : trials_) {
    const QStringList light{id};
    answers.push_back(borrowed_.giveBack(light, trial.work));
  }
  PreviewRestoreResult result;
  for (const QFuture<QStringList>& answer : answers) {
    const QStringList gone = co_await answer;
    result.failedDeviceIds += gone;
  }
  co_return result;
}
