#pragma once

#include <QColor>
#include <QList>
#include <QPointF>
#include <optional>

#include "color_library.h"
#include "color_values.h"

// A place on the wheel and the colour that is to lie there. A few of them make a palette of its
// own.
struct PaletteAnchor {
  QPointF displayPoint;
  QColor color;

  bool operator==(const PaletteAnchor&) const = default;
};

// Which colour lies where on the wheel. Display points lie on the unit disc, x to the right and y
// downwards.
//
// The standard wheel is known to the colour library alone: where the library or one of its
// functions is missing, or has no answer, these calls throw.
class HueCppPickerMapper {
 public:
  explicit HueCppPickerMapper(ColorLibrary& library);

  QPointF pickerXyToDisplayPoint(XyPoint xy);
  XyPoint pickerDisplayPointToXy(QPointF displayPoint);
  QColor pickerDisplayPointToDisplayColor(QPointF displayPoint);
  QPointF pickerDisplayColorToPoint(const QColor& color);

  // Near enough for the pins of lights that are only shown, and never throws.
  QColor displayColorOrFallback(QPointF displayPoint);

  // A colour as it is stored, from what a light understands. The xy is kept within what lights can
  // show. Without a colour for the screen it gets the one that matches.
  PickedColor pickedColorFromXy(XyPoint xy, std::optional<QColor> color = {});

  // The same from a colour of the screen, which may be more vivid than the lights can show.
  PickedColor colorToColorPoint(const QColor& color);

  // Places for 1 to 5 colours on the wheel, none nearer to another than `minDistance`, which is at
  // most 1.92. A colour that is unknown on the screen is placed by its xy alone.
  QList<QPointF> discreteColorsToDisplayPoints(const QList<XyPoint>& xys,
                                               const QList<std::optional<QColor>>& colors,
                                               double minDistance);

  // A palette of its own has a wheel of its own, which the library keeps under a token. False when
  // it can't be made of these anchors; 8 of them count.
  bool upsertSpecialSession(const QString& token, const QList<PaletteAnchor>& anchors);
  // None for an unknown token.
  std::optional<QColor> specialSessionPointToColor(const QString& token, QPointF displayPoint);
  std::optional<XyPoint> specialSessionPointToXy(const QString& token, QPointF displayPoint);
  std::optional<QPointF> specialSessionXyToPoint(const QString& token, XyPoint xy);
  std::optional<QPointF> specialSessionColorToPoint(const QString& token, const QColor& color);

 private:
  LibraryFunction<decltype(hue_recovered_picker_xy_to_display_point)> xyToDisplayPoint_;
  LibraryFunction<decltype(hue_recovered_picker_display_point_to_xy)> displayPointToXy_;
  LibraryFunction<decltype(hue_recovered_picker_display_point_to_rgb)> displayPointToRgb_;
  LibraryFunction<decltype(hue_recovered_picker_display_rgb_to_point)> displayRgbToPoint_;
  LibraryFunction<decltype(hue_recovered_picker_discrete_colors_to_points)> discreteColorsToPoints_;
  LibraryFunction<decltype(hue_recovered_special_session_upsert)> specialUpsert_;
  LibraryFunction<decltype(hue_recovered_special_session_display_point_to_xy)> specialPointToXy_;
  LibraryFunction<decltype(hue_recovered_special_session_display_point_to_rgb)> specialPointToRgb_;
  LibraryFunction<decltype(hue_recovered_special_session_xy_to_display_point)> specialInverse_;
  LibraryFunction<decltype(hue_recovered_special_session_display_rgb_to_point)> specialRgbToPoint_;
};
