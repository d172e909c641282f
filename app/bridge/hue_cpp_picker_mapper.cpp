/*
 * Turns colours into points of the colour wheel and back by calling functions of the colour
 * library, each looked up at its first use. The methods for the standard wheel throw when the
 * library has no answer, except the one that falls back to approximate maths. Those for special
 * wheels carry a token that names the wheel, and answer false or empty when a function is missing
 * or fails. Inputs are packed into plain records, with colours in 8-bit steps, and a result is
 * read only after the function has reported success.
 */
#include "hue_cpp_picker_mapper.h"

#include <algorithm>
#include <cmath>

#include "color_maths.h"
#include "log.h"

namespace {

// Our library reads the head. Other builds of it want to know more.
struct SpecialSessionXyRequest {
  // Must stay the first member: the library gets the address of the head alone, and whoever reads
  // further finds the other members behind it.
  HueSpecialXyRequest head;
  double spare[3] = {};
  int32_t settings[2] = {14, 220};
};
TINTMILL_RECORD(SpecialSessionXyRequest, 64);

HueWeightedRgb toEntry(const QColor& color) {
  const RgbColor rgb = RgbColor::of(color);
  return {rgb.red, rgb.green, rgb.blue, 0};
}

// Asked before each call on the standard wheel, so that the error says what the function was
// wanted for. Without any library `isAvailable` itself throws std::invalid_argument, and the
// message below is for a library that lacks the function.
void requireStandardMapper(LibrarySymbol& function, const char* purpose) {
  if (function.isAvailable()) return;
  throw std::runtime_error(std::string("Standard palette native mapper is unavailable for ") +
                           purpose + ". C++ no longer carries standard palette truth.");
}

void checkDiscreteColors(const QList<XyPoint>& xys, double minDistance) {
  const auto invalid = [](const QString& name, const QString& problem, const QString& value) {
    throw std::invalid_argument(
        QStringLiteral("Invalid argument (%1): %2: %3").arg(name, problem, value).toStdString());
  };
  // The request's array is filled by index without another check, so a longer list must not get
  // past this one.
  if (xys.isEmpty() || xys.size() > 5) {
    invalid(QStringLiteral("cieXys.length"),
            QStringLiteral("Discrete picker supports between 1 and 5 colors."),
            QString::number(xys.size()));
  }
  // Written as a negated range so that NaN is refused too: every comparison with NaN is false, and
  // `minDistance <= 0 || minDistance > 1.92` would let it through.
  if (!(minDistance > 0 && minDistance <= 1.92)) {
    invalid(QStringLiteral("minDistance"), QStringLiteral("Must be finite and within (0, 1.92]."),
            QString::number(minDistance, 'g', 17));
  }
  for (const XyPoint& xy : xys) {
    if (std::isfinite(xy.x) && std::isfinite(xy.y)) continue;
    invalid(QStringLiteral("cieXys"), QStringLiteral("Every CIE xy coordinate must be finite."),
            QStringLiteral("(%1, %2)").arg(xy.x).arg(xy.y));
  }
}

QPointF validatedPoint(const HuePoint& point, int index) {
  // Rounding may carry a point a hair beyond the rim.
  constexpr double most = 1.000001;
  // NaN fails both comparisons and ends in the exception. A value such as 1.0000005 passes and is
  // returned as it is, not pulled back to 1.
  if (std::abs(point.x) <= most && std::abs(point.y) <= most) return {point.x, point.y};
  throw std::runtime_error(
      QStringLiteral("hue_recovered_picker_discrete_colors_to_points returned an invalid "
                     "normalized point at index %1: (%2, %3).")
          .arg(index)
          .arg(point.x)
          .arg(point.y)
          .toStdString());
}

}  // namespace

// Nothing is opened or looked up here; the functions only keep a reference to the library, which
// must therefore outlive the mapper. Each one finds its symbol by itself, so one may use the first
// variant in its list while another has to take the last. The order of the names is the order of
// preference.
HueCppPickerMapper::HueCppPickerMapper(ColorLibrary& library)
    : xyToDisplayPoint_(library,
                        {"hue_recovered_ios_bridge_picker_xy_to_display_point",
                         "hue_recovered_experimental_picker_xy_to_display_point",
                         "hue_recovered_picker_xy_to_display_point"},
                        "xyToDisplayPoint"),
      displayPointToXy_(library,
                        {"hue_recovered_ios_bridge_picker_display_point_to_xy",
                         "hue_recovered_experimental_picker_display_point_to_xy",
                         "hue_recovered_picker_display_point_to_xy"},
                        "displayPointToXy"),
      displayPointToRgb_(library,
                         {"hue_recovered_ios_bridge_picker_display_point_to_rgb",
                          "hue_recovered_experimental_picker_display_point_to_rgb",
                          "hue_recovered_picker_display_point_to_rgb"},
                         "displayPointToRgb"),
      displayRgbToPoint_(library,
                         {"hue_recovered_ios_bridge_picker_display_rgb_to_point",
                          "hue_recovered_experimental_picker_display_rgb_to_point",
                          "hue_recovered_picker_display_rgb_to_point"},
                         "displayRgbToPoint"),
      discreteColorsToPoints_(library, {"hue_recovered_picker_discrete_colors_to_points"},
                              "discreteColorsToDisplayPoints"),
      specialUpsert_(library,
                     {"hue_recovered_ios_bridge_special_session_upsert",
                      "hue_recovered_special_session_upsert"},
                     "specialSessionUpsert"),
      specialPointToXy_(library,
                        {"hue_recovered_ios_bridge_special_session_display_point_to_xy",
                         "hue_recovered_special_session_display_point_to_xy"},
                        "specialSessionPointToXy"),
      specialPointToRgb_(library,
                         {"hue_recovered_ios_bridge_special_session_display_point_to_rgb",
                          "hue_recovered_special_session_display_point_to_rgb"},
                         "specialSessionPointToRgb"),
      specialInverse_(library,
                      {"hue_recovered_ios_bridge_special_session_xy_to_display_point",
                       "hue_recovered_special_session_xy_to_display_point"},
                      "specialSessionInverse"),
      specialRgbToPoint_(library,
                         {"hue_recovered_ios_bridge_special_session_display_rgb_to_point",
                          "hue_recovered_special_session_display_rgb_to_point"},
                         "specialSessionRgbToPoint") {}

