/*
 * Shrinks a palette by merging chromaticities that lie close together, then orders what remains.
 * Brightness plays no part in the merging and is not kept, for each merged result is made anew
 * from its x and y. The signature at the end stands apart: it writes a list of colours as text.
 */
#include "palette_reduction.h"

#include <QStringList>

#include "color/rgb.h"

namespace {

constexpr size_t mostColors = 4;
constexpr double looksEqual = 0.001;  // A squared distance of chromaticities.

struct Cluster {
  XyPoint centre;
  double members = 1;
};

struct Pair {
  size_t first;
  size_t second;
  double distance;
};

// Needs at least two clusters, since it starts from the pair 0 and 1. `first` is always the
// smaller index, so erasing `second` leaves it valid. Of equal distances the earliest pair wins.
Pair closestPair(const std::vector<Cluster>& clusters) {
  const auto measured = [&](size_t i, size_t j) {
    const XyPoint step = clusters[i].centre - clusters[j].centre;
    return Pair{i, j, step.x * step.x + step.y * step.y};
  };
  Pair closest = measured(0, 1);
  for (size_t i = 0; i < clusters.size(); ++i) {
    for (size_t j = i + 1; j < clusters.size(); ++j) {
      if (const Pair pair = measured(i, j); pair.distance < closest.distance) closest = pair;
    }
  }
  return closest;
}

void merge(std::vector<Cluster>& clusters, const Pair& pair) {
  Cluster& kept = clusters[pair.first];
  const Cluster& gone = clusters[pair.second];
  const double members = kept.members + gone.members;
  // Weighted by members, so that earlier merges keep their share: an x of 0.30 for three colours
  // and 0.50 for one give 0.35.
  kept.centre = (kept.centre * kept.members + gone.centre * gone.members) * (1 / members);
  kept.members = members;
  clusters.erase(clusters.begin() + long(pair.second));
}

// Sorts pale colours behind the others, and each group by hue. White has a lightness of 1, pure
// red only 0.5.
bool comesFirst(const RgbColor& a, const RgbColor& b) {
  const HueAndLightness first = hueAndLightness(a);
  const HueAndLightness second = hueAndLightness(b);
  const bool firstIsPale = first.lightness > 0.9;
  const bool secondIsPale = second.lightness > 0.9;
  return firstIsPale != secondIsPale ? secondIsPale : first.hue < second.hue;
}

}  // namespace

HueAndLightness hueAndLightness(const RgbColor& color) {
  const auto [red, green, blue] = color;
  const auto [least, most] = std::minmax({red, green, blue});
  return {hue_recovered::RgbToHsv({red, green, blue}).h, (most + least) / 2};
}

std::vector<RgbColor> reducePalette(const std::vector<RgbColor>& colors) {
  if (colors.size() < 2) return colors;
  std::vector<Cluster> clusters;
  for (const RgbColor& color : colors) clusters.push_back({rgbToXy(color)});
  while (clusters.size() > 1) {
    const Pair pair = closestPair(clusters);
    // Above four clusters the closest pair is merged however far apart it is. From four down, only
    // pairs within about 0.03 of each other are, the root of 0.001.
    if (clusters.size() <= mostColors && pair.distance > looksEqual) break;
    merge(clusters, pair);
  }
  std::vector<RgbColor> result;
  for (const Cluster& cluster : clusters) result.push_back(xyToRgb(cluster.centre));
  std::stable_sort(result.begin(), result.end(), comesFirst);
  return rotateAfterLargestHueGap(std::move(result),
                                  [](const RgbColor& c) { return hueAndLightness(c).hue; });
}

QString colorSignature(const QList<QColor>& colors) {
  if (colors.isEmpty()) return QStringLiteral("empty");
  // Colours that round to the same 8-bit values give the same text, such as 255,128,0,255 for an
  // opaque orange.
  const auto byte = [](float channel) { return QString::number(qRound(channel * 255)); };
  QStringList parts;
  for (const QColor& c : colors) {
    parts << QStringList{byte(c.redF()), byte(c.greenF()), byte(c.blueF()), byte(c.alphaF())}.join(
        ',');
  }
  return parts.join('|');
}
