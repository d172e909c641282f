/*
 * Finds the point of the wheel that best fits an xy value and a colour together. The mapper only
 * tells what lies under a point, or inverts one of the two, so candidates are sampled and rated by
 * one weighted distance that also counts how far they lie from the expected angle and radius.
 * Candidates come from that expected place, from the mapper's own inverses and from a coarse grid;
 * the expected place and the best grid points are then refined on a finer grid. The coarse grid
 * and finished answers are kept for later searches.
 */
#include "standard_palette_joint_inverse.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <numbers>

#include "color/wheel_hue.h"
#include "hue_cpp_picker_mapper.h"

namespace {

constexpr double kFullTurn = 2 * std::numbers::pi;

// How much each difference weighs.
constexpr double kXyWeight = 0.85;
// Angles count in turns. Being off by 0.1 costs 32 * 0.01 = 0.32 in angle and 0.18 in radius, but
// 0.01 in one colour channel and 0.0085 in x or y, so the expected place outweighs the rest.
constexpr double kHueWeight = 32;
constexpr double kRadiusWeight = 18;

// The wheel is looked over in coarse steps, then in fine ones around the best places.
constexpr int kCoarseGridSize = 72;
// Several seeds, because the lowest coarse distance need not lie next to the best fine one.
constexpr size_t kCoarseSeedCount = 4;
constexpr int kRefineGridSize = 320;
// A fine cell is 2 / 320 = 0.00625 wide, so 32 of them reach 0.2 around a seed. A coarse cell is
// about 0.028 wide, so the search reaches well past the neighbouring coarse samples.
constexpr int kRefineRadiusCells = 32;

// In turns, not radians, like the other angles here until find() needs a sine and cosine.
double angleOfHue(double hue) { return wrapTurn(hue_recovered::DisplayPositionOf(hue) - 0.5); }

// How far from the centre a saturation lies, for the colours that begin at a hue.
struct SaturationRadiusCurve {
  // The hue, 0 to 1, at which this curve holds unmixed; between two such hues radiusOfSaturation
  // blends.
  double hue;
  // x is the saturation and y the radius. x must not fall from one knot to the next, as at() takes
  // the first knot that is not below the saturation.
  std::array<QPointF, 15> knots;  // Those at the end repeat.

