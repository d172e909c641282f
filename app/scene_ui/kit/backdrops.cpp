/*
 * Paints two kinds of page background by giving paintSoftShape a function from a point to a tone.
 * Backdrop keeps its colours as two ramps, one by angle and one from left to right, and fades from
 * the ramps shown before to the new ones whenever a property changes. Atmosphere keeps no state:
 * it derives a tint from its colours on each paint and stacks four layers on a dark ground. In
 * both, the tones are laid over each other from the ground up.
 */
#include "backdrops.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "any_change.h"
#include "color_bridge.h"
#include "shade.h"
#include "ui_prefs_in_qml.h"

namespace {

// Replaces the opacity the colour had. The clamp lets callers pass products that go beyond 1.
QColor withOpacity(QColor color, double opacity) {
  color.setAlphaF(float(std::clamp(opacity, 0.0, 1.0)));
  return color;
}

ColorRamp rowOf(const QList<QColor>& colors) {
  // One transparent tone instead of an empty ramp: ColorRamp::between doesn't fade from an empty
  // one, so the first colours would jump in.
  if (colors.isEmpty()) return {{Qt::transparent}, QEasingCurve::Linear, 1};
  return {colors, QEasingCurve::Linear, 1};
}

// The first colour closes the ring.
ColorRamp ringOf(const QList<QColor>& colors) {
  if (colors.isEmpty()) return rowOf(colors);
  // Soft steps: straight ones would show as rays.
  return {colors + QList<QColor>{colors.first()}, QEasingCurve::InOutSine, 8};
}

// Colours at given places instead of even ones.
struct Stop {
  double place;
  Tone tone;
};
// Needs at least one stop, in ascending order. With stops at 0, 0.6 and 1, place 0.3 is halfway
// between the first two. Before the first stop the gap is 0 and its tone holds; after the last,
// the last one does.
Tone toneBetween(std::initializer_list<Stop> stops, double place) {
  const Stop* before = stops.begin();
  for (const Stop& stop : stops) {
    if (place < stop.place) {
      const double gap = stop.place - before->place;
      return gap > 0 ? mix(before->tone, stop.tone, (place - before->place) / gap) : stop.tone;
    }
    before = &stop;
  }
  return before->tone;
}

}  // namespace

Backdrop::Backdrop(QQuickItem* parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  fade_.setStartValue(0.0);
  fade_.setEndValue(1.0);
  connect(&fade_, &QVariantAnimation::valueChanged, this, &QQuickItem::update);
  onAnyChange(this, staticMetaObject, "changeLook()");
  changeLook();
}

void Backdrop::componentComplete() {
  QQuickItem::componentComplete();
  followReducedMotion(*this, [this](bool isReduced) {
    reducedMotion_ = isReduced;
    // A stopped fade counts as finished: changeLook and updatePaintNode then take t as 1.
    if (isReduced) fade_.stop();
  });
}

// What shows now becomes the start of the next fade, so a change at 40 % of a running one goes on
// from that mixture without a jump. Hence the order: t is read before the fade stops, and the old
// ramps are blended before they are replaced.
void Backdrop::changeLook() {
  const bool fades = fade_.state() == QAbstractAnimation::Running;
  const double t = fades ? fade_.currentValue().toDouble() : 1;
  const QList<QColor> shown = colors().first(std::min<qsizetype>(colors().size(), 4));
  ringBefore_ = ColorRamp::between(ringBefore_, ring_, t);
  rowBefore_ = ColorRamp::between(rowBefore_, row_, t);
  ring_ = ringOf(shown);
  row_ = rowOf(shown);
  fade_.stop();
  fade_.setDuration(changeTime());
  if (changeTime() > 0 && isVisible() && !reducedMotion_) fade_.start();
  update();
}

QSGNode* Backdrop::updatePaintNode(QSGNode* node, UpdatePaintNodeData*) {
  static const ColorRamp fading({withOpacity(Qt::white, 0.7), Qt::transparent},
                                cubicBezier(0.25, 0, 0.73, 1), 9);
  const bool fades = fade_.state() == QAbstractAnimation::Running;
  const double t = fades ? fade_.currentValue().toDouble() : 1;
  const ColorRamp ring = ColorRamp::between(ringBefore_, ring_, t);
  const ColorRamp row = ColorRamp::between(rowBefore_, row_, t);
  const QRectF page = boundingRect();
  const QPointF source(page.center().x(), page.top() - 20);
  // The glow reaches as far as half the doubled width, at most 500: a page 400 wide has 400, one
  // 900 wide has 500.
  const double reach = std::min(2 * page.width(), 1000.0) / 2;
  const Tone plain = toneOf(base());
  const auto toneAt = [&](QPointF point) {
    const QPointF way = point - source;
    // The source lies above the page, so on the page this goes from nearly 0 at the right to
    // nearly 0.5 at the left and isn't negative, which the ramp would clamp to 0. Of four colours
    // the first is to the right, the second straight below and the third to the left.
    const double turn = std::atan2(way.y(), way.x()) / (2 * std::numbers::pi);
    const float light = fading.at(std::hypot(way.x(), way.y()) / reach).w();
    const double down = (point.y() - page.y()) / page.height();
    const Tone ground =
        over(row.at((point.x() - page.x()) / page.width()) * float(breath() * (1 - down)), plain);
    return over(ring.at(turn) * light, ground);
  };
  return paintSoftShape(node, window(), {.shape = page, .isGround = true, .toneAt = toneAt});
}

