#pragma once

#include "color_bridge.h"
#include "palette_anchors.h"
#include "palette_colors.h"

// The wheel of all colours, and the one that is made of the colours of a scene.
enum class WheelKind { Standard, Special };

// Which colour lies where on a wheel.
//
// Only the colour library knows: all that follows throws where the library is missing or has no
// answer, and on a special wheel that has no palette.
class WheelColors {
 public:
  WheelColors(ColorBridge& bridge, WheelKind kind) : bridge_(bridge), kind_(kind) {}

  WheelKind kind() const { return kind_; }
  // Makes a special wheel. False when there is none of these colours.
  bool setPalette(const std::optional<PaletteAnchorSet>& palette);
  bool isReady() const { return kind_ == WheelKind::Standard || session_; }

  // Written into each colour that is picked here: its place means nothing on another wheel.
  QString mappingKey() const;

  QColor colorAtPoint(QPointF displayPoint) const;
  // With what a light is to show for it.
  PaletteColorPoint colorPointAtDisplayPoint(QPointF displayPoint) const;
  // The place of a colour that was not picked on this wheel.
  PointColor pointColorForColor(XyPoint xy, const std::optional<QColor>& color = {}) const;
  PointColor pointColorForWhite(int kelvin) const;
  // A line of five colours through three points.
  PickerFrame frameThrough(const QList<QPointF>& displayPoints) const;

  // Places colours on the wheel: where they were picked, if that was on this one.
  QList<PaletteColorPoint> layoutPaletteColors(const QList<PaletteColorPoint>& colors) const;
  // The same, with up to five of them so far apart that their pins don't touch on a wheel of this
  // radius, in logical pixels.
  QList<PaletteColorPoint> scatterPaletteColors(const QList<PaletteColorPoint>& colors,
                                                double wheelRadius) const;

 private:
  const NativeSpecialPaletteSession& session(const char* question) const;
  // Its place on this wheel is known.
  bool isLockedPaletteEntry(const PaletteColorPoint& entry) const;
  // Of a colour that was picked on any wheel. On the standard one.
  std::optional<QPointF> placeAmongAllColors(const PaletteColorPoint& entry) const;
  PointColor resolvePaletteEntry(const PaletteColorPoint& entry, qsizetype index) const;

  ColorBridge& bridge_;
  const WheelKind kind_;
  const NativeSpecialPaletteSession* session_ = nullptr;
};
