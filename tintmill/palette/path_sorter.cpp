#include "palette/path_sorter.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>
#include <tuple>

#include "color/mapper.h"
#include "color/rgb.h"

namespace hue_palette {

using namespace hue_recovered;

namespace {

constexpr size_t kMostSearched = 9;  // 181,440 paths.
constexpr double kLightnessWeight = 0.15;
constexpr double kEpsilon = 1e-12;

using Octagon = std::array<Xy, 8>;

// The whites and, around them, the tints that look almost white.
constexpr Octagon kWhites{{{0.345, 0.324},
                           {0.4, 0.361},
                           {0.485, 0.394},
                           {0.496, 0.416},
                           {0.475, 0.432},
                           {0.4, 0.417},
                           {0.31, 0.356},
                           {0.301, 0.316}}};
constexpr Octagon kNearWhites{{{0.34, 0.285},
                               {0.42, 0.335},
                               {0.5, 0.369},
                               {0.505, 0.415},
                               {0.476, 0.451},
                               {0.386, 0.442},
                               {0.28, 0.371},
                               {0.275, 0.302}}};

bool Contains(const Octagon& region, const Xy& point) {
  bool inside = false;
  for (size_t i = 0; i < region.size(); ++i) {
    const Xy& a = region[i];
    const Xy& b = region[(i + 1) % region.size()];
    if ((a.y > point.y) == (b.y > point.y)) continue;
    const double x = b.x + (a.x - b.x) * (point.y - b.y) / (a.y - b.y + kEpsilon);
    if (x > point.x) inside = !inside;
  }
  return inside;
}

// On which side of the line from `a` to `b` a point lies; 0 on the line itself.
double Side(const Xy& a, const Xy& b, const Xy& point) {
  return (b.x - a.x) * (point.y - a.y) - (b.y - a.y) * (point.x - a.x);
}

bool Touches(const Xy& a, const Xy& b, const Xy& point, double side) {
  return std::abs(side) <= kEpsilon && point.x >= std::min(a.x, b.x) - kEpsilon &&
         point.x <= std::max(a.x, b.x) + kEpsilon && point.y >= std::min(a.y, b.y) - kEpsilon &&
         point.y <= std::max(a.y, b.y) + kEpsilon;
}

bool Meet(const Xy& a, const Xy& b, const Xy& p, const Xy& q) {
  const double pSide = Side(a, b, p), qSide = Side(a, b, q);
  const double aSide = Side(p, q, a), bSide = Side(p, q, b);
  if ((pSide > 0) != (qSide > 0) && (aSide > 0) != (bSide > 0)) return true;
  return Touches(a, b, p, pSide) || Touches(a, b, q, qSide) || Touches(p, q, a, aSide) ||
         Touches(p, q, b, bSide);
}

bool Crosses(const Octagon& region, const Xy& from, const Xy& to) {
  for (size_t i = 0; i < region.size(); ++i) {
    if (Meet(from, to, region[i], region[(i + 1) % region.size()])) return true;
  }
  return false;
}

void Measure(std::span<const WeightedRgb> colors, const PathOptions& options, PathOrder& path) {
  const AngleWrap wrap = AngleWrapFromEnvironment();
  for (const WeightedRgb& original : colors) {
    const Rgb color = options.fullIntensity ? RescaleToBrightness(original, 1) : Rgb(original);
    const Xyz xyz = RgbToXyz(color);
    path.xy.push_back(XyOf(xyz, {0, 0}));
    path.lightXy.push_back(Warp2021RgbToXy(color, wrap));
    path.lightness.push_back(LightnessFromY(xyz.Y));
  }
}

void Compare(PathOrder& path) {
  const size_t size = path.xy.size();
  const CostMatrix zeros(size, std::vector<double>(size));
  path.cost = path.distance = path.dx = path.dy = path.dLightness = zeros;
  path.whiteFactor.assign(size, std::vector<double>(size, 1.0));
  for (size_t i = 0; i < size; ++i) {
    for (size_t j = i + 1; j < size; ++j) {
      const double dx = std::abs(path.xy[i].x - path.xy[j].x);
      const double dy = std::abs(path.xy[i].y - path.xy[j].y);
      const double dLightness = std::abs(path.lightness[i] - path.lightness[j]) * 0.01;
      const double distance =
          std::sqrt(dx * dx + dy * dy + kLightnessWeight * dLightness * dLightness);
      const double factor = WhiteCrossingFactor(path.lightXy[i], path.lightXy[j]);
      path.dx[i][j] = path.dx[j][i] = dx;
      path.dy[i][j] = path.dy[j][i] = dy;
      path.dLightness[i][j] = path.dLightness[j][i] = dLightness;
      path.distance[i][j] = path.distance[j][i] = distance;
      path.whiteFactor[i][j] = path.whiteFactor[j][i] = factor;
      path.cost[i][j] = path.cost[j][i] = distance * factor;
    }
  }
}

// The end that the heavier colours are nearer to comes first.
void Turn(std::span<const WeightedRgb> colors, PathOrder& path) {
  const std::vector<double>& toFirst = path.cost[path.found.front()];
  const std::vector<double>& toLast = path.cost[path.found.back()];
  for (size_t i = 0; i < colors.size(); ++i) {
    const double sum = toFirst[i] + toLast[i];
    const double nearFirst = sum > 0 ? toLast[i] / sum : 0.5;
    path.weightNearFirst += colors[i].weight * nearFirst;
    path.weightNearLast += colors[i].weight * (1 - nearFirst);
  }
  path.order = path.found;
  if (path.weightNearLast > path.weightNearFirst) {
    std::reverse(path.order.begin(), path.order.end());
  }
}

// Of equal hues the heavier colour comes first.
std::vector<int> OrderByHue(std::span<const WeightedRgb> colors) {
  std::vector<int> order(colors.size());
  std::iota(order.begin(), order.end(), 0);
  std::vector<std::tuple<double, double>> keys;
  for (const WeightedRgb& color : colors) keys.emplace_back(RgbToHsv(color).h, -color.weight);
  std::stable_sort(order.begin(), order.end(), [&](int a, int b) { return keys[a] < keys[b]; });
  return order;
}

}  // namespace

PathOrder SortPath(std::span<const WeightedRgb> colors, const PathOptions& options) {
  PathOrder path;
  if (colors.size() < 2 || colors.size() > kMostSearched) {
    path.order = OrderByHue(colors);
    return path;
  }
  Measure(colors, options, path);
  Compare(path);
  path.found = ShortestPath(path.cost, options.closeLoop);
  Turn(colors, path);
  return path;
}

Xyz RgbToXyz(const Rgb& color) { return ToXyz(kSrgbToXyz, SrgbDecode(color)); }

double LightnessFromY(double y) {
  constexpr double kLinearEnd = 0.008856451679035631;
  const double f = y > kLinearEnd ? std::cbrt(y) : y / 0.12841854934601665 + 0.13793103448275862;
  return 116 * f - 16;
}

double WhiteCrossingFactor(const Xy& from, const Xy& to) {
  if (std::abs(from.x - to.x) <= kEpsilon && std::abs(from.y - to.y) <= kEpsilon) return 1;
  // 0 for a white, 1 for almost a white, 2 for a colour.
  const auto zone = [](const Xy& point) {
    return Contains(kWhites, point) ? 0 : Contains(kNearWhites, point) ? 1 : 2;
  };
  const int fromZone = zone(from), toZone = zone(to);
  double factor = 1;
  // In or out costs once, in and out again twice.
  if (Crosses(kWhites, from, to)) factor *= (fromZone == 0) != (toZone == 0) ? 1.2 : 1.2 * 1.2;
  if (Crosses(kNearWhites, from, to)) factor *= (fromZone == 2) != (toZone == 2) ? 1.1 : 1.1 * 1.1;
  return factor;
}

}  // namespace hue_palette