Atmosphere::Atmosphere(QQuickItem* parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  onAnyChange(this, staticMetaObject, "repaint()");
}

QList<QColor> atmosphereTintColors(const QList<QColor>& colors, double intensity,
                                   const WheelGradient& wheel) {
  QList<QColor> tint;
  if (colors.size() == 1) {
    // A single colour varies by opacity alone: an intensity of 0.22 gives 0.22, 0.14, 0.08 and
    // 0.22.
    for (const double share : {1.0, 0.63, 0.36, 1.0}) {
      tint.append(withOpacity(colors.first(), share * intensity));
    }
  } else if (colors.size() > 1) {
    for (const QColor& color : smoothGradientColors(colors, wheel)) {
      tint.append(withOpacity(color, intensity));
    }
  } else {
    constexpr double usual = 0.22;
    // The tint's own opacities hold for the usual intensity and grow in proportion: 0.44 doubles
    // them. Close to the usual one they stay exactly as written.
    const double factor = std::abs(intensity - usual) <= 0.01 ? 1 : intensity / usual;
    for (const QRgb rgb : {0x3B3B82F6u, 0x338B5CF6u, 0x3BEC4899u, 0x3B3B82F6u}) {
      const QColor color = QColor::fromRgba(rgb);
      tint.append(withOpacity(color, color.alphaF() * factor));
    }
  }
  return tint;
}

QSGNode* Atmosphere::updatePaintNode(QSGNode* node, UpdatePaintNodeData*) {
  const QList<QColor> tint =
      atmosphereTintColors(colors(), intensity(), ColorBridge::gradientFor(this));
  if (tint.isEmpty()) return paintSoftShape(node, window(), {});
  const QColor ground(0x20, 0x23, 0x2A);
  // At an intensity of 0.22 a factor of 2 gives an opacity of 0.44. A tint with fewer entries
  // falls back to its first, so it mustn't be empty.
  const auto lit = [&](int color, double factor) {
    return toneOf(withOpacity(tint.value(color, tint.first()), factor * intensity()));
  };
  const auto dark = [&](double opacity) { return toneOf(withOpacity(ground, opacity)); };
  const QRectF page = boundingRect();
  // Radii are shares of the shorter side; places go from -1 to 1.
  const auto wayFrom = [&](double x, double y, double radius, QPointF point) {
    // On a page of 1000 by 600, -0.6 and -0.7 put the centre at 200, 90, and a radius of 1.6 is
    // 960.
    const QPointF centre(page.center().x() + x * page.width() / 2,
                         page.center().y() + y * page.height() / 2);
    const QPointF way = point - centre;
    return std::hypot(way.x(), way.y()) / (radius * std::min(page.width(), page.height()));
  };
  const auto toneAt = [&](QPointF point) {
    const double place = alongDiagonal(page, point);
    const Tone layers[] = {
        toneBetween({{0, lit(0, 1.8)}, {0.4, lit(1, 1.2)}, {0.75, lit(2, 0.6)}, {1, dark(0.1)}},
                    place),
        toneBetween({{0, lit(0, 2)}, {0.6, lit(1, 0.8)}, {1, {}}}, wayFrom(-0.6, -0.7, 1.6, point)),
        toneBetween({{0, lit(2, 1.5)}, {0.55, lit(0, 0.5)}, {1, {}}},
                    wayFrom(0.8, -0.8, 1.4, point)),
        toneBetween({{0, {}}, {0.35, dark(0.4)}, {0.7, dark(0.85)}, {0.95, dark(1)}}, place)};
    Tone tone = dark(1);
    // From the bottom up: the wash along the diagonal, the glow at the upper left, the one at the
    // upper right, then the darkening. That has to be last, as it hides everything from 0.95 of
    // the diagonal on.
    for (const Tone& layer : layers) tone = over(layer, tone);
    return tone;
  };
  return paintSoftShape(node, window(),
                        {.shape = page, .isGround = true, .cell = {20, 20}, .toneAt = toneAt});
}

#include "moc_backdrops.cpp"