  double at(double saturation) const {
    for (size_t j = 1; j < knots.size(); ++j) {
      if (saturation > knots[j].x()) continue;
      const double width = knots[j].x() - knots[j - 1].x();
      // On the plain knots a saturation of 0.24 lies halfway between 0.18 and 0.3, so the radius
      // is halfway between 0.4 and 0.5: 0.45. Repeated knots have no width and would divide by
      // zero.
      const double t = width > 0 ? (saturation - knots[j - 1].x()) / width : 0;
      return std::lerp(knots[j - 1].y(), knots[j].y(), t);
    }
    return 1;
  }
};

// Fills the shorter lists up to the common length of 15 without changing their shape.
constexpr QPointF kEnd{1, 1};
// Steep at the pale end: a saturation of 0.18 already lies at radius 0.4, which gives pale colours
// more room on the wheel.
constexpr std::array<QPointF, 15> kPlainKnots{{{0, 0},
                                               {0.001, 0.03},
                                               {0.008, 0.08},
                                               {0.032, 0.15},
                                               {0.075, 0.25},
                                               {0.18, 0.4},
                                               {0.3, 0.5},
                                               {0.47, 0.6},
                                               {0.65, 0.7},
                                               {0.8, 0.8},
                                               {0.92, 0.88},
                                               {0.985, 0.95},
                                               kEnd,
                                               kEnd,
                                               kEnd}};

// Ordered by hue, from 0 to 1, without two at the same hue, since radiusOfSaturation divides by
// the gap between neighbours. The first and the last share their knots, so the radius does not
// jump where the hue wraps round.
constexpr std::array<SaturationRadiusCurve, 9> kCurves = [] {
  constexpr std::array<QPointF, 15> red{{{0, 0},
                                         {0.001, 0.0471},
                                         {0.008, 0.0962},
                                         {0.032, 0.165},
                                         {0.075, 0.2632},
                                         {0.18, 0.4106},
                                         {0.3, 0.5088},
                                         {0.47, 0.607},
                                         {0.65, 0.7053},
                                         {0.8, 0.8035},
                                         {0.92, 0.8821},
                                         {0.985, 0.9509},
                                         kEnd,
                                         kEnd,
                                         kEnd}};
  constexpr std::array<QPointF, 15> warm{{{0, 0},
                                          {0.001, 0.03},
                                          {0.008, 0.08},
                                          {0.032, 0.15},
                                          {0.075, 0.25},
                                          {0.18, 0.4},
                                          {0.3, 0.5},
                                          {0.47, 0.6},
                                          {0.65, 0.7},
                                          {0.8, 0.8},
                                          {0.82, 0.822},
                                          {0.92, 0.88},
                                          {0.985, 0.95},
                                          kEnd,
                                          kEnd}};
  constexpr std::array<QPointF, 15> pink{{{0, 0},
                                          {0.001, 0.0407},
                                          {0.008, 0.0903},
                                          {0.032, 0.1595},
                                          {0.075, 0.2584},
                                          {0.18, 0.4067},
                                          {0.3, 0.5056},
                                          {0.47, 0.6045},
                                          {0.65, 0.7034},
                                          {0.8, 0.8022},
                                          {0.82, 0.823},
                                          {0.92, 0.8813},
                                          {0.985, 0.9506},
                                          kEnd,
                                          kEnd}};
  constexpr std::array<QPointF, 15> magenta{{{0, 0},
                                             {0.001, 0.03},
                                             {0.008, 0.08},
                                             {0.032, 0.15},
                                             {0.075, 0.25},
                                             {0.18, 0.4},
                                             {0.3, 0.5},
                                             {0.42, 0.56},
                                             {0.55, 0.61},
                                             {0.7, 0.73},
                                             {0.82, 0.82},
                                             {0.92, 0.89},
                                             kEnd,
                                             kEnd,
                                             kEnd}};
  return std::array<SaturationRadiusCurve, 9>{{{0, red},
                                               {0.08, warm},
                                               {0.16, kPlainKnots},  // Yellow to green.
                                               {0.32, kPlainKnots},  // Green.
                                               {0.5, kPlainKnots},   // Cyan.
                                               {0.68, kPlainKnots},  // Blue.
                                               {0.88, pink},
                                               {0.97, magenta},
                                               {1, red}}};
}();

double radiusOfSaturation(double hue, double saturation) {
  size_t next = 1;
  while (next + 1 < kCurves.size() && hue > kCurves[next].hue) ++next;
  const SaturationRadiusCurve& from = kCurves[next - 1];
  const SaturationRadiusCurve& to = kCurves[next];
  // Hue 0.12 lies halfway between the curves at 0.08 and 0.16. For a saturation of 0.82 these give
  // 0.822 and about 0.813, which makes a radius of about 0.818.
  const double t = (hue - from.hue) / (to.hue - from.hue);
  return std::clamp(std::lerp(from.at(saturation), to.at(saturation), t), 0.0, 1.0);
}

double squared(double value) { return value * value; }

// The inverse of the polar seed in find(): the angle in turns and the radius, held to 1 for points
// beyond the rim.
TargetPolar polarOf(QPointF point) {
  return {wrapTurn(std::atan2(point.y(), point.x()) / kFullTurn),
          std::clamp(std::hypot(point.x(), point.y()), 0.0, 1.0)};
}

// Enough for comparing with a limit, and it saves the square root; limits must be squared as well.
double squaredLength(QPointF point) { return QPointF::dotProduct(point, point); }

// The middle of a cell of a grid over the wheel.
QPointF cellCentre(int column, int row, int gridSize) {
  // Maps cells to -1..1 on both axes. In the coarse grid column 0 lies at about -0.986 and column
  // 36 at about 0.014, so no cell centre falls exactly on the middle of the wheel.
  return {(column + 0.5) / gridSize * 2 - 1, (row + 0.5) / gridSize * 2 - 1};
}

}  // namespace

TargetPolar standardPaletteTargetPolar(const QColor& color) {
  // Qt reports the hue of a grey as -1. Taking 0 instead does no harm, as its saturation of 0 puts
  // it at radius 0, where the angle makes no difference to the place.
  const double hue = std::max(0.0, double(color.hsvHueF()));  // Greys have none.
  // Subtracting from 1 turns the direction round: an angle of 0.25 becomes 0.75.
  return {wrapTurn(1 - angleOfHue(hue)), radiusOfSaturation(hue, color.hsvSaturationF())};
}

struct StandardPaletteJointInverse::Target {
  RgbColor rgb;
  XyPoint xy;
  TargetPolar polar;

  // A sum of weighted squares without a root, since distances are only compared with each other.
  // The angle goes the short way round, so that 0.99 and 0.01 count as close.
  double distanceTo(const Sample& sample) const {
    const TargetPolar place = polarOf(sample.point);
    return kXyWeight * (squared(sample.xy.x - xy.x) + squared(sample.xy.y - xy.y)) +
           squared(sample.rgb.red - rgb.red) + squared(sample.rgb.green - rgb.green) +
           squared(sample.rgb.blue - rgb.blue) +
           kRadiusWeight * squared(place.radius - polar.radius) +
           kHueWeight * squared(shortestHueDelta(place.angle - polar.angle));
  }
};

QPointF StandardPaletteJointInverse::search(XyPoint xy, const QColor& color) {
  // The colour enters the key with 8 bits for each channel and without its alpha, while x and y
  // must match exactly. Colours that differ by less share the answer found first.
  const std::tuple key(color.rgb(), xy.x, xy.y);
  const auto known = answers_.find(key);
  if (known != answers_.end()) return known->second;
  // The right side is evaluated first, so if find() throws, no empty answer is left behind in the
  // map.
  return answers_[key] = find(xy, color);
}

