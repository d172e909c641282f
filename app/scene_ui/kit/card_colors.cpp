/*
 * Works out the colours of cards point by point, for still and moving backgrounds alike. Colour
 * lists are first brought into the order and length a style needs, then become ramps or orbs that
 * answer for a single point. Mixtures are made in light rather than in screen numbers, which keeps
 * their middle from going dark. AmbientBlobs derives everything from the elapsed time and
 * ScatteredOrbs from the card alone, so neither carries state from frame to frame. readable then
 * fits a tone to the letters on it.
 */
#include "card_colors.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "shade.h"

namespace {

const QColor darkFace(0x26, 0x28, 0x2C);
constexpr AmbientBlobs::Milliseconds orbit{36000};
constexpr AmbientBlobs::Milliseconds pulse{9000};
constexpr std::array blobRadii{200.0, 300.0};

const QEasingCurve& softStep() {
  static const QEasingCurve curve = cubicBezier(0.2, 0, 0.8, 1);
  return curve;
}

// The share of a turn that has passed.
double phase(AmbientBlobs::Milliseconds elapsed, AmbientBlobs::Milliseconds period) {
  // The lower bound keeps a period of 0 from dividing by zero. 45 s of a 36 s period are 1.25
  // turns, so 0.25 is returned.
  const double turns = elapsed / std::max(period, AmbientBlobs::Milliseconds(100));
  return turns - std::floor(turns);
}

// The place between two entries of a ring: the first entry, and how far on it is to the next.
std::pair<qsizetype, double> onRing(qsizetype size, double phase) {
  // Of three entries, phase 0.5 is place 1.5: entry 1, halfway to entry 2. The remainder catches a
  // product that rounds up to the size.
  const double place = phase * double(size);
  const auto entry = qsizetype(place);
  return {entry % size, softStep().valueForProgress(place - double(entry))};
}

// The list mustn't be empty. Different shifts let several shapes walk through the same ring
// without having the same entry at once.
Tone cyclicColor(const QList<QColor>& colors, qsizetype shift, double phase) {
  const auto [entry, t] = onRing(colors.size(), phase);
  const auto at = [&](qsizetype j) { return toneOf(colors[(j + shift) % colors.size()]); };
  return mixLight(at(entry), at(entry + 1), t);
}

double cyclicRadius(double phase) {
  const auto [entry, t] = onRing(blobRadii.size(), phase);
  return std::lerp(blobRadii[size_t(entry)], blobRadii[size_t(entry + 1) % blobRadii.size()], t);
}

QPointF onCircle(QPointF centre, double angle, double radius) {
  return centre + QPointF(std::cos(angle), std::sin(angle)) * radius;
}

// What a screen gives off grows with the power of 2.2 of its numbers, near enough. Moving cards ask
// for it so often that it has to be cheap.
constexpr float screenGamma = 2.2f;
// At 0.5 this is 0.219 where the true power is 0.218; 0 and 1 come out exact.
float raysOf(float channel) { return channel * channel * (0.75f + 0.25f * channel); }

// The colour at another light. What is too dark even at its brightest is blue or violet: white
// would turn it into lavender, and the blue of the sky leaves it blue.
Tone brighter(const Tone& color, double light, double wanted) {
  // Scaling stops where the strongest channel is full, and sky fills up what is missing. Pure blue
  // has a light of 0.0722; if 0.193 is wanted, it can't be scaled, and sky is 0.121 / 0.715, about
  // 0.17, which goes into green while blue stays full.
  const float top = raysOf(std::max({color.x(), color.y(), color.z()}));
  const double up = std::min(wanted / light, 1.0 / top);
  constexpr double lightOfSky = 0.7152 + 0.0722;
  const double sky = std::max(0.0, (wanted - light * up) / (lightOfSky - light * up));
  const auto channel = [&](float of, double inSky) {
    return std::pow(float(std::lerp(raysOf(of) * up, inSky, sky)), 1 / screenGamma);
  };
  return {channel(color.x(), 0), channel(color.y(), 1), channel(color.z(), 1), color.w()};
}

double shortestSide(const QRectF& rect) { return std::min(rect.width(), rect.height()); }

}  // namespace

// Gives at least two entries, so that a gradient has both its ends even with one colour or none.
QList<QColor> ensureGradientColors(const QList<QColor>& colors, const QColor& fallback) {
  if (colors.size() > 1) return colors;
  return QList<QColor>(2, colors.isEmpty() ? fallback : colors.first());
}

QList<QColor> cardOrbColors(const QList<QColor>& colors, const QColor& fallback) {
  const QList<QColor> c =
      ensureGradientColors(colors.first(std::min<qsizetype>(colors.size(), 5)), fallback);
  if (c.size() < 4) return c;
  // Only the second and fourth change places; shorter lists keep their order.
  QList<QColor> result{c[0], c[3], c[2], c[1]};
  if (c.size() == 5) result.append(c[4]);
  return result;
}

