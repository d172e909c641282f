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

void DraftWriteBack::announce(LightServices& services, const DeviceList& lights,
                              const std::function<LookChange(const BleDevice&)>& shows) {
  for (const auto& light : lights) {
    emit services.deviceControlHook({light->deviceId(), shows(*light)});
  }
}

void DraftWriteBack::start(Write write) {
  const Plan plan = write.plan(write.lights);
  // Who lets go where the pin already lay has told the last value before.
  if (write.isFinal && isToldAlready(write, plan)) {
    draft_->isFinal = true;
    return;
  }
  Wishes shown;
  for (const auto& light : write.lights) {
    // One that is off gets its colour first.
    shown.push_back(
        light->wish([change = write.shows(*light), isOn = light->power()](LightLook& look) {
          change(look);
          look.power = isOn;
        }));
  }
  const auto draft = begin(*session_, plan);
  if (draft) {
    draft_ = draft;
    draft->isFinal = write.isFinal;
    for (const auto& light : write.lights) progress_->newest[light.get()] = draft->id;
    spawn(commit(session_, std::move(write), std::move(shown), draft, progress_),
          "[DraftWriteBack]");
    return;
  }
  shown.clear();
  if (write.lights.size() > 1) {
    // One that can't take it keeps no other from it.
    for (const auto& light : DeviceList(write.lights)) {
      write.lights = {light};
      start(write);
    }
  } else if (write.isFinal && !write.lights.isEmpty()) {
    write.refused(*write.lights.first());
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
                                         std::shared_ptr<Progress> progress) {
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

  const ColorWriteSession::OnWritten record =
      [write, &wishes](const VersionedLightIdentity& written, LightingStep step) {
        const auto light = findIn(write.lights, written);
        if (!light) return;
        if (step != LightingStep::Power) return write.record(*light);
        // Somebody may have picked something else for it since the first step. The screens show it
        // at once, too: while somebody drags, there is always a wish before what the light has
        // taken.
        const LookChange on = [](LightLook& look) { look.power = true; };
        light->learn(on);
        wishes.push_back(light->wish(on));
      };
  const DraftCommitResult result = co_await session->commitDraft(draft, write.isFinal, record);
  draft->isTaken = result.allAccepted();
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
    const DraftCommitResult second = co_await session->commitDraft(fresh, true, record);
    write.lights = refusing(second);
  }
  wishes.clear();
  for (const auto& light : write.lights) write.refused(*light);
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
