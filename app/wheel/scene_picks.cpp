#include "scene_picks.h"

#include <algorithm>

#include "color_maths.h"
#include "light_entry.h"
#include "palette_source.h"

namespace {

bool isPicked(std::optional<LightMode> mode) {
  return mode == LightMode::Color || mode == LightMode::Temperature;
}

// A scene has colours only: for a white, the one that shines like it.
QList<XyPoint> shownBy(const BleDevice& light) {
  if (light.lightMode() == LightMode::Temperature) {
    return QList<XyPoint>(kLightColors, whiteToXy(light.colorTemperature().value_or(4000)));
  }
  QList<XyPoint> shown;
  const auto colors = light.pickedColors().value_or(QList<PickedColor>());
  for (const PickedColor& color : colors) shown << color.xy();
  return shown;
}

QList<SceneColorPoint> colorsOf(const SceneModel& scene) {
  QList<SceneColorPoint> colors;
  for (const PickedColor& color : scene.colorPointEntries()) colors << color.point;
  return colors;
}

bool has(const SceneModel& scene, const SceneColorPoint& color) {
  const auto found = std::ranges::find(scene.colors, color.xy(), &SceneColorPoint::xy);
  return found != scene.colors.end();
}

void takeOne(const ScenePick& pick, SceneModel& scene, const DeviceList& lights) {
  QList<SceneColorPoint>& colors = scene.colors;
  // The light has another place once others have joined or left.
  const int place = firstSceneColor(*pick.light, scene);
  const qsizetype placeBefore = colors.indexOf(pick.before);
  if (placeBefore >= 0 && colors[place] != pick.before) colors.swapItemsAt(place, placeBefore);

  const SceneColorPoint before = colors[place];
  const auto showsItStill = [&](const auto& other) {
    const QStringList all(other->deviceId());
    const bool isInScene = scene.activeDeviceIds.value_or(all).contains(other->deviceId());
    if (other == pick.light || !isInScene || !isLight(*other)) return false;
    return other->colorSlots() > 1 ||
           (other->hasColors() && colors[firstSceneColor(*other, scene)] == before);
  };
  if (std::ranges::none_of(lights, showsItStill)) {
    std::replace(colors.begin(), colors.end(), before, pick.colors.first());
  }
  colors[place] = pick.colors.first();
}

}  // namespace

QList<SceneColorPoint> sceneColorsWith(QList<ScenePick> picks, SceneModel scene,
                                       const DeviceList& lights) {
  const QList<SceneColorPoint> start = scene.colors = colorsOf(scene);
  scene.slotOrder.reset();
  // A light with a single colour would lose all of it to one that shows them side by side.
  std::ranges::stable_sort(picks, std::greater(),
                           [](const ScenePick& pick) { return pick.colors.size(); });
  for (const ScenePick& pick : std::as_const(picks)) {
    if (pick.colors.size() == 1 && !start.isEmpty()) {
      const SceneColorPoint& color = pick.colors.first();
      // Its pin was joined with another light's, which has changed the colour in its place, too.
      const bool isThere = has(scene, color) && !has(scene, pick.before);
      if (color.xy() != pick.before.xy() && !isThere) takeOne(pick, scene, lights);
    } else if (pick.colors.size() != start.size()) {
      scene.colors = pick.colors;
    } else {
      for (qsizetype slot = 0; slot < start.size(); ++slot) {
        if (pick.colors[slot].xy() != start[slot].xy()) scene.colors[slot] = pick.colors[slot];
      }
    }
  }
  return scene.colors;
}

ScenePicks::ScenePicks(DeviceManager& devices, LightServices& services)
    : devices_(devices), services_(services) {
  connect(&services, &LightServices::deviceControlHook, this, [this](const HandChange& byHand) {
    const auto light = devices_.findById(byHand.deviceId);
    if (!light || !light->hasColors() || byHand.toldAfter) return;
    if (!isPicked(modeChosenBy(byHand.change))) return;
    if (!colored_.removeOne(light)) shownBefore_[light->deviceId()] = shownBy(*light);
    colored_ << light;
  });
}

void ScenePicks::begin(const SceneModel& scene) {
  if (std::exchange(scene_, scene).id != scene.id) shownOn_.clear();
  colored_.clear();
  SceneModel shown{.colors = colorsOf(scene)};
  for (const auto& light : devices_.devices()) {
    // Others may have joined or left since it was told.
    const auto own = light->shownScene();
    if (own && own->id == scene.id) shownOn_ << light->deviceId();
    shown.activeDeviceIds = own ? own->activeDeviceIds : scene.activeDeviceIds;
    before_[light->deviceId()] = shown.colors.value(firstSceneColor(*light, shown));
  }
}

QList<ScenePick> ScenePicks::picks(const SceneModel& scene) const {
  const QList<SceneColorPoint> known = colorsOf(scene);
  QList<ScenePick> picks;
  for (const auto& light : colored_) {
    // A drag that was given up has coloured nothing.
    const bool isOff = light->hasToldLook() && !light->power();
    if (isOff || !isPicked(light->lightMode())) continue;
    const QList<XyPoint> shown = shownBy(*light);
    const QList<XyPoint> before = shownBefore_.value(light->deviceId());
    // Whoever moves one pin tells all colours anew, also to a light that follows another pin.
    if (std::ranges::equal(shown, before, isSameColor)) continue;
    const bool canCompare = shown.size() == before.size() && shown.size() == known.size();
    QList<SceneColorPoint> colors;
    for (qsizetype slot = 0; slot < shown.size(); ++slot) {
      const bool isUntouched = canCompare && isSameColor(shown[slot], before[slot]);
      // Its place on another wheel would mean another colour.
      const auto same = isUntouched ? known.begin() + slot
                                    : std::ranges::find(known, shown[slot], &SceneColorPoint::xy);
      colors << (same != known.end() ? *same : services_.pickedColorFromXy(shown[slot]).point);
    }
    if (light->colorSlots() == 1) colors = colors.mid(0, 1);
    if (!colors.isEmpty()) picks << pick(light, colors);  // It may not have told them yet.
  }
  return picks;
}

#include "moc_scene_picks.cpp"
