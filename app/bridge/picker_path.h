#pragma once

#include <QColor>
#include <QList>
#include <QPointF>
#include <optional>

#include "color_library.h"
#include "color_values.h"

// A soft line over the wheel. All lists are display points.
struct PickerPath {
  QList<QPointF> inputs;    // The points it was asked for.
  QList<QPointF> controls;  // The stops of its gradient.
  QList<QPointF> samples;   // The line itself.

  bool operator==(const PickerPath&) const = default;
};

// A point of a path and what lies under it.
struct PickerFrameSample {
  QPointF displayPoint;
  QColor color;
  XyPoint xy;
};

struct PickerFrame {
  PickerPath path;
  QList<PickerFrameSample> inputSamples;
  QList<PickerFrameSample> controlSamples;
};

enum class PickerCurve { None, Smooth };

// The colour library's paths.
class PickerPathBinding {
 public:
  explicit PickerPathBinding(ColorLibrary& library);

  // A path of five stops through any number of points. Never throws.
  PickerPath buildPickerPath(const QList<QPointF>& points);

  // Throws where the library is missing or refuses; it takes 1 to 8 points. Without a curve the
  // stops are all there is.
  PickerPath buildNativePickerPath(int stopCount, const QList<QPointF>& points, int anchorCount,
                                   PickerCurve curve = PickerCurve::Smooth);

  // A path of five stops with its colours: those of the standard wheel, or of a palette's own
  // wheel when a token is given. None where the library has no answer.
  std::optional<PickerFrame> pickerFrame(const QList<QPointF>& points,
                                         const std::optional<QString>& token = {});

 private:
  LibraryFunction<decltype(hue_recovered_build_picker_path)> buildPath_;
  LibraryFunction<decltype(hue_recovered_build_picker_frame)> buildFrame_;
};

// The application's own path, of the same shape, through the first three points.
PickerPath buildPickerPathFallback(const QList<QPointF>& points);
