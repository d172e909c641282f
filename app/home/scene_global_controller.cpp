/*
 * Sums up a group of lights for the head of a page and passes its switch and slider on to them. A
 * changed device list runs followMembers(), which renews the watch and refreshes at once, while a
 * change that the watch sees only requests a refresh through stateRefresh_. The switch and the
 * slider start their commands without waiting, store the result they expect, and request a refresh
 * that then reads the lights themselves.
 */
#include "scene_global_controller.h"

#include <algorithm>
#include <numeric>

#include "log.h"
#include "paired_light.h"
#include "palette_reduction.h"
#include "tasks.h"
#include "translate.h"

namespace {

// Below it a light is as good as off: whoever drags the slider there doesn't ask for light.
constexpr double lowestBrightness = 0.001;

}  // namespace

void SceneGlobalController::onInit() {
  appLog(QStringLiteral("[SceneGlobalController] onInit - 开始初始化"));
  connect(&devices_, &DeviceManager::devicesChanged, this, [this] {
    appLog(QStringLiteral("[SceneGlobalController] 设备列表变化，设备数量: %1")
               .arg(devices_.devices().size()));
    followMembers();
  });
  followMembers();
}

void SceneGlobalController::followMembers() {
  // Gets all members, not just the connected ones that refresh() sums up.
  watch_.follow(lights());
  refresh();
}

DeviceList SceneGlobalController::membersOf(DeviceList lights) const {
  if (isMember_) lights.removeIf([this](const auto& light) { return !isMember_(*light); });
  return lights;
}

void SceneGlobalController::onClose() {
  // The reverse of onInit(). The connection goes first, so that no new device list can fill the
  // watch again, and the request last, so that none made until then survives.
  disconnect(&devices_, nullptr, this, nullptr);
  watch_.follow({});
  stateRefresh_.cancel();
}

void SceneGlobalController::refresh() {
  const DeviceList controllable = reachableLights();
  DeviceList lit;
  for (const auto& device : controllable) {
    if (device->power()) lit << device;
  }
  const auto count = int(controllable.size());
  // Stored before the label, which reads lightCount(): with 3 of 5 connected it takes the text
  // with the number, with 5 of 5 the one for all, and with none it stays empty.
  storeLightCount(int(lights().size()));
  storeControllableCount(count);
  storeAnyControllable(count > 0);
  storeConnectionLabel(
      count == 0 ? QString()
      : count == lightCount()
          ? translate(QStringLiteral("allLightsConnected"))
          : translateWithArgs(QStringLiteral("lightsConnected"), {QString::number(count)}));
  storeAnyLightOn(!lit.isEmpty());
  storeAnyInMusicMode(!devicesInMusicMode().isEmpty());
  // anyInMusicMode() already has the value of the line above. That one looks at all members,
  // whereas only connected lights that are on count as covered.
  storeAnyFollowsMusic(anyInMusicMode() || std::ranges::any_of(lit, [](const auto& light) {
                         return light->isCovered();
                       }));
  refreshBrightness(lit);
  refreshColors(lit);
}

void SceneGlobalController::refreshBrightness(DeviceList lit) {
  // A wall switch has none that anybody could change or see.
  lit.removeIf([](const auto& light) { return light->capabilities().hasSwitchType(); });
  // A night light that stays as it is would draw the knob away from whoever has dimmed the others.
  double brightest = 0;
  // Needs a pass of its own, as isNightLight() measures each light against the brightest.
  for (const auto& light : std::as_const(lit)) brightest = std::max(brightest, light->brightness());
  lit.removeIf([&](const auto& light) { return isNightLight(light->brightness(), brightest); });
  // Stays when no light is left to count. Otherwise it is the mean: two lights left at 0.4 and 0.8
  // give 0.6.
  double brightness = 0.01;
  if (!lit.isEmpty()) {
    const double sum =
        std::accumulate(lit.begin(), lit.end(), 0.0,
                        [](double sum, const auto& light) { return sum + light->brightness(); });
    brightness = std::clamp(sum / double(lit.size()), lowestBrightness, 1.0);
  }
  // Rounding in the sum alone shouldn't count as a change.
  if (std::abs(brightness - globalBrightness()) <= 0.0001) return;
  storeGlobalBrightness(brightness);
  appLog(QStringLiteral("[SceneGlobalController] 全局亮度更新: %1").arg(brightness));
}

