#include "palette_source.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "color_maths.h"

namespace {

constexpr int kPaletteSize = 5;

int slotsFor(qsizetype colorCount) { return colorCount >= kPaletteSize ? kPaletteSize : 1; }

QList<PickedColor> sceneColorsOf(const BleDevice& light) {
  const auto scene = light.shownScene();
  return scene ? scene->colorPointEntries() : QList<PickedColor>();
}

}  // namespace

int colorSlotClassOfDevice(const BleDevice& light) { return light.colorSlots(); }

int colorSlotCount(const BleDevice& light) {
  if (light.deviceInfo()) return std::max(1, light.colorSlots());
  if (const auto colors = sceneColorsOf(light); !colors.isEmpty()) return slotsFor(colors.size());
  const auto own = light.pickedColors().value_or(QList<PickedColor>());
  return own.isEmpty() ? kPaletteSize : slotsFor(own.size());
}

int firstSceneColor(const BleDevice& light, const SceneModel& scene) {
  const auto count = uint(scene.colors.size());
  if (colorSlotClassOfDevice(light) != 1 || count == 0) return 0;
  const qsizetype place = scene.activeDeviceIds.value_or(QStringList()).indexOf(light.deviceId());
  if (place >= 0) return int(place % count);
  const QString& id = light.deviceId();
  const uint hash = std::accumulate(
      id.begin(), id.end(), 0u, [](uint sum, QChar letter) { return sum * 31 + letter.unicode(); });
  return int(hash % count);
}

QList<PaletteColorPoint> paletteSource(const BleDevice& light) {
  auto source = PalettePointSource::Device;
  QList<PickedColor> colors = light.pickedColors().value_or(QList<PickedColor>());
  const QList<PickedColor> scene = sceneColorsOf(light);
  if (!scene.isEmpty() && (colors.isEmpty() || light.lightMode() == LightMode::PreScene)) {
    source = PalettePointSource::Scene;
    colors = scene;
    const int first = firstSceneColor(light, *light.shownScene());
    std::rotate(colors.begin(), colors.begin() + first, colors.end());
  }
  QList<PaletteColorPoint> palette;
  const QList<QColor> onCard = light.displayColors();
  const bool isWhite = isFade(light.lightMode()) || light.lightMode() == LightMode::Temperature;
  if (isWhite && !onCard.isEmpty()) {
    palette.append({.xy = rgbToXy(RgbColor::of(onCard.first())), .color = onCard.first()});
    colors.clear();
  }
  if (light.lightMode() == LightMode::Effect && light.currentEffect()) {
    colors = {light.currentEffect()->color};
  }
  for (const PickedColor& color : colors) palette.append(PaletteColorPoint::of(color, source));
  if (palette.isEmpty()) palette.append(PaletteColorPoint());
  for (PaletteColorPoint& entry : palette) {
    // Black is no colour of a light: what it shows then stands in its xy.
    if (!isUsableColor(entry.color)) entry.color = xyToColor(entry.xy.y > 0 ? entry.xy : whiteD65);
  }
  while (palette.size() < kPaletteSize) palette.append(palette.last());
  return palette.first(kPaletteSize);
}

bool isSameColor(XyPoint a, XyPoint b) {
  return std::abs(a.x - b.x) < 1e-3 && std::abs(a.y - b.y) < 1e-3;
}