QPointF StandardPaletteJointInverse::find(XyPoint xy, const QColor& color) {
  const Target target{RgbColor::of(color), xy, standardPaletteTargetPolar(color)};
  const double angle = target.polar.angle * kFullTurn;
  // Where the colour should lie by hue and saturation alone: an angle of 0.25 and a radius of 0.5
  // give (0, 0.5).
  const QPointF polarSeed = QPointF(std::cos(angle), std::sin(angle)) * target.polar.radius;

  QPointF best = polarSeed;
  double shortest = std::numeric_limits<double>::infinity();
  const auto consider = [&](const Sample& sample) {
    const double distance = target.distanceTo(sample);
    // Strictly shorter, so among equals the candidate considered first stays, and the order of the
    // calls below matters.
    if (distance < shortest) shortest = distance, best = sample.point;
  };
  consider(sampleAt(polarSeed));
  // Rated again here, because refine() adds a small charge for the way from its seed, which must
  // not count when results of different seeds compete.
  consider(sampleAt(refine(polarSeed, target)));
  for (const QPointF seed :
       {mapper_.pickerXyToDisplayPoint(xy), mapper_.pickerDisplayColorToPoint(color)}) {
    // Less than 0.001 away from the polar seed, a point is as good as rated already.
    if (squaredLength(seed - polarSeed) > 1e-6) consider(sampleAt(seed));
  }

  // The pointers lead into coarseGrid_, which is filled once and not changed afterwards, so they
  // stay valid through the search.
  std::vector<std::pair<double, const Sample*>> coarse;
  for (const Sample& sample : coarseGrid()) coarse.emplace_back(target.distanceTo(sample), &sample);
  const auto end = coarse.begin() + std::min(kCoarseSeedCount, coarse.size());
  // Only the best four need to be in order. Equal distances are decided by the pointer, which
  // means by the earlier cell, so the choice is repeatable.
  std::partial_sort(coarse.begin(), end, coarse.end());
  for (auto seed = coarse.begin(); seed != end; ++seed) {
    // The coarse point is no cell centre of the fine grid, so refine() would not rate it and it
    // has to be considered itself.
    consider(*seed->second);
    consider(sampleAt(refine(seed->second->point, target)));
  }
  return best;
}

// Two calls to the mapper for each point, which is what makes a search costly: refining one seed
// well inside the wheel rates about 3,200 points.
StandardPaletteJointInverse::Sample StandardPaletteJointInverse::sampleAt(QPointF point) const {
  return {point, RgbColor::of(mapper_.pickerDisplayPointToDisplayColor(point)),
          mapper_.pickerDisplayPointToXy(point)};
}

const std::vector<StandardPaletteJointInverse::Sample>& StandardPaletteJointInverse::coarseGrid() {
  if (!coarseGrid_.empty()) return coarseGrid_;
  // Filled apart and moved over when complete. If the mapper throws halfway, coarseGrid_ stays
  // empty and the next call starts again instead of taking half a grid for a whole one.
  std::vector<Sample> samples;
  for (int row = 0; row < kCoarseGridSize; ++row) {
    for (int column = 0; column < kCoarseGridSize; ++column) {
      const QPointF point = cellCentre(column, row, kCoarseGridSize);
      // Leaves out the corners of the square, which lie outside the wheel; about 4,070 of the
      // 5,184 cells remain.
      if (squaredLength(point) <= 1) samples.push_back(sampleAt(point));
    }
  }
  return coarseGrid_ = std::move(samples);
}

QPointF StandardPaletteJointInverse::refine(QPointF seed, const Target& target) const {
  const auto cellOf = [](double coordinate) {
    // A coordinate of 0 gives cell 160. At the rim, 1 would give 320, one past the last cell, so
    // it is held to 319.
    return std::clamp(int(std::lround((coordinate + 1) / 2 * kRefineGridSize)), 0,
                      kRefineGridSize - 1);
  };
  const int seedColumn = cellOf(seed.x());
  const int seedRow = cellOf(seed.y());
  constexpr int reach = kRefineRadiusCells;
  // Stays the answer if no cell qualifies.
  QPointF best = seed;
  double shortest = std::numeric_limits<double>::infinity();
  for (int row = std::max(0, seedRow - reach);
       row <= std::min(kRefineGridSize - 1, seedRow + reach); ++row) {
    for (int column = std::max(0, seedColumn - reach);
         column <= std::min(kRefineGridSize - 1, seedColumn + reach); ++column) {
      // The squared distance from the seed, in cells. It cuts the square window down to a disc,
      // and it sets the charge added below: 0.01 at the edge of the disc, 0.0025 halfway there.
      const double cells = squared(column - seedColumn) + squared(row - seedRow);
      const QPointF point = cellCentre(column, row, kRefineGridSize);
      if (cells > reach * reach || squaredLength(point) > 1) continue;
      // Of two that are equally good, the nearer one.
      const double distance = target.distanceTo(sampleAt(point)) + 0.01 * cells / (reach * reach);
      if (distance < shortest) shortest = distance, best = point;
    }
  }
  return best;
}
