/*
 * Packs points into the fixed-size records of the colour library, calls it and copies its answer
 * into Qt lists. Paths and frames share one way to build the request and one bounds check on what
 * comes back. Without a usable answer the native path throws, the plain path falls back to the
 * application's own, and the frame comes back empty.
 */
#include "picker_path.h"

#include <algorithm>

namespace {

HuePickerPathRequest toRequest(int stopCount, const QList<QPointF>& points, int anchorCount,
                               PickerCurve curve) {
  // Both checks have to come before the copy below, which writes one entry for each point and does
  // not look where the record's list ends.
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
  // Checked before anything is read. A count equal to Size is fine, as the end pointer may lie
  // just past the last record.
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

}  // namespace

PickerPathBinding::PickerPathBinding(ColorLibrary& library)
    : buildPath_(library, {"hue_recovered_build_picker_path"}),
      buildFrame_(library, {"hue_recovered_build_picker_frame"}) {}

PickerPath PickerPathBinding::buildPickerPath(const QList<QPointF>& points) {
  // One point or none makes no line, so the same list serves as inputs, controls and samples.
  if (points.size() < 2) return {points, points, points};
  try {
    // Two to five points get as many anchors, six to eight get five. With nine or more toRequest
    // throws, and the fallback draws through the first three.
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
    // The request holds a bare pointer into these bytes, so they must live until tryCall has
    // returned.
    const QByteArray text = token.value_or(QString()).toUtf8();
    const HuePickerFrameRequest request{.path = toRequest(5, points, 3, PickerCurve::Smooth),
                                        .special = token.has_value(),
                                        .token = token ? text.constData() : nullptr};
    HuePickerFrameResult result{};
    // An empty token is turned away before the library is asked, while no token at all is a valid
    // question.
    if ((token && text.isEmpty()) || !buildFrame_.tryCall(&request, &result)) return {};
    // Each anchor and each gradient stop needs its own sample; a frame with unequal counts is
    // dropped whole.
    if (result.anchor_sample_count != result.path.anchor_count ||
        result.gradient_sample_count != result.path.gradient_count) {
      return {};
    }
    return PickerFrame{toPath(result.path),
                       readList(result.anchor_samples, result.anchor_sample_count, toSample),
                       readList(result.gradient_samples, result.gradient_sample_count, toSample)};
  } catch (const std::exception&) {
    // No points, or more than eight, end here too, since toRequest throws for them.
    return {};
  }
}
