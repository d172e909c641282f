/*
 * Looks for places on the standard wheel whose chromaticity and display colour come close to a
 * target, and pushes points on the wheel apart. FindSceneCandidates asks the model for the place
 * of the target colour, and this seed is what Search measures hue and radius from in every score.
 * To the seed it adds a local search, the place of the chromaticity and, if asked for, the best
 * cells of a coarse grid with their refinements. BestOf picks the lowest score from such a list.
 * SpreadApart is independent of the search and changes the caller's points in place.
 */
#include "picker/scene_inverse.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "color/hue.h"
#include "color/plane.h"
#include "color/rgb.h"

namespace hue_recovered {
namespace {

constexpr size_t kMostCandidates = 16;
// Callers may ask for any number of cells; beyond these nothing gets better, only slower.
constexpr int kWidestSearch = 100;
constexpr int kFinestGrid = 512;

double SquaredLength(const Point2d& p) { return p.x * p.x + p.y * p.y; }

// A direction that rounding puts just below a whole turn counts as 0.
PolarPoint HueAndRadius(const Point2d& point) {
  PolarPoint polar = DiscToPolar(point);
  if (polar.turn >= 0.99999) polar.turn = 0.0;
  return polar;
}

// What is no number counts as the worst.
bool ScoresLower(const SceneCandidate& a, const SceneCandidate& b) {
  // NaN compares false with everything, which would break the strict order that partial_sort and
  // min_element need. Here two NaN scores tie, and a number goes before NaN.
  if (std::isnan(b.score)) return !std::isnan(a.score);
  return a.score < b.score;
}

// The wheel's square from -1 to 1, cut into cells.
struct Cells {
  int count;

  int64_t At(double v) const {
    // At v = 1 the product is `count`, one past the last cell, so the upper clamp is needed.
    return std::clamp<int64_t>(std::llround((v + 1.0) * 0.5 * count), 0, count - 1);
  }
  double Center(int64_t cell) const {
    // Of 4 cells, cell 0 has its centre at -0.75 and cell 3 at 0.75. Cells out of range land
    // beyond -1 or 1, where Refine drops them.
    return (static_cast<double>(cell) + 0.5) / count * 2.0 - 1.0;
  }
};

// Scores points against one target. It holds references to the model, the target and the options,
// so these must outlive it.
class Search {
 public:
  Search(const StandardVisualPaletteModel& model, const SceneTarget& target,
         const SceneInverseOptions& options, const Point2d& seed)
      : model_(model), target_(target), options_(options), seed_(HueAndRadius(seed)) {}

  SceneCandidate Evaluate(SceneCandidate::Kind kind, int index, const Point2d& point) const {
    SceneCandidate candidate{kind, index, point, model_.PointToXy(point),
                             model_.PointToDisplayRgb(point)};
    const double dr = candidate.color.red - target_.color.red;
    const double dg = candidate.color.green - target_.color.green;
    const double db = candidate.color.blue - target_.color.blue;
    candidate.color_error = dr * dr + dg * dg + db * db;
    candidate.xy_error = SquaredDistance(candidate.xy, target_.xy);
    const PolarPoint polar = HueAndRadius(point);
    const double hue = SignedTurnDelta(polar.turn, seed_.turn),
                 radius = polar.radius - seed_.radius;
    // Squares with weights, where the colour error has weight 1. A hue 0.1 turns from the seed
    // adds 0.2 * 0.01 = 0.002 by default.
    candidate.score = options_.hue_weight * hue * hue + options_.radius_weight * radius * radius +
                      options_.xy_weight * candidate.xy_error + candidate.color_error;
    return candidate;
  }

