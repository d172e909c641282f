#include "palette_source.h"

#include <algorithm>
#include <numeric>

#include "color_maths.h"

namespace {

constexpr int kPaletteSize = 5;

int slotsFor(qsizetype colorCount) { return colorCount >= kPaletteSize ? kPaletteSize : 1; }

QList<PickedColor> sceneColorsOf(const BleDevice& light) {
  const auto scene = light.currentScene();
  return scene ? scene->scene().colorPointEntries() : QList<PickedColor>();
}

// Lights with a single colour share those of a scene among them, each beginning at its own.
qsizetype firstSceneColor(const BleDevice& light, qsizetype colorCount) {
  if (colorSlotClassOfDevice(light) != 1) return 0;
  const QStringList lights = light.currentScene()->scene().activeDeviceIds.value_or(QStringList());
  const qsizetype place = lights.indexOf(light.deviceId());
  if (place >= 0) return place % colorCount;
  const QString& id = light.deviceId();
  const uint hash = std::accumulate(
      id.begin(), id.end(), 0u, [](uint sum, QChar letter) { return sum * 31 + letter.unicode(); });
  return hash % colorCount;
}

}  // namespace

int colorSlotClassOfDevice(const BleDevice& light) {
  const auto info = light.deviceInfo();
  if (!info) return kPaletteSize;
  return info->colorPoints < 1 ? 0 : slotsFor(info->colorPoints);
}

int colorSlotCount(const BleDevice& light) {
  if (const auto info = light.deviceInfo()) return slotsFor(info->colorPoints);
  if (const auto colors = sceneColorsOf(light); !colors.isEmpty()) return slotsFor(colors.size());
  const auto own = light.pickedColors().value_or(QList<PickedColor>());
  return own.isEmpty() ? kPaletteSize : slotsFor(own.size());
}

QList<PaletteColorPoint> paletteSource(const BleDevice& light) {
  auto source = PalettePointSource::Device;
  QList<PickedColor> colors = light.pickedColors().value_or(QList<PickedColor>());
  if (colors.isEmpty()) {
    colors = sceneColorsOf(light);
    if (!colors.isEmpty()) {
      source = PalettePointSource::Scene;
      std::rotate(colors.begin(), colors.begin() + firstSceneColor(light, colors.size()),
                  colors.end());
    }
  }
  QList<PaletteColorPoint> palette;
  for (const PickedColor& color : colors) palette.append(PaletteColorPoint::of(color, source));
  if (palette.isEmpty()) palette.append(PaletteColorPoint());
  for (PaletteColorPoint& entry : palette) {
    // Black is no colour of a light: what it shows then stands in its xy.
    if (!isUsableColor(entry.color)) entry.color = xyToColor(entry.xy.y > 0 ? entry.xy : whiteD65);
  }
  while (palette.size() < kPaletteSize) palette.append(palette.last());
  return palette.first(kPaletteSize);
}
