/*
 * Turns picked points into a gradient path in three steps: the picks are brought to two to five
 * anchors, stops are spread among the anchors, and a curve is drawn from the stops.
 * PickerPathRuntime runs the steps in this order and hands the result of one to the next.
 * Underneath lie a few interpolations that mix a straight line with an arc in polar coordinates,
 * weighted by how alike the radii of both ends are. Nothing is kept between calls.
 */
#include "picker/picker_path.h"

#include <algorithm>
#include <cmath>

#include "color/hue.h"
#include "color/natural_spline.h"
#include "color/rgb.h"
#include "picker/color_wheel.h"

namespace hue_recovered {
namespace {

// White pins come back from a light a little beside the centre, with a direction that means
// nothing.
constexpr double kCenterRadius = 0.02;

Point2d Mix(const Point2d& from, const Point2d& to, double t) {
  return {from.x + (to.x - from.x) * t, from.y + (to.y - from.y) * t};
}

double Distance(const Point2d& a, const Point2d& b) { return std::hypot(b.x - a.x, b.y - a.y); }

// 1 for equal radii, 0 when one point lies in the centre.
double RadiusRatio(const PolarPoint& a, const PolarPoint& b) {
  // Two points in the centre would give 0/0; answering 0 makes the blend between them straight.
  // Radii of 0.4 and 0.8 give 0.5.
  const double larger = std::max(a.radius, b.radius);
  return larger <= 0.0 ? 0.0 : std::min(a.radius, b.radius) / larger;
}

// A weight of 0 gives the straight line and 1 the arc. Both are taken at the same `t`, so the
// weight doesn't move the two ends.
Point2d BlendToArc(const Point2d& from, const Point2d& to, double t, double arc_weight) {
  return Mix(Mix(from, to, t), PolarLerp(from, to, t), arc_weight);
}

// Lengths from the first point to each point.
std::vector<double> LengthsTo(const Path& points) {
  // The first entry is 0 and the last is the whole length. An empty path gives an empty list, so
  // callers that read the last entry need at least one point.
  std::vector<double> lengths(points.size(), 0.0);
  for (size_t i = 1; i < points.size(); ++i) {
    lengths[i] = lengths[i - 1] + Distance(points[i - 1], points[i]);
  }
  return lengths;
}

// Never below 2, which ChooseAnchors relies on when it divides by count - 1.
int AnchorCount(const GradientPathConfig& config) {
  return config.anchor_count >= 2 && config.anchor_count <= 5 ? config.anchor_count : 3;
}

// `pickers` must not be empty, or size() - 1 would wrap round; both callers check this first.
Path ChooseAnchors(const Path& pickers, size_t count) {
  if (pickers.size() == count) return pickers;
  Path anchors;
  for (size_t i = 0; i < count; ++i) {
    // Integer division spreads the picks and keeps the first and the last. Seven pickers for three
    // anchors give indices 0, 3 and 6; two pickers for three anchors give 0, 0 and 1, so the first
    // is used twice.
    anchors.push_back(pickers[i * (pickers.size() - 1) / (count - 1)]);
  }
  return anchors;
}

// How many stops the gradient gets, anchors included.
size_t StopCount(const Path& anchors, const GradientPathConfig& config) {
  const double target = config.target_count;
  const double anchor_count = static_cast<double>(anchors.size());
  double count = std::max(target, anchor_count);
  if (config.adaptive) {
    const std::vector<double> lengths = LengthsTo(anchors);
    double longest = 0.0;
    for (size_t i = 1; i < lengths.size(); ++i) {
      longest = std::max(longest, lengths[i] - lengths[i - 1]);
    }
    double wanted = target;
    if (config.distribution == 0) {
      // Every segment gets what the longest one needs. Three anchors, a longest segment of 1.5 and
      // a density of 2 give 3 + 2 * 3 = 9 stops.
      wanted = anchor_count + (anchor_count - 1) * std::trunc(longest * config.sample_density);
    } else if (config.distribution == 1 || config.distribution == 2) {
      wanted = std::trunc(lengths.back() * config.sample_density) + 3;
    }
    // The target is a ceiling here, even below the number of anchors; BuildGradient then adds no
    // stops and keeps the anchors as they are.
    count = std::min(target, std::max({anchor_count, 3.0, wanted}));
  }
  // A negative target ends as 0, since converting a negative double to size_t is undefined.
  return static_cast<size_t>(std::max(count, 0.0));
}

Path ResampleEvenly(const Path& anchors, size_t count) {
  // Past this line `count` is at least 3, so the division by count - 1 is sound. Of the anchors,
  // only the two ends are sure to be among the new stops.
  if (anchors.size() < 2 || anchors.size() >= count) return anchors;
  const std::vector<double> lengths = LengthsTo(anchors);
  // Anchors that all lie on one spot shrink to a single stop. The negated test also catches a
  // length of NaN.
  if (!(lengths.back() > 0.0)) return {anchors.front()};
  Path stops;
  size_t segment = 0;
  for (size_t k = 0; k < count; ++k) {
    // With anchors at lengths 0, 1 and 3 and a count of 4, stops fall at 0, 1, 2 and 3; the one at
    // 2 lies in the second segment with t = 0.5. `segment` only moves forward and halts at the
    // last one, so segment + 1 stays a valid index.
    const double length = static_cast<double>(k) / static_cast<double>(count - 1) * lengths.back();
    while (segment + 2 < anchors.size() && lengths[segment + 1] < length) ++segment;
    const double segment_length = lengths[segment + 1] - lengths[segment];
    const double t = segment_length > 0.0 ? (length - lengths[segment]) / segment_length : 0.0;
    stops.push_back(BlendLerp(anchors[segment], anchors[segment + 1], std::min(t, 1.0)));
  }
  return stops;
}

// Each segment gets the same; the rest goes to the first ones, the very first being served twice.
std::vector<size_t> SpreadEvenly(size_t segments, size_t stops) {
  // Needs at least one segment. Seven stops on four segments start as 1, 1, 1, 1 with a rest of 3;
  // the first segment takes two of these and the second one, giving 3, 2, 1, 1.
  std::vector<size_t> counts(segments, stops / segments);
  size_t rest = stops % segments;
  for (size_t i = 0; rest > 0; ++i) {
    ++counts[i];
    if (--rest == 0) break;
    ++counts[0];
    --rest;
  }
  return counts;
}

// Each stop goes where the stops are farthest apart.
std::vector<size_t> SpreadByLength(const Path& anchors, size_t stops) {
  const std::vector<double> lengths = LengthsTo(anchors);
  std::vector<size_t> counts(anchors.size() - 1, 0);
  // The distance left between stops in a segment that already holds counts[i] of them. Segments of
  // length 3 and 1 with three stops show gaps of 3, 1.5 and 1 in the first; the last is a tie,
  // which goes to the earlier segment, so the counts are 3 and 0.
  const auto gap = [&](size_t i) {
    return (lengths[i + 1] - lengths[i]) / static_cast<double>(counts[i] + 1);
  };
  for (; stops > 0; --stops) {
    size_t widest = 0;
    for (size_t i = 1; i < counts.size(); ++i) {
      if (gap(i) > gap(widest)) widest = i;
    }
    ++counts[widest];
  }
  return counts;
}

// Keeps each anchor and expects one count for each pair of neighbours. A lone stop gets the bowed
// midpoint, while two or more sit at equal steps, two of them at 1/3 and 2/3.
Path InsertStops(const Path& anchors, const std::vector<size_t>& counts) {
  Path stops;
  for (size_t i = 0; i < counts.size(); ++i) {
    const Point2d &from = anchors[i], &to = anchors[i + 1];
    stops.push_back(from);
    if (counts[i] == 1) {
      stops.push_back(CurvedMidpoint(from, to));
      continue;
    }
    for (size_t k = 1; k <= counts[i]; ++k) {
      stops.push_back(
          BlendLerp(from, to, static_cast<double>(k) / static_cast<double>(counts[i] + 1)));
    }
  }
  stops.push_back(anchors.back());
  return stops;
}

using Interpolation = Point2d (*)(const Point2d&, const Point2d&, double);

Path SampleSegments(const Path& points, size_t samples, Interpolation between) {
  if (points.size() < 2) return points;
  Path curve{points.front()};
  for (size_t i = 0; i + 1 < points.size(); ++i) {
    // Starts at 1 because the start of a segment is already there as the end of the one before.
    // Five stops with 20 samples give 81 points.
    for (size_t k = 1; k <= samples; ++k) {
      curve.push_back(
          between(points[i], points[i + 1], static_cast<double>(k) / static_cast<double>(samples)));
    }
  }
  return curve;
}

// Calls `at` for evenly spread parameters between the two ends.
template <typename Curve>
Path SampleCurve(const Path& points, size_t samples, Curve at) {
  // Callers make sure that `points` isn't empty. The two ends are copied and not computed, so the
  // curve meets them exactly.
  const size_t steps = (points.size() - 1) * samples;
  Path curve{points.front()};
  for (size_t k = 1; k < steps; ++k) {
    curve.push_back(at(static_cast<double>(k) / static_cast<double>(steps)));
  }
  curve.push_back(points.back());
  return curve;
}

// All stops are corners of one single curve, which in general touches only the first and the last
// of them.
Path SampleBezier(const Path& points, size_t samples) {
  if (points.size() < 2) return points;
  return SampleCurve(points, samples, [&](double t) {
    Path corners = points;  // De Casteljau: cut each side at t until one point is left.
    for (size_t left = corners.size() - 1; left > 0; --left) {
      for (size_t i = 0; i < left; ++i) corners[i] = Mix(corners[i], corners[i + 1], t);
    }
    return corners.front();
  });
}

Path SampleSpline(const Path& points, size_t samples) {
  if (points.size() < 3) return points;
  // A point near each end keeps the curve from swinging out there.
  Path extended = points;
  // A, B, C becomes A, a tenth of the way to B, B, a tenth of the way back from C, C. Both new
  // points are computed from `points`, so the first insertion doesn't shift the indices of the
  // second.
  extended.insert(extended.begin() + 1, BlendLerp(points[0], points[1], 0.1));
  extended.insert(extended.end() - 1,
                  BlendLerp(points[points.size() - 1], points[points.size() - 2], 0.1));
  const double length = LengthsTo(extended).back();
  if (!(length >= 1e-6)) return points;
  std::vector<double> knots{0.0};
  for (size_t i = 1; i < extended.size(); ++i) {
    // Knots advance by each step's share of the whole length. Points that coincide would give
    // equal knots, and a spline divides by the distance between knots, so they are set 0.001
    // apart.
    const double step = Distance(extended[i - 1], extended[i]) / length;
    knots.push_back(knots.back() + (step < 1e-6 ? step + 0.001 : step));
  }
  const NaturalSpline spline(std::move(knots), std::move(extended));
  return SampleCurve(points, samples, [&](double t) { return spline.At(t); });
}

}  // namespace

Point2d PolarLerp(const Point2d& from, const Point2d& to, double t) {
  const PolarPoint a = DiscToPolar(from), b = DiscToPolar(to);
  return PolarToDisc({LerpTurn(a.turn, b.turn, t), a.radius + (b.radius - a.radius) * t});
}

Point2d BlendLerp(const Point2d& from, const Point2d& to, double t) {
  return BlendToArc(from, to, t, RadiusRatio(DiscToPolar(from), DiscToPolar(to)));
}

Point2d GapFadedBlendLerp(const Point2d& from, const Point2d& to, double t) {
  const PolarPoint a = DiscToPolar(from), b = DiscToPolar(to);
  const double gap = std::fabs(SignedTurnDelta(a.turn, b.turn));
  // Full weight up to a gap of 0.45 turns, half at 0.475 and none at 0.5. Between opposite points
  // neither way round is shorter, and a tiny move would otherwise throw the arc to the other side.
  return BlendToArc(from, to, t, RadiusRatio(a, b) * Clamp01((0.5 - gap) / 0.05));
}

Point2d CurvedMidpoint(const Point2d& from, const Point2d& to) {
  PolarPoint a = DiscToPolar(from), b = DiscToPolar(to);
  // The centre has no direction of its own, and the way from it is straight.
  if (a.radius <= kCenterRadius) a.turn = b.turn;
  if (b.radius <= kCenterRadius) b.turn = a.turn;

  const double mean = (a.radius + b.radius) / 2.0;
  const double ratio = RadiusRatio(a, b);
  const double gap = std::fabs(SignedTurnDelta(a.turn, b.turn));
  const double blended = DiscToPolar(BlendLerp(from, to, 0.5)).radius;
  // Grows with the gap from 0.06 to 0.22 turns and with the mean radius from 0.45 to 0.8. A gap of
  // 0.14 at a mean of 0.8 with equal radii gives 0.5 * 1 * 0.8 = 0.4.
  const double strength =
      Clamp01((gap - 0.06) / 0.16) * Clamp01((mean - 0.45) / 0.35) * (0.8 + 0.2 * (1.0 - ratio));
  const double bowed = mean - ((1.0 - ratio) * 0.018 + 0.003 + (1.0 - strength) * 0.006);
  // The maximum lets the bow push the point outwards but never inside the plain blend. At strength
  // 0 the radius is that of the blend alone.
  const double radius = std::max(bowed, blended) * strength + blended * (1.0 - strength);
  return PolarToDisc({LerpTurn(a.turn, b.turn, 0.5), radius});
}

// `out` must be a different vector from `pickers`, as it is cleared before they are read. Anchors
// that already have the right number, as PickerPathRuntime passes them, are taken unchanged.
Status GradientPathBuilder::BuildGradient(const Path& pickers, const GradientPathConfig& config,
                                          Path* out) const {
  if (out == nullptr) return Status::Failed("gradient_points is null");
  out->clear();
  if (pickers.empty()) return Status::Failed("pickers is empty");
  const Path anchors = ChooseAnchors(pickers, static_cast<size_t>(AnchorCount(config)));
  const size_t count = StopCount(anchors, config);
  if (config.distribution == 2) {
    *out = ResampleEvenly(anchors, count);
    return Status::Ok();
  }
  const size_t extra = count > anchors.size() ? count - anchors.size() : 0;
  *out = InsertStops(anchors, config.distribution == 1 ? SpreadByLength(anchors, extra)
                                                       : SpreadEvenly(anchors.size() - 1, extra));
  return Status::Ok();
}

Status CurveBuilder::BuildCurve(const Path& points, const GradientPathConfig& config,
                                Path* out) const {
  if (out == nullptr) return Status::Failed("curve_points is null");
  // A density of 1 gives trunc(21.5) = 21 and so 20 samples for each segment. Zero, negative and
  // NaN fall back to 1, which leaves just the ends of the segments.
  const double density = std::trunc(config.curve_density * 21.0 + 0.5);
  const size_t samples = density > 2.0 ? static_cast<size_t>(density) - 1 : 1;
  switch (config.curve_type) {
    case 1:
      *out = SampleSegments(points, samples, PolarLerp);
      break;
    case 2:
      *out = SampleSegments(points, samples, BlendLerp);
      break;
    case 3:
      *out = SampleSegments(points, samples, GapFadedBlendLerp);
      break;
    case 4:
      *out = SampleBezier(points, samples);
      break;
    // Only exactly three stops are bent into a Bézier curve here; with another number the stops
    // come back as they are.
    case 5:
    case 6:
      *out = points.size() == 3 ? SampleBezier(points, samples) : points;
      break;
    case 7:
      *out = SampleSpline(points, samples);
      break;
    default:
      *out = points;
  }
  return Status::Ok();
}

Status PickerPathRuntime::BuildFromPickers(const Path& pickers, const GradientPathConfig& config,
                                           PickerPathResult* out) const {
  if (out == nullptr) return Status::Failed("out is null");
  *out = {};
  if (pickers.empty()) return Status::Failed("input_pickers is empty");
  // Stored in the result first and then used as input, so the anchors shown are the very ones the
  // gradient was built from.
  out->anchor_points = ChooseAnchors(pickers, static_cast<size_t>(AnchorCount(config)));
  const Status status =
      gradient_builder_.BuildGradient(out->anchor_points, config, &out->gradient_points);
  if (!status.ok()) return status;
  return curve_builder_.BuildCurve(out->gradient_points, config, &out->curve_points);
}

}  // namespace hue_recovered
