#include "gradient_face.h"

#include <QQuickWindow>
#include <algorithm>
#include <array>
#include <cmath>

#include "any_change.h"
#include "shade.h"
#include "ui_prefs_in_qml.h"

namespace {

const QList<QColor> darkFace{QColor(0x26, 0x28, 0x2C), QColor(0x24, 0x26, 0x2A)};
constexpr int fadeMilliseconds = 320;
constexpr int inkMilliseconds = 150;

ColorRamp rampOf(const QList<QColor>& colors, bool flows) {
  static const QEasingCurve calm = cubicBezier(0.42, 0, 0.58, 1);
  static const QEasingCurve flowing = cubicBezier(0.2, 0, 0.8, 1);
  return flows ? ColorRamp(colors, flowing, 4) : ColorRamp(colors, calm, 5);
}

// A light that glows grey is a white one. How bright it is, the shade tells.
QList<QColor> atFullLight(QList<QColor> colors) {
  for (QColor& color : colors) {
    if (color.value() < 255) color.setHsvF(color.hsvHueF(), color.hsvSaturationF(), 1);
  }
  return colors;
}

}  // namespace

GradientFace::GradientFace(QQuickItem* parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  fade_.setDuration(fadeMilliseconds);
  fade_.setStartValue(0.0);
  fade_.setEndValue(1.0);
  fade_.setEasingCurve(cubicBezier(0.215, 0.61, 0.355, 1));
  connect(&fade_, &QVariantAnimation::valueChanged, this, &QQuickItem::update);
  inking_.setDuration(inkMilliseconds);
  inking_.setStartValue(0.0);
  inking_.setEndValue(1.0);
  inking_.setEasingCurve(cubicBezier(0.9, 0, 0.1, 1));  // Between white and dark, nobody can read.
  connect(&inking_, &QVariantAnimation::valueChanged, this, &QQuickItem::update);
  connect(&inking_, &QVariantAnimation::valueChanged, this, &GradientFace::inkChanged);
}

void GradientFace::componentComplete() {
  QQuickItem::componentComplete();
  followReducedMotion(*this, [this](bool isReduced) {
    reducedMotion_ = isReduced;
    updateMotion();
  });
  onAnyChange(this, staticMetaObject, "changeLook()");
}

void GradientFace::geometryChange(const QRectF& now, const QRectF& before) {
  QQuickItem::geometryChange(now, before);
  changeLook();
}

void GradientFace::updatePolish() {
  if (size().isEmpty()) return;
  const bool shows = lit() && (!colors().isEmpty() || fallback().alpha() > 0);
  const QList<QColor> wanted = shaded() ? atFullLight(colors()) : colors();
  fadeTo(shows ? cardColorsForStyle(wanted, fallback(), CardAnimationStyle(style())) : darkFace);
  shade_ = buildShadeOverlayGradient(shows && shaded(), brightness(), lettersEnd() / height());
  chooseInk();
  updateMotion();
  update();
}

void GradientFace::fadeTo(const QList<QColor>& colors) {
  if (colors != shown_) {
    const double t = fadeProgress();
    rampBefore_ = ColorRamp::between(rampBefore_, ramp_, t);
    shadeBefore_ = ColorRamp::between(shadeBefore_, shade_, t);
    fade_.stop();
    if (changesSoftly()) fade_.start();
  }
  shown_ = colors;
  ramp_ = rampOf(shown_, style() == Scrolling);
}

void GradientFace::chooseInk() {
  constexpr double reachesFoot = 0.4;  // So bright, or brighter.
  const bool light = lettersFrom() > 0 && prefersDarkForeground();
  const bool lightFoot = light && brightness() >= reachesFoot;
  if (light == light_ && lightFoot == lightFoot_) return;
  lightFoot_ = lightFoot;
  if (std::exchange(light_, light) != light) {
    inking_.setDirection(light ? QAbstractAnimation::Forward : QAbstractAnimation::Backward);
    inking_.start();
    if (!changesSoftly()) inking_.setCurrentTime(light ? inkMilliseconds : 0);
  }
  emit lightChanged();
}

// Whether dark letters leave the colours behind them more as they are than white ones do.
bool GradientFace::prefersDarkForeground() const {
  const auto colors = colorsAt(boundingRect());
  double gain = 0;
  for (const double across : {0.1, 0.37, 0.63, 0.9}) {
    for (const double down : {0.2, 0.8}) {
      const double y = std::lerp(lettersFrom(), lettersEnd(), down);
      const double light = lightOf(colors({across * width(), y}));
      // On a light of 0.19 both can be read. It matters less when it is darker: blue only becomes
      // the blue of the sky under dark letters, while yellow is mud under white ones.
      gain += (light - 0.19) * (light < 0.19 ? 0.5 : 1) / 8;
    }
  }
  // What is only a little better would make letters flicker over moving colours.
  constexpr double even = 0.08, slack = 0.015;
  return gain > (light_ ? even - slack : even + slack);
}

