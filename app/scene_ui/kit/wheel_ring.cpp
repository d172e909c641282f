/*
 * Works out the colours along the rim of a colour wheel and turns them into a brush.
 * buildWheelRingColors() drops anchors that look alike, gives each remaining one an angle as a
 * knot, and then asks colorAt() for a blend at even steps. sampleWheelRing() gets such a ring from
 * the colour library instead, at the same steps. Both close the ring by repeating the starting
 * position at the end, and sweepBrush() counts on that when it spaces its stops.
 */
#include "wheel_ring.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "oklab.h"

namespace {

constexpr int kSteps = 96;
constexpr double kTurn = 2 * std::numbers::pi;

// atan2 gives -π to π, so negative results move up by a turn: (0, -1) gives -π/2 and becomes 3π/2.
// With y pointing down, angles grow clockwise on the screen.
double angleOf(QPointF point) {
  const double angle = std::atan2(point.y(), point.x());
  return angle < 0 ? angle + kTurn : angle;
}

QPointF onRim(int step) {
  const double angle = step * kTurn / kSteps;
  return {std::cos(angle), std::sin(angle)};
}

// Anchors that look the same would make the ring stand still between them.
QList<PaletteAnchor> withoutRepetitions(const QList<PaletteAnchor>& anchors) {
  // The three differences are added up, so (200, 100, 50) and (205, 103, 51) count as alike: 9/255
  // is about 0.035.
  const auto looksLike = [](const QColor& a, const QColor& b) {
    return std::abs(a.redF() - b.redF()) + std::abs(a.greenF() - b.greenF()) +
               std::abs(a.blueF() - b.blueF()) <
           0.04F;
  };
  QList<PaletteAnchor> kept;
  for (const PaletteAnchor& anchor : anchors) {
    const bool isNew = std::none_of(kept.begin(), kept.end(), [&](const PaletteAnchor& other) {
      return looksLike(other.color, anchor.color);
    });
    if (isNew) kept.append(anchor);
  }
  // If all anchors look alike, the full list goes back, so knotsFor() still gets the two or more
  // that its caller started with.
  return kept.size() < 2 ? anchors : kept;
}

// A colour that the ring passes through.
struct Knot {
  double angle;
  OklabColor color;
};

std::vector<Knot> knotsFor(const QList<PaletteAnchor>& anchors) {
  std::vector<Knot> knots;
  for (const PaletteAnchor& anchor : anchors) {
    knots.push_back({angleOf(anchor.displayPoint), OklabColor::fromColor(anchor.color)});
  }
  // Gives up the real directions and sets the knots at equal distances in their present order;
  // fmod brings angles past a full turn back to the start.
  const auto spread = [&](double start) {
    for (size_t i = 0; i < knots.size(); ++i) {
      knots[i].angle = std::fmod(start + double(i) * kTurn / double(knots.size()), kTurn);
    }
  };
  const auto byAngle = [](const Knot& a, const Knot& b) { return a.angle < b.angle; };

  // A colour in the middle of the wheel lies in no direction.
  const bool onRing = std::all_of(anchors.begin(), anchors.end(), [](const PaletteAnchor& anchor) {
    return std::hypot(anchor.displayPoint.x(), anchor.displayPoint.y()) >= 0.15;
  });
  if (!onRing) {
    // Starting from 0, the angles already rise with the index, so colorAt() gets sorted knots
    // without another sort.
    spread(0);
    return knots;
  }
  std::stable_sort(knots.begin(), knots.end(), byAngle);
  // The gap across the start has to be counted too. Knots at 10°, 20° and 30° leave 360 - 30 + 10
  // = 340°, more than the 234° allowed, and are spread to 10°, 130° and 250°.
  double widestGap = kTurn - knots.back().angle + knots.front().angle;
  for (size_t i = 1; i < knots.size(); ++i) {
    widestGap = std::max(widestGap, knots[i].angle - knots[i - 1].angle);
  }
  const double crowded = 1.3 * std::numbers::pi;
  if (widestGap > crowded) {
    spread(knots.front().angle);
    std::stable_sort(knots.begin(), knots.end(), byAngle);
  }
  return knots;
}

QColor colorAt(const std::vector<Knot>& knots, double angle) {
  // The knots must be sorted by angle. Before the first knot or from the last one on, the blend
  // runs from the last across the start to the first. With knots at 90° and 270°, angle 0 lies 0 -
  // 270 + 360 = 90° into a span of 180°, so t is 0.5.
  auto next = std::upper_bound(knots.begin(), knots.end(), angle,
                               [](double a, const Knot& knot) { return a < knot.angle; });
  const bool isAcrossStart = next == knots.begin() || next == knots.end();
  const Knot& from = isAcrossStart ? knots.back() : *(next - 1);
  const Knot& to = isAcrossStart ? knots.front() : *next;
  const auto wayTo = [&](double end) {
    return end - from.angle + (isAcrossStart && end < from.angle ? kTurn : 0);
  };
  const double span = isAcrossStart ? kTurn - from.angle + to.angle : to.angle - from.angle;
  const double t = span > 1e-6 ? std::clamp(wayTo(angle) / span, 0.0, 1.0) : 0;
  // The smoothstep flattens the blend near both knots, so that the ring has no visible edge where
  // one blend meets the next.
  return OklabColor::lerp(from.color, to.color, t * t * (3 - 2 * t)).toColor();
}

}  // namespace

