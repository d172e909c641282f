#include "point_arrangement.h"

#include <algorithm>

#include "device_capabilities.h"

QList<int> arrangementSlotIndices(PointMode mode, qsizetype slotCount) {
  if (slotCount > 4 && mode == PointMode::Bracket) return {0, 2, 4};
  if (slotCount > 4 && mode == PointMode::Mirrored) return {0, 1, 2};
  const qsizetype shown =
      mode == PointMode::Mirrored ? std::min<qsizetype>(slotCount, 2) : slotCount;
  QList<int> all;
  for (int slot = 0; slot < shown; ++slot) all.append(slot);
  return all;
}

QList<QPointF> arrangePoints(QList<PaletteColorPoint>& points, PointMode mode,
                             const WheelColors& wheel) {
  if (points.size() < kLightColors || mode == PointMode::Scatter) return {};
  QList<QPointF> places;
  for (const int slot : arrangementSlotIndices(mode, points.size())) {
    places.append(*points[slot].displayPoint);
  }
  const PickerFrame frame = wheel.frameThrough(places);
  if (mode == PointMode::Mirrored) {
    points[3] = points[1];
    points[4] = points[0];
  } else if (frame.controlSamples.size() == kLightColors) {
    for (const int slot : {1, 3}) {
      const PickerFrameSample& sample = frame.controlSamples[slot];
      points[slot] = {clampToGamutTriangle(sample.xy), sample.displayPoint, sample.color,
                      PalettePointSource::PathRebuild, wheel.mappingKey()};
    }
  }
  return frame.path.samples.size() > 1 ? frame.path.samples : QList<QPointF>();
}

QList<PickedColor> toPickedColors(const QList<PaletteColorPoint>& points) {
  QList<PickedColor> colors;
  for (const PaletteColorPoint& point : points) {
    colors.append(PickedColor::create(point.xy, point.displayPoint.value_or(QPointF()),
                                      point.color.value_or(QColor()), point.mappingKey));
  }
  return colors;
}