QColor GradientFace::ink() const {
  static const Tone white = toneOf(Qt::white),
                    dark = toneOf(QColor(10, 13, 16));  // As the theme's.
  const Tone ink = mix(white, dark, inking_.currentValue().toDouble());
  return QColor::fromRgbF(ink.x(), ink.y(), ink.z());
}

// How clearly letters have to stand out at a height.
double GradientFace::contrastAt(double y, bool darkLetters) const {
  constexpr double none = 1, forSigns = 3.2, forLetters = 4.7;  // Some more than is asked for.
  const double above = std::clamp(1 - y / lettersFrom(), 0.0, 1.0);
  if (above > 0) return std::lerp(none, forLetters, 1 - above * above * above);
  // Below dark letters the light may end soon. White ones would stand in a stripe.
  const double way = std::max(1.0, (height() - lettersEnd()) * (darkLetters ? 0.5 : 1));
  const double below = std::clamp((y - lettersEnd()) / way, 0.0, 1.0);
  return std::lerp(forLetters, hasSlider() && lightFoot_ ? forSigns : none, below * below);
}

void GradientFace::itemChange(ItemChange change, const ItemChangeData& data) {
  QQuickItem::itemChange(change, data);
  if (change == ItemVisibleHasChanged || change == ItemSceneChange) updateMotion();
}

void GradientFace::updateMotion() {
  const bool hasColors =
      std::ranges::any_of(shown_, [&](const QColor& color) { return color != shown_.first(); });
  const bool moves = lit() && hasColors && !colors().isEmpty() && !reducedMotion_ && isVisible() &&
                     (style() == Dynamics || style() == Scrolling);
  if (!moves || !window()) {
    beat_.end();
  } else if (!beat_.isActive()) {
    PreviewClock& clock = PreviewClock::of(*window());
    elapsed_ = clock.elapsed();
    beat_ = clock.listen([this] { tick(); });
  }
}

void GradientFace::tick() {
  const auto now = PreviewClock::of(*window()).elapsed();
  constexpr PreviewClock::Milliseconds quickest(2400), slowest(36000);
  way_ += (now - elapsed_) / std::clamp(PreviewClock::Milliseconds(period()), quickest, slowest);
  elapsed_ = now;
  if (!isInWindow()) return;
  constexpr PreviewClock::Milliseconds soonEnough(200);
  if (now - inkChosen_ > soonEnough) {
    inkChosen_ = now;
    chooseInk();
  }
  update();
}

// A long list keeps cards alive beyond its edges.
bool GradientFace::isInWindow() const {
  return mapRectToScene(boundingRect()).intersects(QRectF({}, window()->size()));
}

std::function<Tone(QPointF)> GradientFace::colorsAt(const QRectF& card) const {
  const bool isDark = shown_ == darkFace;
  if (style() == Dynamics && shown_.size() > 1 && !isDark) {
    const PreviewClock::Milliseconds cycle(period());
    return [blobs = AmbientBlobs(shown_, card, elapsed_, cycle)](QPointF p) { return blobs.at(p); };
  }
  if (style() == ScatteredWithOrbs && !isDark) {
    return [orbs = ScatteredOrbs(shown_, fallback(), card)](QPointF p) { return orbs.at(p); };
  }
  if (style() == Scrolling && !isDark) {
    return [this, card](QPointF p) { return ramp_.atMirrored(alongDiagonal(card, p) + 2 * way_); };
  }
  return [this, card](QPointF p) { return ramp_.at(alongDiagonal(card, p)); };
}

double GradientFace::fadeProgress() const {
  return fade_.state() == QAbstractAnimation::Running ? fade_.currentValue().toDouble() : 1;
}

QSGNode* GradientFace::updatePaintNode(QSGNode* node, UpdatePaintNodeData*) {
  isDrawn_ = true;
  const QRectF card = boundingRect();
  const auto colors = colorsAt(card);
  const double t = fadeProgress();
  const bool hasLetters = shaded() && lettersFrom() > 0;
  const double ink = inking_.currentValue().toDouble();
  double row = NAN;  // Points come row by row.
  std::array<double, 2> contrasts{};
  const auto under = [&](const ColorRamp& shade, const Tone& color, double y) {
    const Tone black = shade.at((y - card.y()) / card.height());
    if (!hasLetters) return over(black, color);
    if (std::exchange(row, y) != y) contrasts = {contrastAt(y, false), contrastAt(y, true)};
    const auto below = [&](bool darkLetters) {
      return readable(color, black.w(), contrasts[darkLetters], darkLetters);
    };
    return ink <= 0 ? below(false) : ink >= 1 ? below(true) : mix(below(false), below(true), ink);
  };
  // The shade goes with the colours that it lay on: a dim light that is switched off never flashes.
  const auto toneAt = [&](QPointF point) {
    const Tone now = under(shade_, colors(point), point.y());
    if (t >= 1) return now;
    const Tone before = rampBefore_.at(alongDiagonal(card, point));
    return mix(under(shadeBefore_, before, point.y()), now, t);
  };
  return paintSoftShape(node, window(), {.shape = card, .radius = radius(), .toneAt = toneAt});
}

#include "moc_gradient_face.cpp"