QPointF HueCppPickerMapper::pickerXyToDisplayPoint(XyPoint xy) {
  requireStandardMapper(xyToDisplayPoint_, "xyToDisplayPoint");
  const HuePickerXyRequest request{.x = xy.x, .y = xy.y};
  HuePoint point{};
  // A status other than 0 throws, so the zeros that the point starts with are not mistaken for an
  // answer.
  xyToDisplayPoint_.call(&request, &point);
  return {point.x, point.y};
}

XyPoint HueCppPickerMapper::pickerDisplayPointToXy(QPointF displayPoint) {
  requireStandardMapper(displayPointToXy_, "displayPointToXy");
  const HuePickerPointRequest request{.x = displayPoint.x(), .y = displayPoint.y()};
  HueXy xy{};
  displayPointToXy_.call(&request, &xy);
  return {xy.x, xy.y};
}

QColor HueCppPickerMapper::pickerDisplayPointToDisplayColor(QPointF displayPoint) {
  requireStandardMapper(displayPointToRgb_, "displayPointToDisplayColor");
  const HuePickerPointRequest request{.x = displayPoint.x(), .y = displayPoint.y()};
  HueRgb color{};
  displayPointToRgb_.call(&request, &color);
  return toColor(color);
}

QPointF HueCppPickerMapper::pickerDisplayColorToPoint(const QColor& color) {
  requireStandardMapper(displayRgbToPoint_, "displayColorToDisplayPoint");
  const RgbColor rgb = RgbColor::of(color);
  const HuePickerRgbRequest request{.red = rgb.red, .green = rgb.green, .blue = rgb.blue};
  HuePoint point{};
  displayRgbToPoint_.call(&request, &point);
  return {point.x, point.y};
}

// Catches the missing library, the missing function and the failed call alike, so a pin can be
// coloured in all three cases.
QColor HueCppPickerMapper::displayColorOrFallback(QPointF displayPoint) {
  try {
    return pickerDisplayPointToDisplayColor(displayPoint);
  } catch (const std::exception&) {
    return fallbackDisplayPointToColor(displayPoint);
  }
}

PickedColor HueCppPickerMapper::pickedColorFromXy(XyPoint xy, std::optional<QColor> color) {
  // Both the point and the colour are worked out from the clamped value, so they belong together:
  // (0.8, 0.3) becomes the red corner (0.6915, 0.3038) first. A colour given by the caller is
  // taken unchanged.
  const XyPoint shown = clampToGamutTriangle(xy);
  return PickedColor::create(shown, pickerXyToDisplayPoint(shown),
                             color ? *color : xyToColor(shown));
}

PickedColor HueCppPickerMapper::colorToColorPoint(const QColor& color) {
  const XyPoint xy = rgbToXy(RgbColor::of(color));
  // Keeps the caller's own colour, though the chromaticity comes from its 8-bit steps.
  return PickedColor::create(xy, pickerXyToDisplayPoint(xy), color);
}

QList<QPointF> HueCppPickerMapper::discreteColorsToDisplayPoints(
    const QList<XyPoint>& xys, const QList<std::optional<QColor>>& colors, double minDistance) {
  checkDiscreteColors(xys, minDistance);
  requireStandardMapper(discreteColorsToPoints_, "discreteColorsToDisplayPoints");
  HueDiscreteColorsRequest request{.count = int32_t(xys.size()), .min_distance = minDistance};
  for (int j = 0; j < xys.size(); ++j) {
    HueDiscreteColor& entry = request.colors[j];
    entry = {.x = xys[j].x, .y = xys[j].y};
    // The list of colours may be shorter than that of the chromaticities, or have gaps. With three
    // chromaticities and one colour, the first entry gets its channels and a final 1, while the
    // other two keep zeros there.
    if (j >= colors.size() || !colors[j]) continue;
    const RgbColor rgb = RgbColor::of(*colors[j]);
    entry = {xys[j].x, xys[j].y, rgb.red, rgb.green, rgb.blue, 1};
  }
  HueDiscreteColorsResult result{};
  discreteColorsToPoints_.call(&request, &result);
  // The points are matched to the chromaticities by their index, so a different count would leave
  // them without a partner.
  if (result.count != request.count) {
    throw std::runtime_error(
        QStringLiteral("hue_recovered_picker_discrete_colors_to_points returned an invalid point "
                       "count: %1 (requested %2).")
            .arg(result.count)
            .arg(request.count)
            .toStdString());
  }
  QList<QPointF> points;
  // One invalid point throws and gives up the whole list.
  for (int j = 0; j < result.count; ++j) points.append(validatedPoint(result.points[j], j));
  return points;
}