  // The best cell around a point, near ones being preferred a little.
  SceneCandidate Refine(SceneCandidate::Kind kind, int index, const Point2d& point) const {
    // A reach of 0 skips the loops, and with them the division by reach * reach; the point itself
    // is then scored.
    const int64_t reach = std::clamp(options_.local_radius, 0, kWidestSearch);
    const Cells cells{std::max(options_.local_resolution, 1)};
    const int64_t column = cells.At(point.x), row = cells.At(point.y);
    std::optional<SceneCandidate> best;
    for (int64_t dy = -reach; dy <= reach && reach > 0; ++dy) {
      for (int64_t dx = -reach; dx <= reach; ++dx) {
        const Point2d center{cells.Center(column + dx), cells.Center(row + dy)};
        const int64_t away = dx * dx + dy * dy;
        if (away > reach * reach || SquaredLength(center) > 1.0) continue;
        SceneCandidate candidate = Evaluate(kind, index, center);
        // The penalty rises to 0.01 at the edge of the reach: with a reach of 14, a cell 7 away
        // adds 0.01 * 49 / 196 = 0.0025. It stays in the returned score, so later comparisons see
        // it too.
        candidate.score += 0.01 * static_cast<double>(away) / static_cast<double>(reach * reach);
        if (!best || candidate.score < best->score) best = candidate;
      }
    }
    return best ? *best : Evaluate(kind, index, point);
  }

  // The best cells of the whole wheel, at most `count`.
  std::vector<SceneCandidate> BestOfGrid(size_t count) const {
    const Cells cells{std::min(options_.grid_size, kFinestGrid)};
    std::vector<SceneCandidate> candidates;
    for (int row = 0; row < cells.count; ++row) {
      for (int column = 0; column < cells.count; ++column) {
        const Point2d center{cells.Center(column), cells.Center(row)};
        if (SquaredLength(center) > 1.0) continue;
        candidates.push_back(Evaluate(SceneCandidate::kGrid, 0, center));
      }
    }
    count = std::min(count, candidates.size());
    std::partial_sort(candidates.begin(), candidates.begin() + static_cast<ptrdiff_t>(count),
                      candidates.end(), ScoresLower);
    candidates.resize(count);
    return candidates;
  }

