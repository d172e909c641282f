#pragma once

#include <QObject>

#include "enumerations.h"
#include "observable.h"
#include "palette_colors.h"
#include "picker_path.h"
#include "point_merge_grouping.h"
#include "wheel_canvas_geometry.h"
#include "wheel_colors.h"

// How a point takes part in a merge: alone, standing for others, or hidden behind another.
enum class MarkerMergeRole { None, Main, Merged };

struct WheelMarker {
  int slot = 0;
  PointColor point;
  MarkerMergeRole role = MarkerMergeRole::None;

  bool operator==(const WheelMarker&) const = default;
};

// The colours of one light as they lie on the wheel: five or one, how they are spread, which of
// them are merged, and the path between them. Knows the wheel, but no light.
//
// A light with five colours shows three of them as points in bracket mode, with the other two on
// the path between them; in mirrored mode, three and their mirror images.
class WheelPalette : public QObject {
  Q_OBJECT
  OBSERVABLE(WheelPalette, PointMode, pointMode, setPointMode, PointMode::Bracket)
  // Where the wheel lies on the page. Points merge by the distance that people see.
  OBSERVABLE(WheelPalette, WheelCanvasGeometry, canvas, setCanvas)

 public:
  explicit WheelPalette(WheelColors& colors) : colors_(colors) {}

  // ---- What it shows

  int slotCount() const { return int(points_.size()); }
  // One for each slot, each with its display point and colour.
  const QList<PaletteColorPoint>& points() const { return points_; }
  PointColor pointColor(int slot) const;
  // What the light is to show.
  QList<PickedColor> wheelColorPoints() const;
  const PointMergeGrouping& grouping() const { return grouping_; }
  // The slots that have a point of their own, merged or not.
  QList<int> shownSlots() const;
  std::optional<WheelMarker> marker(int slot) const;
  QList<WheelMarker> markers() const;
  // The line through the points, in display points. Empty where none is drawn.
  const QList<QPointF>& path() const { return path_; }

  // ---- Changing it. Each of these throws, and leaves all as it was, where the colour library has
  // no answer.

  // Shows other colours. A grouping that doesn't fit the points is made anew, from what overlaps.
  void load(const QList<PaletteColorPoint>& points, const QList<std::optional<QColor>>& colors,
            const std::optional<PointMergeGrouping>& grouping = {});
  // Moves a point, and all that is merged with it or derived from it.
  void movePoint(int slot, QPointF displayPoint);
  void merge(int dragged, int target);
  void splitOut(int slot, std::optional<QPointF> displayPoint = {});
  // Spreads the same colours in another way.
  void applyPointMode(PointMode mode);
  void flipOrientation();

 signals:
  // Anything that the wheel shows.
  void changed();
  // Its points are to appear anew.
  void popInRequested();

 private:
  WheelColors& colors_;
  QList<PaletteColorPoint> points_;
  PointMergeGrouping grouping_;
  QList<QPointF> path_;
};

// The slots that have a point of their own.
QList<int> arrangementSlotIndices(PointMode mode, int slotCount);
