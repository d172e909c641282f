/*
 * Builds a path from picker points for callers in C and, for a frame, also the colour and
 * chromaticity along it. Both entry points go through BuildPath, which checks the points and
 * copies the result into the caller's record. The frame then samples the points from that record,
 * so the path has to succeed first. Its colours come from the session of a token or from the
 * standard wheel. A result of 0 means success.
 */
#include <algorithm>
#include <cmath>

#include "color/chromaticity.h"
#include "color/guarded.h"
#include "picker/c_records.h"
#include "picker/picker_path.h"
#include "picker/special_session.h"
#include "picker/standard_palette.h"
#include "tintmill.h"

using namespace hue_recovered;

namespace {

// More than the record has room for fails anyway, so nobody has to wait for a million points.
GradientPathConfig ConfigOf(const HuePickerPathRequest& request) {
  GradientPathConfig config;
  config.anchor_count = request.anchor_count;
  // Only the upper end is capped, here and for the curve density; smaller and negative values go
  // on unchanged.
  config.target_count = std::min(request.target_count, 33);
  config.distribution = request.distribution;
  config.curve_type = request.curve_type;
  config.curve_density = std::min(request.curve_density, 13.0);
  config.sample_density = request.sample_density;
  config.adaptive = request.adaptive != 0;
  return config;
}

// False, and nothing written, when the path is longer than the record.
template <size_t Size>
bool CopyPath(const Path& path, HuePoint (&points)[Size], int32_t& count) {
  if (path.size() > Size) return false;
  // transform returns the place behind the last point it wrote, and fill empties the record from
  // there, so no points of an earlier result remain.
  std::fill(std::transform(path.begin(), path.end(), points,
                           [](const Point2d& point) { return ToRecord(point); }),
            std::end(points), HuePoint{});
  count = static_cast<int32_t>(path.size());
  return true;
}

int32_t BuildPath(const HuePickerPathRequest& request, HuePickerPathResult& out) {
  // The count bounds the loop below, so it is checked before a point is read.
  if (request.point_count < 1 || request.point_count > 8) return 2;
  Path pickers;
  for (int32_t i = 0; i < request.point_count; ++i) {
    const HuePoint& point = request.points[i];
    if (!std::isfinite(point.x) || !std::isfinite(point.y)) return 3;
    pickers.push_back({point.x, point.y});
  }
  PickerPathResult path;
  if (!PickerPathRuntime().BuildFromPickers(pickers, ConfigOf(request), &path).ok()) return 3;
  // Stops at the first path that doesn't fit. Those before it are written by then, so the record
  // is complete only when the result is 0.
  const bool fits = CopyPath(path.anchor_points, out.anchor_points, out.anchor_count) &&
                    CopyPath(path.gradient_points, out.gradient_points, out.gradient_count) &&
                    CopyPath(path.curve_points, out.curve_points, out.curve_count);
  return fits ? 0 : 4;
}

HuePickerFrameSample SampleOf(const HuePoint& point, const Rgb& color, const Xy& xy) {
  return {point, color.red, color.green, color.blue, 0.0, ToRecord(xy)};
}

// `sample` gives the colour and the chromaticity of a point.
template <typename Sample>
void SamplePath(HuePickerFrameResult& out, const Sample& sample) {
  // Sample i belongs to point i of the copied path. Curve points get no samples.
  out.anchor_sample_count = out.path.anchor_count;
  out.gradient_sample_count = out.path.gradient_count;
  std::transform(out.path.anchor_points, out.path.anchor_points + out.path.anchor_count,
                 out.anchor_samples, sample);
  std::transform(out.path.gradient_points, out.path.gradient_points + out.path.gradient_count,
                 out.gradient_samples, sample);
}

}  // namespace

int32_t hue_recovered_build_picker_path(const HuePickerPathRequest* request,
                                        HuePickerPathResult* out) {
  return Guarded(3, [&] {
    if (request == nullptr || out == nullptr) return 1;
    return BuildPath(*request, *out);
  });
}

int32_t hue_recovered_build_picker_frame(const HuePickerFrameRequest* request,
                                         HuePickerFrameResult* out) {
  return Guarded(3, [&] {
    if (request == nullptr || out == nullptr) return 1;
    const int32_t status = BuildPath(request->path, out->path);
    if (status != 0) return status;
    if (request->special != 0) {
      const auto session = SpecialSessionRegistry::Find(request->token);
      // The path is already in `out` at this point, but the samples are not.
      if (session == nullptr) return 5;
      SamplePath(*out, [&](const HuePoint& point) {
        // Turned for the lookup only: with invert_y the point (0.2, 0.3) takes the colour at (0.2,
        // -0.3), while its sample still says 0.3.
        const Point2d turned{point.x, request->invert_y != 0 ? -point.y : point.y};
        const Rgb color = session->ColorAt(turned);
        return SampleOf(point, color, SrgbToXy(color));
      });
    } else {
      const StandardWheel standard;
      SamplePath(*out, [&](const HuePoint& point) {
        // Here y is turned whatever invert_y says.
        const Point2d turned{point.x, -point.y};
        return SampleOf(point, standard.model.PointToDisplayRgb(turned),
                        standard.model.PointToXy(turned));
      });
    }
    return 0;
  });
}