QList<QColor> cardColorsForStyle(const QList<QColor>& colors, const QColor& fallback,
                                 CardAnimationStyle style) {
  switch (style) {
    case CardAnimationStyle::Dynamics:
    case CardAnimationStyle::ScatteredWithOrbs:
      return cardOrbColors(colors, fallback);
    case CardAnimationStyle::Scrolling:
      if (colors.size() > 1) return colors + QList<QColor>{colors.first()};  // Closes the loop.
      break;
    case CardAnimationStyle::Linear:
      break;
  }
  return ensureGradientColors(colors, fallback);
}

// Halfway from black to white is the root of 0.5, about 0.71, not 0.5. Opacity isn't light and is
// mixed evenly.
Tone mixLight(const Tone& from, const Tone& to, double t) {
  // A screen gives off about the square of its numbers.
  const double share = std::clamp(t, 0.0, 1.0);  // No curve is so exact, and roots are strict.
  const Tone light = mix(from * from, to * to, share);
  return {std::sqrt(light.x()), std::sqrt(light.y()), std::sqrt(light.z()),
          std::lerp(from.w(), to.w(), float(share))};
}

// Eases once here, so that at needs just a linear mix for each point. Three colours in 9 steps
// make 1 + 2 * 9 = 19 tones.
ColorRamp::ColorRamp(const QList<QColor>& colors, const QEasingCurve& ease, int steps) {
  if (colors.isEmpty()) return;
  tones_.push_back(toneOf(colors.first()));
  for (qsizetype j = 0; j + 1 < colors.size(); ++j) {
    for (int step = 1; step <= steps; ++step) {
      // The last step is set to 1, as the curve may miss it slightly and the colour itself has to
      // be hit.
      const double t = step == steps ? 1 : ease.valueForProgress(double(step) / steps);
      tones_.push_back(mixLight(toneOf(colors[j]), toneOf(colors[j + 1]), t));
    }
  }
}

Tone ColorRamp::at(double place) const {
  if (tones_.empty()) return {};
  const double index = std::clamp(place, 0.0, 1.0) * double(tones_.size() - 1);
  const auto before = size_t(index);
  // At place 1, or with a single tone, there is no next one to mix with.
  if (before + 1 >= tones_.size()) return tones_.back();
  return mix(tones_[before], tones_[before + 1], index - double(before));
}

// Runs to and fro without a seam: 0.75 and 1.25 give the same tone, and 2.25 is 0.25 again.
Tone ColorRamp::atMirrored(double place) const { return at(std::abs(std::remainder(place, 2.0))); }

ColorRamp ColorRamp::between(const ColorRamp& from, const ColorRamp& to, double t) {
  // An empty start has nothing to fade from. The finished ramp is returned itself, as sampling
  // could shave off its corners.
  if (from.tones_.empty() || t >= 1) return to;
  // A ring of four colours in 8 steps has 1 + 4 * 8 = 33 tones, so each of them is met exactly.
  constexpr int count = 33;
  ColorRamp result;
  for (int j = 0; j < count; ++j) {
    const double place = double(j) / (count - 1);
    result.tones_.push_back(mix(from.at(place), to.at(place), t));
  }
  return result;
}

// The power bends the places so that the one where the letters end becomes 0.5: for 0.6 it is
// about 1.36. The clamp keeps the logarithm away from 0, where the division would fail. Unlit, the
// ramp is empty and its tones are transparent.
ColorRamp buildShadeOverlayGradient(bool lit, double level, double letters) {
  if (!lit) return {};
  constexpr int stops = 20;
  // The middle of the shade comes where the letters end.
  const double bend = std::log(0.5) / std::log(std::clamp(letters, 0.4, 0.75));
  QList<QColor> blacks;
  for (int j = 0; j < stops; ++j) {
    const double alpha = shadeOverlayAlpha(level, std::pow(double(j) / (stops - 1), bend));
    blacks.append(QColor::fromRgbF(0, 0, 0, float(alpha)));
  }
  return {blacks, QEasingCurve::Linear, 1};
}

double lightOf(const Tone& color) {
  return 0.2126f * raysOf(color.x()) + 0.7152f * raysOf(color.y()) + 0.0722f * raysOf(color.z());
}

