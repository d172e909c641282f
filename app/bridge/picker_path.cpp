#include "picker_path.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

namespace {

HuePickerPathRequest toRequest(int stopCount, const QList<QPointF>& points, int anchorCount,
                               PickerCurve curve) {
  if (points.isEmpty()) throw std::invalid_argument("inputPickers is empty");
  if (points.size() > 8) throw std::invalid_argument("inputPickers exceeds native capacity");
  HuePickerPathRequest request{.anchor_count = anchorCount,
                               .target_count = stopCount,
                               .curve_type = curve == PickerCurve::Smooth ? 7 : 0,
                               .curve_density = 1,
                               .sample_density = 75.0 / 37,
                               .point_count = int32_t(points.size())};
  std::ranges::transform(points, request.points, [](QPointF point) {
    return HuePoint{point.x(), point.y()};
  });
  return request;
}

// The library may be another build than ours, so its counts are not trusted.
template <typename Record, size_t Size, typename Read>
auto readList(const Record (&records)[Size], int32_t count, Read read) {
  if (count < 0 || size_t(count) > Size) throw std::out_of_range("A path is longer than its list");
  QList<decltype(read(*records))> list;
  std::transform(records, records + count, std::back_inserter(list), read);
  return list;
}

PickerPath toPath(const HuePickerPathResult& result) {
  const auto toPoint = [](const HuePoint& point) { return QPointF(point.x, point.y); };
  return {readList(result.anchor_points, result.anchor_count, toPoint),
          readList(result.gradient_points, result.gradient_count, toPoint),
          readList(result.curve_points, result.curve_count, toPoint)};
}

PickerFrameSample toSample(const HuePickerFrameSample& sample) {
  return {{sample.point.x, sample.point.y},
          toColor({sample.red, sample.green, sample.blue}),
          {sample.xy.x, sample.xy.y}};
}

double lengthOf(QPointF point) { return std::hypot(point.x(), point.y()); }

// Round the wheel between two points near the rim, straight where one of them has no direction.
QPointF lerpPointPolarBlend(QPointF from, QPointF to, double t) {
  const QPointF straight = from + (to - from) * t;
  const double fromRadius = lengthOf(from);
  const double toRadius = lengthOf(to);
  const double larger = std::max(fromRadius, toRadius);
  if (larger <= 1e-6) return straight;
  constexpr double fullTurn = 2 * std::numbers::pi;
  const double start = std::atan2(from.y(), from.x());
  double way = std::remainder(std::atan2(to.y(), to.x()) - start, fullTurn);
  if (way >= std::numbers::pi) way -= fullTurn;  // Opposite points meet on the same side always.
  const double angle = start + way * t;
  const double radius = std::lerp(fromRadius, toRadius, t);
  const QPointF round(radius * std::cos(angle), radius * std::sin(angle));
  return straight + (round - straight) * (std::min(fromRadius, toRadius) / larger);
}

// A smooth curve through values at rising places, straight at both ends.
class NaturalCubicSpline {
 public:
  NaturalCubicSpline(const std::vector<double>& places, std::vector<double> values)
      : places_(places), values_(std::move(values)), bends_(values_.size(), 0) {
    // The second derivatives solve a tridiagonal system: eliminated forwards, then put in
    // backwards.
    std::vector<double> above(bends_.size(), 0);
    for (size_t i = 1; i + 1 < bends_.size(); ++i) {
      const double before = places_[i] - places_[i - 1];
      const double after = places_[i + 1] - places_[i];
      const double turn =
          (values_[i + 1] - values_[i]) / after - (values_[i] - values_[i - 1]) / before;
      const double pivot = 2 * (before + after) - before * above[i - 1];
      above[i] = after / pivot;
      bends_[i] = (6 * turn - before * bends_[i - 1]) / pivot;
    }
    for (size_t i = bends_.size() - 1; i-- > 1;) bends_[i] -= above[i] * bends_[i + 1];
  }

  double at(double place) const {
    if (place <= places_.front()) return values_.front();
    if (place >= places_.back()) return values_.back();
    const size_t next = size_t(std::ranges::lower_bound(places_, place) - places_.begin());
    const size_t last = next - 1;
    const double width = places_[next] - places_[last];
    const double a = (places_[next] - place) / width;
    const double b = 1 - a;
    return a * values_[last] + b * values_[next] +
           ((a * a * a - a) * bends_[last] + (b * b * b - b) * bends_[next]) * width * width / 6;
  }

