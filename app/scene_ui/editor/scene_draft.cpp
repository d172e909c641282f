#include "scene_draft.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double sameBrightness = 1e-7;
constexpr double sameXy = 1e-4;

bool looksSame(const SceneColorPoint& one, const SceneColorPoint& other) {
  return one.rgbValue == other.rgbValue && std::abs(one.cieX - other.cieX) <= sameXy &&
         std::abs(one.cieY - other.cieY) <= sameXy;
}

}  // namespace

double SceneDraft::clampBrightness(double brightness) {
  return std::isfinite(brightness) ? std::clamp(brightness, 0.0001, 1.0) : 1;
}

SceneDraft SceneDraft::create(SceneDraft values) {
  values.brightness = clampBrightness(values.brightness);
  values.speed = std::clamp(values.speed, 1, 12);
  if (values.colorTemperature < 1) values.colorTemperature = 4000;
  return values;
}

bool SceneDraft::differsFrom(const SceneDraft& other) const {
  return name.trimmed() != other.name.trimmed() || colorTemperature != other.colorTemperature ||
         std::abs(brightness - other.brightness) > sameBrightness || speed != other.speed ||
         autoPlay != other.autoPlay || deviceIds != other.deviceIds ||
         !std::ranges::equal(colors, other.colors, looksSame);
}

bool SceneEditSession::replaceCurrent(const SceneDraft& draft) {
  if (!draft.differsFrom(currentDraft_)) return false;
  currentDraft_ = draft;
  return true;
}

bool SceneEditSession::setName(const QString& name) {
  SceneDraft draft = currentDraft_;
  if (!name.trimmed().isEmpty()) draft.name = name.trimmed();
  return replaceCurrent(draft);
}

bool SceneEditSession::setBrightnessPercent(double percent) {
  if (!std::isfinite(percent)) return false;
  SceneDraft draft = currentDraft_;
  draft.brightness = SceneDraft::clampBrightness(percent / 100);
  return replaceCurrent(draft);
}

bool SceneEditSession::setSpeed(int speed) {
  SceneDraft draft = currentDraft_;
  draft.speed = std::clamp(speed, 1, 12);
  return replaceCurrent(draft);
}

bool SceneEditSession::setAutoPlay(bool autoPlay) {
  SceneDraft draft = currentDraft_;
  draft.autoPlay = autoPlay;
  return replaceCurrent(draft);
}

bool SceneEditSession::setColors(const QList<SceneColorPoint>& colors) {
  SceneDraft draft = currentDraft_;
  draft.colors = colors;
  return replaceCurrent(draft);
}

bool SceneEditSession::setLightsChecked(const QStringList& deviceIds, bool checked) {
  SceneDraft draft = currentDraft_;
  for (const QString& id : deviceIds) {
    checked ? void(draft.deviceIds.insert(id)) : void(draft.deviceIds.remove(id));
  }
  return replaceCurrent(draft);
}

bool SceneEditSession::rotateColors() {
  if (currentDraft_.colors.size() < 2) return false;
  SceneDraft draft = currentDraft_;
  std::rotate(draft.colors.begin(), draft.colors.begin() + 1, draft.colors.end());
  return replaceCurrent(draft);
}

void SceneEditSession::rebaseline(const SceneDraft& saved) {
  currentDraft_.colors = saved.colors;
  currentDraft_.brightness = saved.brightness;
  currentDraft_.deviceIds += saved.deviceIds - initialDraft_.deviceIds;
  initialDraft_ = saved;
}
