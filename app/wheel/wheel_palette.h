#pragma once

#include <QObject>

#include "point_arrangement.h"
#include "point_merge_grouping.h"
#include "wheel_canvas_geometry.h"

// How a point takes part in a merge: alone, standing for others, or hidden behind another.
enum class MarkerMergeRole { None, Main, Merged };

// The pin of a point that has a place of its own on the wheel. That of a merged one lies where its
// main one does.
struct WheelMarker {
  int slot = 0;
  PointColor point;
  MarkerMergeRole role = MarkerMergeRole::None;

  bool operator==(const WheelMarker&) const = default;
};

// The colours of one light as they lie on a wheel: how they are spread, which of them are merged,
// and the line between them. Knows its wheel, but no light.
class WheelPalette : public QObject {
  Q_OBJECT

 public:
  // All of it, to be put back after a drag that was cancelled.
  struct State {
    PointMode mode = PointMode::Bracket;
    QList<PaletteColorPoint> points;  // One for each slot, with its place and colour.
    PointMergeGrouping grouping;
    QList<QPointF> path;

    bool operator==(const State&) const = default;
  };

  explicit WheelPalette(WheelColors& colors) : colors_(colors) {}

  // ---- What it shows

  const State& state() const { return state_; }
  PointMode pointMode() const { return state_.mode; }
  int slotCount() const { return int(state_.points.size()); }  // 5, 1, or 0 before the first load.
  const PointMergeGrouping& grouping() const { return state_.grouping; }
  // The line through the pins, in display points. Empty where none is drawn.
  QList<QPointF> path() const { return state_.path; }
  QList<WheelMarker> pins() const;
  std::optional<WheelMarker> pin(int slot) const;
  // What the light is to show.
  QList<PickedColor> wheelColorPoints() const { return toPickedColors(state_.points); }

  void setCanvas(const WheelCanvasGeometry& canvas);
  const WheelCanvasGeometry& canvas() const { return canvas_; }
  // In logical pixels; 0 until the page has given the wheel its place.
  double wheelRadius() const { return isLaidOut_ ? canvas_.size / 2 : 0; }
  // Points nearer to each other than this, on the wheel, are shown as one.
  double mergeDistance() const;

  // ---- Changes. Where the colour library has no answer they throw, and nothing has changed.

  // Points that were merged stay so if they are still shown; else those merge that overlap.
  void load(const QList<PaletteColorPoint>& colors, PointMode mode,
            const std::optional<PointMergeGrouping>& grouping = {});
  void clear() { put({}); }
  void restore(const State& state) { put(state); }
  // With all that is merged with it.
  void movePoint(int slot, QPointF displayPoint);
  void merge(int dragged, int target);
  void splitOut(int slot, const std::optional<QPointF>& displayPoint);
  void setGrouping(const PointMergeGrouping& grouping);
  // Mirrored, two of the colours are gone. Who only looks at the modes gets each back as it was.
  void applyPointMode(PointMode mode);
  // Turns the order of the colours round. Returns where each slot went.
  QMap<int, int> flipOrientation();

 signals:
  void changed();

 private:
  void put(const State& state);
  void putAmongSeen(const State& state);
  void arrange(State& state) const;
  QList<PaletteColorPoint> placed(const QList<PaletteColorPoint>& colors, PointMode mode) const;
  PointMergeGrouping overlapOf(const State& state) const;

  WheelColors& colors_;
  State state_;
  QMap<PointMode, State> seen_;  // Since somebody last moved a point, or the light changed.
  WheelCanvasGeometry canvas_;
  bool isLaidOut_ = false;
  bool isGroupedBlindly_ = false;  // Before anybody knew how large the wheel is.
};
