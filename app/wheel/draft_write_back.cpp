#include "draft_write_back.h"

#include <algorithm>

namespace {

std::shared_ptr<BleDevice> findIn(const DeviceList& lights, const VersionedLightIdentity& light) {
  const BleDeviceIdentity& wanted = light.light().device();
  const auto found = std::find_if(lights.begin(), lights.end(), [&wanted](const auto& device) {
    return sameDeviceId(device->deviceId(), wanted.deviceId());
  });
  return found == lights.end() ? nullptr : *found;
}

}  // namespace

void DraftWriteBack::start(const Write& write) {
  // First of all: whoever plays music on these lights must not send another frame.
  for (const auto& light : write.lights) {
    emit services_.deviceControlHook({light->deviceId(), write.shows(*light)});
  }
  tell(write);
}

void DraftWriteBack::tell(Write write) {
  const Plan plan = write.plan(write.lights);
  // Who lets go where the pin already lay has told the last value before.
  if (write.isFinal && isToldAlready(write, plan)) {
    draft_->isFinal = true;
    return;
  }
  Wishes shown;
  for (const auto& light : write.lights) shown.push_back(light->wish(write.shows(*light)));
  const auto draft = begin(*session_, plan);
  if (draft) {
    draft_ = draft;
    draft->isFinal = write.isFinal;
    for (const auto& light : write.lights) progress_->newest[light.get()] = draft->id;
    spawn(commit(session_, std::move(write), std::move(shown), draft, progress_, services_),
          "[DraftWriteBack]");
    return;
  }
  shown.clear();
  if (write.lights.size() > 1) {
    // One that can't take it keeps no other from it.
    for (const auto& light : DeviceList(write.lights)) {
      write.lights = {light};
      tell(write);
    }
  } else if (write.isFinal && !write.lights.isEmpty()) {
    emit services_.changeRefused(write.lights.first()->deviceId());
  }
}

bool DraftWriteBack::isToldAlready(const Write& write, const Plan& plan) const {
  if (!draft_ || draft_->isFinal || draft_->targets != plan.targets ||
      draft_->value != plan.value) {
    return false;
  }
  return draft_->isCommitting ||
         (draft_->isTaken && write.isShown &&
          std::all_of(write.lights.begin(), write.lights.end(),
                      [&](const auto& light) { return write.isShown(*light); }));
}

std::shared_ptr<ColorDraft> DraftWriteBack::begin(ColorWriteSession& session, const Plan& plan) {
  if (plan.targets.isEmpty() || session.setSelection(plan.targets)) return nullptr;
  const auto draft = session.beginDraft(plan.kind).draft;
  return draft && !session.stageValue(*draft, plan.value) ? draft : nullptr;
}

QCoro::Task<void> DraftWriteBack::commit(std::shared_ptr<ColorWriteSession> session, Write write,
                                         Wishes shown, std::shared_ptr<ColorDraft> draft,
                                         std::shared_ptr<Progress> progress,
                                         LightServices& services) {
  struct UnderWay {
    std::shared_ptr<Progress> progress;
    explicit UnderWay(std::shared_ptr<Progress> of) : progress(std::move(of)) {
      ++progress->underWay;
    }
    ~UnderWay() {
      if (--progress->underWay > 0 || !progress->idle) return;
      std::exchange(progress->idle, std::nullopt)->complete();
    }
  } underWay(progress);
  Wishes wishes = std::move(shown);  // They end before anybody hears that nothing is under way.

  const auto leaveScene = [&](const DraftCommitResult& result) {
    if (std::ranges::none_of(result.lights, &LightWriteResult::isAccepted)) return;
    QStringList ids;
    for (const auto& light : write.leaving) {
      // Somebody may have chosen a scene for it since.
      if (!light->look().isInScene()) ids << light->deviceId();
    }
    if (!ids.isEmpty()) emit services.sceneRuntimeReleaseHook(ids);
  };
  const DraftCommitResult result = co_await session->commitDraft(draft, write.isFinal, write.shows);
  draft->isTaken = result.allAccepted();
  leaveScene(result);
  if (!draft->isFinal) co_return;

  // Those that did not take it, though nothing newer is meant for them.
  const auto refusing = [&](const DraftCommitResult& result) {
    DeviceList lights;
    for (const LightWriteResult& made : result.lights) {
      const auto light = findIn(write.lights, made.light);
      const bool isGivenUp = made.outcome() == LightWriteOutcome::Cancelled;
      if (!made.isAccepted() && !isGivenUp && progress->newest.value(light.get()) == draft->id) {
        lights << light;
      }
    }
    return lights;
  };
  // A light may have reported something else just before, or have been busy.
  write.lights = refusing(result);
  if (write.lights.isEmpty()) co_return;
  const auto fresh = begin(*session, write.plan(write.lights));
  if (fresh) {
    const DraftCommitResult second = co_await session->commitDraft(fresh, true, write.shows);
    leaveScene(second);
    write.lights = refusing(second);
  }
  wishes.clear();
  for (const auto& light : write.lights) emit services.changeRefused(light->deviceId());
}

void DraftWriteBack::reset() {
  const auto draft = std::exchange(draft_, nullptr);
  if (draft && session_->currentDraft() == draft) session_->endDraft();
}

QFuture<void> DraftWriteBack::whenIdle() {
  if (isIdle()) {
    Deferred<void> now;
    now.complete();
    return now.future();
  }
  if (!progress_->idle) progress_->idle.emplace();
  return progress_->idle->future();
}

DeviceList DraftWriteBack::writable(const DeviceList& lights) const {
  DeviceList found;
  for (const auto& light : lights) {
    if (status_.isWritable(*light)) found << light;
  }
  return found;
}

std::optional<LightEntry> DraftWriteBack::entryOf(LightRegistry& lights, const BleDevice& light) {
  const auto& known = lights.snapshot().lights;
  const auto entry = known.constFind(LightIdentity::forDevice(light.deviceId()));
  return entry == known.cend() ? std::nullopt : std::optional(*entry);
}