bool HueCppPickerMapper::upsertSpecialSession(const QString& token,
                                              const QList<PaletteAnchor>& anchors) {
  // Asked before the token and the anchors are looked at, because the log line tells it as well.
  // Without any library this throws, even for an empty token.
  const bool isAvailable = specialUpsert_.isAvailable();
  if (!isAvailable || token.isEmpty() || anchors.isEmpty()) {
    appLog(QStringLiteral("[HueCppPickerMapper] registerSpecialSession skipped token=%1 fn=%2 "
                          "anchors=%3 rim=0")
               .arg(token, isAvailable ? QStringLiteral("true") : QStringLiteral("false"))
               .arg(anchors.size()));
    return false;
  }
  // Needs a name of its own: the descriptor only points into these bytes, and a temporary would be
  // gone before the call.
  const QByteArray text = token.toUtf8();
  HueSpecialSessionDescriptor wheel{.version = 2, .token = text.constData()};
  // At most 8 anchors are handed over: of 10 the last two are dropped. The smaller number is
  // needed because `first` may not ask for more than the list holds.
  for (const PaletteAnchor& anchor : anchors.first(std::min<qsizetype>(anchors.size(), 8))) {
    wheel.anchor_points[wheel.anchor_count] = {anchor.displayPoint.x(), anchor.displayPoint.y()};
    wheel.anchor_colors[wheel.anchor_count] = toEntry(anchor.color);
    // The count is also the index of the next free place, so it grows only after both arrays are
    // written.
    ++wheel.anchor_count;
  }
  // Calls `status` directly, since the function is known to be there and the log wants the code
  // itself, not just success or failure.
  const int32_t status = specialUpsert_.status(&wheel);
  appLog(QStringLiteral("[HueCppPickerMapper] registerSpecialSession token=%1 rc=%2 anchors=%3 "
                        "rim=%4")
             .arg(token)
             .arg(status)
             .arg(wheel.anchor_count)
             .arg(wheel.rim_count));
  return status == 0;
}

std::optional<QColor> HueCppPickerMapper::specialSessionPointToColor(const QString& token,
                                                                     QPointF displayPoint) {
  const QByteArray text = token.toUtf8();
  const HueSpecialPointRequest request{text.constData(), displayPoint.x(), displayPoint.y(), 0};
  HueRgb color{};
  // The token is tested first, so an empty one gets an empty answer without touching the library.
  // With a token, a missing function or a failed call also gives an empty answer, but a missing
  // library still throws from the lookup.
  if (text.isEmpty() || !specialPointToRgb_.tryCall(&request, &color)) return {};
  return toColor(color);
}

std::optional<XyPoint> HueCppPickerMapper::specialSessionPointToXy(const QString& token,
                                                                   QPointF displayPoint) {
  const QByteArray text = token.toUtf8();
  const HueSpecialPointRequest request{text.constData(), displayPoint.x(), displayPoint.y(), 0};
  HueXy xy{};
  // The request points into `text`, which therefore has to live until this call is over.
  if (text.isEmpty() || !specialPointToXy_.tryCall(&request, &xy)) return {};
  return XyPoint{xy.x, xy.y};
}

std::optional<QPointF> HueCppPickerMapper::specialSessionXyToPoint(const QString& token,
                                                                   XyPoint xy) {
  const QByteArray text = token.toUtf8();
  const SpecialSessionXyRequest request{{text.constData(), xy.x, xy.y, 0}};
  HuePoint point{};
  // Passes the head, not the whole record, as that is the type the function is declared with.
  if (text.isEmpty() || !specialInverse_.tryCall(&request.head, &point)) return {};
  return QPointF(point.x, point.y);
}

std::optional<QPointF> HueCppPickerMapper::specialSessionColorToPoint(const QString& token,
                                                                      const QColor& color) {
  const QByteArray text = token.toUtf8();
  const RgbColor rgb = RgbColor::of(color);
  const HueSpecialRgbRequest request{rgb.red, rgb.green, rgb.blue, 0, 1};
  HuePoint point{};
  // Here the token travels as an argument of its own and not inside the request, unlike in the
  // three questions above.
  if (text.isEmpty() || !specialRgbToPoint_.tryCall(text.constData(), &request, &point)) return {};
  return QPointF(point.x, point.y);
}