 private:
  const std::vector<double>& places_;
  const std::vector<double> values_;
  std::vector<double> bends_;
};

QList<QPointF> stopsBetween(const QList<QPointF>& points) {
  const auto between = [&](int first, double t) {
    return lerpPointPolarBlend(points[first], points[first + 1], t);
  };
  if (points.size() == 2) {
    return {points[0], between(0, 0.25), between(0, 0.5), between(0, 0.75), points[1]};
  }
  return {points[0], between(0, 0.5), points[1], between(1, 0.5), points[2]};
}

QList<QPointF> curveThrough(const QList<QPointF>& stops) {
  // A knot near either end makes the curve leave it towards its neighbour.
  QList<QPointF> knots = stops;
  knots.insert(1, lerpPointPolarBlend(stops[0], stops[1], 0.1));
  knots.insert(knots.size() - 1, lerpPointPolarBlend(stops.last(), stops[stops.size() - 2], 0.1));

  double total = 0;
  for (int i = 1; i < knots.size(); ++i) total += lengthOf(knots[i] - knots[i - 1]);
  if (total < 1e-6) return stops;
  std::vector<double> places, xs, ys;
  for (int i = 0; i < knots.size(); ++i) {
    double step = i == 0 ? 0 : lengthOf(knots[i] - knots[i - 1]) / total;
    if (i > 0 && step < 1e-6) step += 0.001;  // Two knots in one place.
    places.push_back(i == 0 ? 0 : places.back() + step);
    xs.push_back(knots[i].x());
    ys.push_back(knots[i].y());
  }
  const NaturalCubicSpline x(places, std::move(xs));
  const NaturalCubicSpline y(places, std::move(ys));
  const int steps = 20 * (int(stops.size()) - 1);
  QList<QPointF> curve;
  for (int i = 0; i <= steps; ++i) {
    const double place = double(i) / steps;
    curve.append({x.at(place), y.at(place)});
  }
  return curve;
}

}  // namespace

PickerPathBinding::PickerPathBinding(ColorLibrary& library)
    : buildPath_(library, {"hue_recovered_build_picker_path"}),
      buildFrame_(library, {"hue_recovered_build_picker_frame"}) {}

PickerPath PickerPathBinding::buildPickerPath(const QList<QPointF>& points) {
  if (points.size() < 2) return {points, points, points};
  try {
    return buildNativePickerPath(5, points, std::min(int(points.size()), 5));
  } catch (const std::exception&) {
    return buildPickerPathFallback(points);
  }
}

PickerPath PickerPathBinding::buildNativePickerPath(int stopCount, const QList<QPointF>& points,
                                                    int anchorCount, PickerCurve curve) {
  const HuePickerPathRequest request = toRequest(stopCount, points, anchorCount, curve);
  HuePickerPathResult result{};
  buildPath_.call(&request, &result);
  return toPath(result);
}

std::optional<PickerFrame> PickerPathBinding::pickerFrame(const QList<QPointF>& points,
                                                          const std::optional<QString>& token) {
  try {
    const QByteArray text = token.value_or(QString()).toUtf8();
    const HuePickerFrameRequest request{.path = toRequest(5, points, 3, PickerCurve::Smooth),
                                        .special = token.has_value(),
                                        .token = token ? text.constData() : nullptr};
    HuePickerFrameResult result{};
    if ((token && text.isEmpty()) || !buildFrame_.tryCall(&request, &result)) return {};
    if (result.anchor_sample_count != result.path.anchor_count ||
        result.gradient_sample_count != result.path.gradient_count) {
      return {};
    }
    return PickerFrame{toPath(result.path),
                       readList(result.anchor_samples, result.anchor_sample_count, toSample),
                       readList(result.gradient_samples, result.gradient_sample_count, toSample)};
  } catch (const std::exception&) {
    return {};
  }
}

PickerPath buildPickerPathFallback(const QList<QPointF>& points) {
  if (points.isEmpty()) return {};
  if (points.size() == 1) return {points, QList<QPointF>(5, points.first()), points};
  const QList<QPointF> stops = stopsBetween(points);
  return {points, stops, curveThrough(stops)};
}