 private:
  const StandardVisualPaletteModel& model_;
  const SceneTarget& target_;
  const SceneInverseOptions& options_;
  const PolarPoint seed_;
};

// Points get no nearer to the rim than this, so that their pins can be grasped.
constexpr double kOutermost = 0.96;

Point2d KeepOnWheel(const Point2d& point) {
  // Scaling by the length would only pass NaN on, so such a point is replaced by a default one.
  if (!std::isfinite(point.x) || !std::isfinite(point.y)) return {};
  const double length = std::hypot(point.x, point.y);
  if (length <= kOutermost) return point;
  return {point.x / length * kOutermost, point.y / length * kOutermost};
}

// Points at the same place go on a circle around it, so that they can be pushed apart at all.
void SplitCoincident(std::span<Point2d> points, double distance) {
  std::vector<bool> done(points.size(), false);
  for (size_t first = 0; first < points.size(); ++first) {
    if (done[first]) continue;
    // A copy, because the loop that places the group overwrites points[first] while still needing
    // the old place.
    const Point2d center = points[first];
    std::vector<size_t> group;
    for (size_t i = first; i < points.size(); ++i) {
      const Point2d step{points[i].x - center.x, points[i].y - center.y};
      if (SquaredLength(step) > 1e-12) continue;
      done[i] = true;
      group.push_back(i);
    }
    if (group.size() < 2) continue;
    const double count = static_cast<double>(group.size());
    // Neighbours on a circle of n points are 2 * radius * sin(pi / n) apart, so this puts them
    // 1.02 times the distance apart unless the wheel is too small. Two points get a radius of 0.51
    // times the distance.
    const double radius = std::min(0.51 * distance / std::sin(kPi / count), kOutermost);
    const double start = SquaredLength(center) > 1e-12 ? std::atan2(center.y, center.x) : 0.0;
    for (size_t i = 0; i < group.size(); ++i) {
      const double angle = start + 2.0 * kPi * static_cast<double>(i) / count;
      points[group[i]] =
          KeepOnWheel({center.x + radius * std::cos(angle), center.y + radius * std::sin(angle)});
    }
  }
}

}  // namespace

std::vector<SceneCandidate> FindSceneCandidates(const StandardVisualPaletteModel& model,
                                                const SceneTarget& target,
                                                const SceneInverseOptions& options) {
  Point2d seed;
  model.DisplayRgbToPoint(target.color, &seed);
  const Search search(model, target, options, seed);
  // The plain seed stays beside its refinement, since Refine looks at cell centres and may end on
  // one that scores worse.
  std::vector<SceneCandidate> candidates{search.Evaluate(SceneCandidate::kSeed, 0, seed),
                                         search.Refine(SceneCandidate::kRefinedSeed, 0, seed)};
  Point2d from_xy;
  if (model.XyToPoint(target.xy, &from_xy) &&
      SquaredLength({from_xy.x - seed.x, from_xy.y - seed.y}) > 1e-6) {
    candidates.push_back(search.Evaluate(SceneCandidate::kFromXy, 0, from_xy));
  }
  if (options.grid_size > 1 && options.grid_refine_count > 0) {
    const size_t count =
        std::min<size_t>(static_cast<size_t>(options.grid_refine_count), kMostCandidates);
    int index = 0;
    for (SceneCandidate& candidate : search.BestOfGrid(count)) {
      // Each cell adds two candidates, so there is room for seven cells after the 2 or 3 earlier
      // ones.
      if (candidates.size() >= kMostCandidates) break;
      candidate.index = index++;
      candidates.push_back(candidate);
      candidates.push_back(
          search.Refine(SceneCandidate::kRefinedGrid, candidate.index, candidate.point));
    }
  }
  // With 3 earlier candidates, seven cells make 17, and the last refinement is cut off here.
  candidates.resize(std::min(candidates.size(), kMostCandidates));
  return candidates;
}

// The span must not be empty, as its end would be read. Ties go to the earlier candidate, and the
// reference points into the caller's storage.
const SceneCandidate& BestOf(std::span<const SceneCandidate> candidates) {
  return *std::min_element(candidates.begin(), candidates.end(), ScoresLower);
}

void SpreadApart(std::span<Point2d> points, double distance) {
  SplitCoincident(points, distance);
  std::vector<Point2d> pushes(points.size());
  for (int round = 0; round < 24; ++round) {
    std::fill(pushes.begin(), pushes.end(), Point2d{});
    double strongest = 0.0;
    for (size_t a = 0; a < points.size(); ++a) {
      for (size_t b = a + 1; b < points.size(); ++b) {
        // Positions stay fixed while a round gathers its pushes, so no pair sees a point that is
        // half moved.
        const Point2d step{points[a].x - points[b].x, points[a].y - points[b].y};
        double apart = std::sqrt(SquaredLength(step));
        if (!(apart < distance)) continue;
        Point2d direction{step.x / apart, step.y / apart};
        // For points in one place the division above is 0 / 0, so the direction has to be
        // replaced. SplitCoincident handles gaps up to 1e-6, but slightly wider ones still get
        // here.
        if (apart < 1e-5) {  // Any direction will do, but the same one every time.
          const double angle = static_cast<double>((5 * a + b) % 11) * 2.0 * kPi / 11.0;
          direction = {std::cos(angle), std::sin(angle)};
          apart = 0.0;
        }
        // A little less than needed: three points that push each other would swing.
        const double push = (distance - apart) * 0.5 * 0.7;
        // Each point takes 35% of what is missing: at 0.1 apart with 0.2 wanted, both move 0.035
        // and the gap grows to 0.17.
        pushes[a] = {pushes[a].x + push * direction.x, pushes[a].y + push * direction.y};
        pushes[b] = {pushes[b].x - push * direction.x, pushes[b].y - push * direction.y};
        strongest = std::max(strongest, push);
      }
    }
    for (size_t i = 0; i < points.size(); ++i) {
      points[i] = KeepOnWheel({points[i].x + pushes[i].x, points[i].y + pushes[i].y});
    }
    // Below this push no pair lacked more than about 0.0003. On a crowded wheel the limit of 24
    // rounds ends the work instead.
    if (strongest < 1e-4) break;
  }
}

}  // namespace hue_recovered
