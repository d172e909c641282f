#include "music_sync_preview_session.h"

#include <cmath>

#include "color_maths.h"
#include "command_requests.h"
#include "light_session.h"
#include "log.h"

namespace {

// A light reports its colour not quite as it was told.
constexpr double kSameColor = 0.08;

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

QCoro::Task<void> PreviewSnapshotCache::restored(QStringList deviceIds) const {
  std::vector<QFuture<void>> waiting;
  for (const auto& [id, restoration] : restorations) {
    if (deviceIds.contains(id)) waiting.push_back(restoration);
  }
  for (const QFuture<void>& restoration : waiting) co_await failureOf(restoration);
}

MusicSyncPreviewSession::MusicSyncPreviewSession(DeviceManager& devices,
                                                 DeviceStatusService& status,
                                                 LightServices& services,
                                                 std::shared_ptr<PreviewSnapshotCache> cache)
    : devices_(devices), status_(status), cache_(std::move(cache)) {
  changesByHand_ = services.deviceControlHook.subscribe(
      [this](const QString& deviceId) { forgetDevice(deviceId); });
}

void MusicSyncPreviewSession::requestPreviewColor(const QColor& color, const QString& deviceId) {
  const std::shared_ptr<BleDevice> light = devices_.findById(deviceId);
  if (!light || !isPreviewed(deviceId) || !restorableState(*light)) return;
  Trial& trial = trials_[deviceId];
  const bool isShown = !trial.work && trial.shown == Shown{color, light->sessionEpoch()};
  const bool isOnItsWay = trial.inFlight == color && !trial.requested;
  if (trial.before && (isShown || isOnItsWay)) return;
  trial.requested = color;
  if (trial.work) return;
  Deferred<void> done;
  trial.work = done.future();
  const auto run = [](std::shared_ptr<MusicSyncPreviewSession> self, QString id,
                      Deferred<void> done) -> QCoro::Task<void> {
    const Failure failure = co_await failureOf(self->work(id));
    if (failure) appLog(QStringLiteral("[MusicSync] Preview failed: ") + failure.text());
    self->trials_[id].work.reset();
    done.complete();
  };
  spawn(run(shared_from_this(), deviceId, done), "[MusicSync]");
}

QCoro::Task<void> MusicSyncPreviewSession::work(QString deviceId) {
  Trial& trial = trials_[deviceId];
  // Else it would count as what the light showed before that it is still on its way back.
  const QStringList alone{deviceId};
  co_await cache_->restored(alone);
  while (isPreviewed(deviceId) && trial.requested) {
    const std::shared_ptr<BleDevice> light = devices_.findById(deviceId);
    const QColor color = *std::exchange(trial.requested, std::nullopt);
    if (!light || (!trial.before && !remember(*light, trial))) co_return;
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
    if (isShown && !trial.isForgotten) trial.shown = Shown{color, light->sessionEpoch()};
  }
}

bool MusicSyncPreviewSession::remember(BleDevice& light, Trial& trial) {
  const auto left = cache_->lights.extract(light.deviceId());
  if (left && stillShows(light, left.mapped().color)) {
    trial.before = left.mapped().before;
  } else {
    trial.before = restorableState(light);
  }
  return trial.before.has_value();
}

std::optional<LightStateSnapshot> MusicSyncPreviewSession::restorableState(BleDevice& light) {
  const bool isSpared = !status_.isWritable(light) || isDeviceRhythmBusy(light) ||
                        light.lightMode() == LightMode::Effect ||
                        light.lightMode() == LightMode::Sleep ||
                        light.lightMode() == LightMode::Wakeup;
  return isSpared ? std::nullopt : LightStateSnapshot::take(light, status_);
}

bool MusicSyncPreviewSession::stillShows(BleDevice& light, const std::optional<QColor>& color) {
  if (!status_.isDeviceReady(light) || isDeviceRhythmBusy(light) || !light.power() ||
      light.lightMode() != LightMode::Color) {
    return false;
  }
  const auto colors = light.pickedColors();
  if (!color || !colors || colors->isEmpty()) return true;
  const XyPoint left = rgbToXy(RgbColor::of(*color)), now = colors->first().xy();
  return std::abs(left.x - now.x) <= kSameColor && std::abs(left.y - now.y) <= kSameColor;
}

QCoro::Task<bool> MusicSyncPreviewSession::show(std::shared_ptr<BleDevice> light, QColor color) {
  const SendGuard isValid = [this, light, session = light->sessionEpoch()] {
    return isPreviewed(light->deviceId()) && devices_.findById(light->deviceId()) == light &&
           session == light->sessionEpoch() && status_.isWritable(*light) &&
           !isDeviceRhythmBusy(*light);
  };
  if (!light->power()) {
    const SendOptions confirmed{.guard = isValid};
    const bool isOn = co_await light->session().send(powerOnOffRequest(true), confirmed);
    if (!isOn) co_return false;
  }
  const QList<XyPoint> points(light->capabilities().colorPointCount(),
                              rgbToXy(RgbColor::of(color)));
  const SendOptions options{.withoutResponse = true, .guard = isValid};
  const bool isSent = co_await light->session().send(colorRequest(points), options);
  co_return isSent&& isValid();
}

bool MusicSyncPreviewSession::isPreviewed(const QString& deviceId) const {
  const auto trial = trials_.find(deviceId);
  return !isStopped_ && (trial == trials_.end() || !trial->second.isForgotten);
}

void MusicSyncPreviewSession::forgetDevice(const QString& deviceId) {
  const std::optional<QFuture<void>> work = trials_[deviceId].work;
  trials_[deviceId] = {.work = work, .isForgotten = true};
  cache_->lights.erase(deviceId);
}

// ---- Back to what they showed

QFuture<PreviewRestoreResult> MusicSyncPreviewSession::restoreAllOnce() {
  return restoreAll_.get();
}

// All at a time: one that does not answer holds up no other.
QCoro::Task<PreviewRestoreResult> MusicSyncPreviewSession::restoreAll() {
  const auto alive = shared_from_this();
  const auto underWay = devices_.beginRestoration();
  isStopped_ = true;
  std::map<QString, QFuture<void>> restorations;
  for (const auto& [id, trial] : trials_) {
    if (!trial.before && !trial.work) continue;
    restorations[id] = cache_->restorations[id] = toFuture(restore(id));
  }
  PreviewRestoreResult result;
  for (const auto& [id, restoration] : restorations) {
    co_await failureOf(restoration);
    if (cache_->lights.contains(id)) result.failedDeviceIds << id;
  }
  co_return result;
}

QCoro::Task<void> MusicSyncPreviewSession::restore(QString deviceId) {
  Trial& trial = trials_[deviceId];
  if (trial.work) co_await failureOf(*trial.work);
  if (!trial.before) co_return;
  const SendGuard isWanted = [&trial, light = devices_.findById(deviceId)] {
    return !trial.isForgotten && !(light && isDeviceRhythmBusy(*light));
  };
  const LightStateSnapshot before = *trial.before;
  const bool isRestored = co_await restoreLightSnapshot(before, devices_, status_, isWanted);
  if (isRestored || trial.isForgotten) co_return;
  const auto color = trial.shown ? std::optional(trial.shown->color) : std::nullopt;
  cache_->lights.insert_or_assign(deviceId, PreviewSnapshotCache::Left{before, color});
}