const QList<QColor>& defaultHueRing() {
  static const QList<QColor> ring{{205, 255, 0}, {100, 255, 0}, {0, 255, 52},  {0, 255, 204},
                                  {0, 208, 255}, {0, 157, 255}, {0, 95, 255},  {88, 0, 255},
                                  {139, 0, 255}, {192, 0, 255}, {255, 0, 219}, {255, 0, 167},
                                  {255, 0, 92},  {255, 4, 0},   {255, 58, 0},  {255, 123, 0},
                                  {255, 182, 0}, {255, 222, 0}, {255, 240, 0}, {205, 255, 0}};
  return ring;
}

QList<QColor> buildWheelRingColors(const QList<PaletteAnchor>& anchors) {
  if (anchors.isEmpty()) return QList<QColor>(kSteps + 1, QColor(0, 0, 0, 0));
  if (anchors.size() == 1) return QList<QColor>(kSteps + 1, anchors.first().color);
  const std::vector<Knot> knots = knotsFor(withoutRepetitions(anchors));
  QList<QColor> ring;
  // Includes the last step, a full turn, which gives the starting colour again: 97 colours for 96
  // steps.
  for (int step = 0; step <= kSteps; ++step) ring.append(colorAt(knots, step * kTurn / kSteps));
  return ring;
}

QList<QColor> sampleWheelRing(HueCppPickerMapper& mapper, const QString& paletteKey) {
  if (paletteKey.isEmpty()) return {};
  QList<QColor> ring;
  try {
    for (int step = 0; step <= kSteps; ++step) {
      const auto color = mapper.specialSessionPointToColor(paletteKey, onRim(step));
      // One missing colour discards the whole ring, so a caller gets either a complete one or
      // none.
      if (!color) return {};
      ring.append(*color);
    }
  } catch (const std::exception&) {
    return {};
  }
  return ring;
}

QBrush sweepBrush(const QList<QColor>& ring, QPointF centre, double opacity) {
  QConicalGradient sweep(centre, 0);
  QGradientStops stops;
  // Qt goes anticlockwise.
  for (qsizetype i = ring.size() - 1; i >= 0; --i) {
    QColor color = ring[i];
    color.setAlphaF(float(opacity));
    // Running backwards keeps the stops rising from 0 to 1 while it turns the direction round. Of
    // five colours, the one at index 1 lies a quarter turn clockwise and gets stop 0.75.
    stops.append({1 - double(i) / double(ring.size() - 1), color});
  }
  sweep.setStops(stops);
  return sweep;
}

QString cacheKey(const QList<PaletteAnchor>& anchors) {
  QStringList texts;
  // The order of the anchors counts, and positions are rounded to four decimals. A pure red at
  // (0.5, -0.25) gives "0.5000,-0.2500,255,0,0".
  for (const auto& [point, color] : anchors) {
    texts.append(QStringLiteral("%1,%2,%3,%4,%5")
                     .arg(point.x(), 0, 'f', 4)
                     .arg(point.y(), 0, 'f', 4)
                     .arg(color.red())
                     .arg(color.green())
                     .arg(color.blue()));
  }
  return texts.join('|');
}