Tone readable(const Tone& color, double shade, double contrast, bool darkLetters) {
  // How much black brings a light down to what may be left. A quarter of the light needs 0.25 to
  // the power of 1 / 2.2, about 0.53 of the numbers, so 0.47 black.
  const auto shadeTo = [](double left, double light) {
    return 1 - std::pow(float(left / light), 1 / screenGamma);
  };
  const auto under = [](double black, const Tone& tone) {
    return over(Tone(0, 0, 0, float(black)), tone);
  };
  const double light = lightOf(color);
  // Contrast is the ratio of both lights after stray is added to each. At 4.5, white letters allow
  // a ground of up to 1.05 / 4.5 - 0.05, about 0.18, and dark ones need at least 0.054 * 4.5 -
  // 0.05, about 0.19.
  constexpr double stray = 0.05, white = 1 + stray, ink = 0.004 + stray;

  if (darkLetters) {
    const double least = ink * contrast - stray;
    // Dark letters limit the shade: it may take only the light that the contrast can spare.
    if (light >= least) return under(std::min(shade, double(shadeTo(least, light))), color);
    return brighter(color, light, least);
  }
  const double most = white / contrast - stray;
  if (light <= most) return under(shade, color);
  // Richer as it gets deeper, like thicker glass; mere black would make it muddy.
  const Tone glass = mix(color, color * color, 1.5 * shadeTo(most, light));
  // The glass may be dark enough already, which would make this negative. The hypotenuse below
  // isn't less than either part, so the contrast holds: 0.3 and 0.4 make 0.5.
  const double rest = std::max(0.0f, shadeTo(most, lightOf(glass)));
  // Nears that in a curve: a corner would be seen as a line.
  return under(std::min(1.0, std::hypot(shade, rest)), glass);
}

// Projects the point on the diagonal: 0 at the upper left, 1 at the lower right, and on a card of
// 200 by 100 the upper right is 0.8. Points outside go beyond that range, and an empty rect gives
// 0.
double alongDiagonal(const QRectF& rect, QPointF point) {
  const QPointF diagonal = rect.bottomRight() - rect.topLeft();
  const double length = QPointF::dotProduct(diagonal, diagonal);
  return length > 0 ? QPointF::dotProduct(point - rect.topLeft(), diagonal) / length : 0;
}

Tone Orb::over(const Tone& ground, QPointF point) const {
  static const ColorRamp fading({Qt::white, Qt::transparent}, softStep(), 9);
  const double away = std::hypot(point.x() - centre.x(), point.y() - centre.y());
  // The comparison also keeps a radius of 0 from being divided by.
  return away < radius ? mixLight(ground, tone, fading.at(away / radius).w()) : ground;
}

AmbientBlobs::AmbientBlobs(const QList<QColor>& colors, const QRectF& card, Milliseconds elapsed,
                           Milliseconds cycle) {
  const QList<QColor> ring = colors.isEmpty() ? QList<QColor>{darkFace} : colors;
  const double colorPhase = phase(elapsed, cycle);
  const double angle = 2 * std::numbers::pi * phase(elapsed, orbit);
  // Both centres circle at half the shorter side, always opposite each other. After 4.5 s they
  // have made an eighth of a turn and the radius is at its widest, 300; at 9 s it is back at 200.
  const double way = shortestSide(card) / 2;
  const double radius = cyclicRadius(phase(elapsed, pulse));
  ground_ = cyclicColor(ring, 1, colorPhase);
  first_ = {onCircle(card.center(), angle, way), radius, cyclicColor(ring, 0, colorPhase)};
  second_ = {onCircle(card.center(), angle + std::numbers::pi, way), radius,
             cyclicColor(ring, 2, colorPhase)};
}

Tone AmbientBlobs::at(QPointF point) const {
  return second_.over(first_.over(ground_, point), point);
}

ScatteredOrbs::ScatteredOrbs(const QList<QColor>& colors, const QColor& fallback,
                             const QRectF& card)
    : card_(card) {
  QList<QColor> base;
  // With fewer colours the missing ones are skipped: two give an even ground in the first and one
  // orb in the second.
  for (const int j : {0, 3, 4}) {
    if (j < colors.size()) base.append(colors[j]);
  }
  base_ = ColorRamp(ensureGradientColors(base, fallback), QEasingCurve::Linear, 1);
  const auto addOrb = [&](qsizetype color, double angle, double divisor) {
    if (color >= colors.size()) return;
    orbs_.push_back({onCircle(card.center(), angle, shortestSide(card) / 2), card.width() / divisor,
                     toneOf(colors[color])});
  };
  // y grows downwards, so this orb is at the upper right and the next, smaller one at the lower
  // left. Their order counts, as the later one is painted on top.
  addOrb(1, -std::numbers::pi / 4, 1.3);
  addOrb(2, 3 * std::numbers::pi / 4, 2);
}

Tone ScatteredOrbs::at(QPointF point) const {
  Tone tone = base_.at(alongDiagonal(card_, point));
  for (const Orb& orb : orbs_) tone = orb.over(tone, point);
  return tone;
}