void SceneGlobalController::refreshColors(const DeviceList& lit) {
  std::vector<RgbColor> shown;
  for (const auto& light : lit) {
    for (const QColor& color : light->displayColors()) shown.push_back(RgbColor::of(color));
  }
  // Stores the new colours and compares them with the old ones in one step, so the palette is
  // reduced only when its input differs.
  if (shown == std::exchange(shownColors_, shown)) return;
  QList<QColor> colors;
  for (const RgbColor& color : reducePalette(shown)) colors << color.toColor();
  // Different inputs can still reduce to the same few colours.
  if (colors == gradientColors()) return;
  storeGradientColors(colors);
  appLog(QStringLiteral("[SceneGlobalController] 渐变色数组更新: %1 个颜色 signature=%2")
             .arg(colors.size())
             .arg(colorSignature(colors)));
}

DeviceList SceneGlobalController::lightsToDim(double wanted, double before) const {
  DeviceList lights = reachableLights();
  // A lamp that puts somebody to sleep, or wakes them, would stay at that for the night.
  const auto isFading = [](const auto& light) { return light->isFading(); };
  const auto isOff = [](const auto& light) { return !light->power(); };
  // When every light is fading, the slider would otherwise move none of them. For an empty list
  // this is true as well, which changes nothing.
  const bool fadeAll = std::ranges::all_of(lights, isFading);
  const bool areAllOff = std::ranges::all_of(lights, isOff);
  // With all lights off, any position of the slider includes them. With some on, those that are
  // off join only when more light is asked for.
  const bool wakes = areAllOff || asksForMore(wanted, before);
  lights.removeIf([&](const auto& light) {
    // A light that is off is judged by `wakes` alone; isDimEnough() is asked only about those that
    // are on.
    return (isFading(light) && !fadeAll) ||
           (isOff(light) ? !wakes : dimmed_.isDimEnough(*light, wanted, before));
  });
  return lights;
}

// 0.496 becomes 0.5, and 0.004 stays as it is.
void SceneGlobalController::setAllBrightness(double brightness, double before) {
  // "50%" is to mean just that, whichever pixel the pointer has hit. Below 1 % every step counts.
  if (brightness >= 0.01) brightness = std::round(brightness * 100) / 100;
  // Chosen before the first change, because the choice depends on the power and brightness that
  // the lights have now.
  const DeviceList lights = lightsToDim(brightness, before);
  const bool wantsLight = brightness > lowestBrightness;
  for (const auto& light : lights) {
    // Asked first: a new brightness makes the light count as on before it is.
    const bool wasOff = !light->power();
    dimmed_.setBrightness(*light, brightness, before);
    if (wantsLight && wasOff) spawn(light->setPower(true), "[SceneGlobalController]");
  }
  devices_.releaseFromScenes(lights);
  // The slider at 0 is stored as 0.001, the lower limit that refreshBrightness() has too.
  storeGlobalBrightness(std::clamp(brightness, lowestBrightness, 1.0));
  // Only ever set to true here. Whether all are off is left to the refresh.
  if (wantsLight && !lights.isEmpty()) storeAnyLightOn(true);
  stateRefresh_.request();
}

void SceneGlobalController::setDevicesOnOff(bool on) {
  appLog(
      QStringLiteral("[SceneGlobalController] setDevicesOnOff: %1").arg(QVariant(on).toString()));
  // Unlike the slider, the switch leaves out no fading light.
  const DeviceList lights = reachableLights();
  for (const auto& light : lights) spawn(light->setPower(on), "[SceneGlobalController]");
  // Without a reachable light the switch falls back to off, even when turned on.
  storeAnyLightOn(on && !lights.isEmpty());
  stateRefresh_.request();
}

DeviceList SceneGlobalController::devicesInMusicMode() const {
  DeviceList devices = lights();
  devices.removeIf([this](const auto& device) { return !isDeviceInMusicMode(*device, status_); });
  return devices;
}

void SceneGlobalController::stopMusicMode() {
  // The list is a copy, so a light that leaves music mode meanwhile doesn't disturb the loop.
  for (const auto& light : devicesInMusicMode()) spawn(light->stopHardwareRhythm(), "[BleDevice]");
}

#include "moc_scene_global_controller.cpp"
