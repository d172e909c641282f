/*
 * Puts the colours of a small palette into an order whose steps cost little, and keeps the figures
 * behind it. SortPath measures each colour, compares them in pairs, lets ShortestPath search the
 * cost matrix and then chooses the direction. Each stage reads what the one before left in the
 * shared PathOrder, so their order is fixed. Palettes too small or too large for the search are
 * sorted by hue instead.
 */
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

// Counts the edges that a ray to the right of the point hits; an odd number means inside. For
// (0.4, 0.39) in kWhites two edges span that height, at x of about 0.475 and 0.360. Only the first
// lies to the right, so the point is inside.
bool Contains(const Octagon& region, const Xy& point) {
  bool inside = false;
  for (size_t i = 0; i < region.size(); ++i) {
    const Xy& a = region[i];
    const Xy& b = region[(i + 1) % region.size()];
    // The same > for both ends keeps the count right when the ray runs through a corner, and it
    // drops level edges before the division.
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

// Two segments cross when each has its ends on different sides of the other. The touch tests add
// an end that just reaches the other segment, and segments that overlap on one line.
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

double LabDistance(const Rgb& a, const Rgb& b) {
  const auto lab = [](const Rgb& color) {
    const Xyz xyz = RgbToXyz(color);
    // Undoes the last step of LightnessFromY, which leaves the f of CIE L*a*b*. X and Z are
    // divided by those of the D65 white, so greys get a* and b* of about 0.
    const auto f = [](double share) { return (LightnessFromY(share) + 16) / 116; };
    const double x = f(xyz.X / 0.95047), y = f(xyz.Y), z = f(xyz.Z / 1.08883);
    return std::array{116 * y - 16, 500 * (x - y), 200 * (y - z)};
  };
  const auto one = lab(a), other = lab(b);
  return std::hypot(one[0] - other[0], one[1] - other[1], one[2] - other[2]);
}

// CIE 1976 u'v', in which equal steps look more alike.
Xy ToUv(const Xy& xy) {
  const double divisor = -2 * xy.x + 12 * xy.y + 3;
  if (std::abs(divisor) <= kEpsilon) return {0, 0};
  return {4 * xy.x / divisor, 9 * xy.y / divisor};
}

// At the default weight, a difference of 10 in L* alone arrives as 0.1 and gives sqrt(0.15 * 0.1 *
// 0.1), about 0.039.
double Distance(const Xy& a, const Xy& b, double dLightness, const PathOptions& options) {
  const bool isUv = options.distance == ColorDistance::kUv;
  const Xy from = isUv ? ToUv(a) : a, to = isUv ? ToUv(b) : b;
  const double dx = from.x - to.x, dy = from.y - to.y;
  return std::sqrt(dx * dx + dy * dy + options.lightnessWeight * dLightness * dLightness);
}

void Compare(std::span<const WeightedRgb> colors, const PathOptions& options, PathOrder& path) {
  const size_t size = path.xy.size();
  const CostMatrix zeros(size, std::vector<double>(size));
  // The matrices must be symmetric, because ShortestPath skips the mirror of a path as equally
  // dear. The loops visit each pair once and write both halves; the diagonal keeps distance 0 and
  // factor 1.
  path.cost = path.distance = path.dx = path.dy = path.dLightness = zeros;
  path.whiteFactor.assign(size, std::vector<double>(size, 1.0));
  for (size_t i = 0; i < size; ++i) {
    for (size_t j = i + 1; j < size; ++j) {
      const double dx = std::abs(path.xy[i].x - path.xy[j].x);
      const double dy = std::abs(path.xy[i].y - path.xy[j].y);
      const double dLightness = std::abs(path.lightness[i] - path.lightness[j]) * 0.01;
      const double distance = options.distance == ColorDistance::kLab
                                  ? LabDistance(colors[i], colors[j])
                                  : Distance(path.xy[i], path.xy[j], dLightness, options);
      const double factor =
          WhiteCrossingFactor(path.lightXy[i], path.lightXy[j], options.whiteFactors);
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
void Turn(std::span<const WeightedRgb> colors, const PathOptions& options, PathOrder& path) {
  const std::vector<double>& toFirst = path.cost[path.found.front()];
  const std::vector<double>& toLast = path.cost[path.found.back()];
  for (size_t place = 0; place < colors.size(); ++place) {
    const int i = path.found[place];
    const double sum = toFirst[i] + toLast[i];
    // By place, three colours count 1, 0.5 and 0 for the first end; a single colour would divide
    // by zero. By likeness, a colour that costs 1 to the first end and 3 to the last counts 3 / 4
    // for the first. One that costs nothing to either is split evenly.
    const double nearFirst = !options.turnsByLikeness
                                 ? 1 - static_cast<double>(place) / (colors.size() - 1)
                             : sum > 0 ? toLast[i] / sum
                                       : 0.5;
    path.weightNearFirst += colors[i].weight * nearFirst;
    path.weightNearLast += colors[i].weight * (1 - nearFirst);
  }
  path.order = path.found;
  // On a tie the path stays as it was found.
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
  // Colours equal in hue and weight keep their order in the palette.
  std::stable_sort(order.begin(), order.end(), [&](int a, int b) { return keys[a] < keys[b]; });
  return order;
}

}  // namespace

PathOrder SortPath(std::span<const WeightedRgb> colors, const PathOptions& options) {
  PathOrder path;
  // Nine colours have 362880 orders, and each further one multiplies that. Turn relies on the
  // lower limit of two.
  if (colors.size() < 2 || colors.size() > options.mostSearched) {
    path.order = OrderByHue(colors);
    return path;
  }
  Measure(colors, options, path);
  Compare(colors, options, path);
  path.found = ShortestPath(path.cost, options.closeLoop);
  Turn(colors, options, path);
  return path;
}

Xyz RgbToXyz(const Rgb& color) { return ToXyz(kSrgbToXyz, SrgbDecode(color)); }

// A cube root above the limit and a straight line below it, which meet there. y = 1 gives 116 - 16
// = 100, and y = 0 gives 16 - 16 = 0.
double LightnessFromY(double y) {
  constexpr double kLinearEnd = 0.008856451679035631;
  const double f = y > kLinearEnd ? std::cbrt(y) : y / 0.12841854934601665 + 0.13793103448275862;
  return 116 * f - 16;
}

// With the default factors, a step from a white to a colour outside both regions pays 1.2 * 1.1 =
// 1.32. One between two such colours, through both regions, pays 1.44 * 1.21, about 1.74.
double WhiteCrossingFactor(const Xy& from, const Xy& to, const std::array<double, 2>& factors) {
  // Equal points that lie on a border would touch it and pay twice for a step of no length.
  if (std::abs(from.x - to.x) <= kEpsilon && std::abs(from.y - to.y) <= kEpsilon) return 1;
  // 0 for a white, 1 for almost a white, 2 for a colour.
  const auto zone = [](const Xy& point) {
    return Contains(kWhites, point) ? 0 : Contains(kNearWhites, point) ? 1 : 2;
  };
  const int fromZone = zone(from), toZone = zone(to);
  double factor = 1;
  // In or out costs once, in and out again twice.
  const auto pay = [&](const Octagon& region, double once, bool isBorder) {
    if (Crosses(region, from, to)) factor *= isBorder ? once : once * once;
  };
  pay(kWhites, factors[0], (fromZone == 0) != (toZone == 0));
  // Zones 0 and 1 both count as inside this border, so the test is for zone 2.
  pay(kNearWhites, factors[1], (fromZone == 2) != (toZone == 2));
  return factor;
}

}  // namespace hue_palette
