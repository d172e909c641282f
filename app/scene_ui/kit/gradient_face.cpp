#include "gradient_face.h"

#include <QQuickWindow>
#include <algorithm>

#include "any_change.h"
#include "shade.h"
#include "ui_prefs_in_qml.h"

namespace {

const QList<QColor> darkFace{QColor(0x26, 0x28, 0x2C), QColor(0x24, 0x26, 0x2A)};
constexpr int fadeMilliseconds = 320;

ColorRamp rampOf(const QList<QColor>& colors, bool flows) {
  static const QEasingCurve calm = cubicBezier(0.42, 0, 0.58, 1);
  static const QEasingCurve flowing = cubicBezier(0.2, 0, 0.8, 1);
  return flows ? ColorRamp(colors, flowing, 4) : ColorRamp(colors, calm, 5);
}

}  // namespace

GradientFace::GradientFace(QQuickItem* parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  fade_.setDuration(fadeMilliseconds);
  fade_.setStartValue(0.0);
  fade_.setEndValue(1.0);
  fade_.setEasingCurve(cubicBezier(0.215, 0.61, 0.355, 1));
  connect(&fade_, &QVariantAnimation::valueChanged, this, &QQuickItem::update);
}

void GradientFace::componentComplete() {
  QQuickItem::componentComplete();
  followReducedMotion(*this, [this](bool isReduced) {
    reducedMotion_ = isReduced;
    updateMotion();
  });
  onAnyChange(this, staticMetaObject, "changeLook()");
  changeLook();
}

void GradientFace::changeLook() {
  const bool shows = lit() && (!colors().isEmpty() || fallback().alpha() > 0);
  const QList<QColor> wanted =
      shows ? cardColorsForStyle(colors(), fallback(), CardAnimationStyle(style())) : darkFace;
  const ShadeVariant variant = header() ? ShadeVariant::Header : ShadeVariant::Card;
  const bool light = shaded() && prefersDarkForeground(wanted, shows);
  fadeTo(wanted, light);
  shade_ = buildShadeOverlayGradient(shows && shaded(), brightness(), variant);
  if (std::exchange(light_, light) != light) emit lightChanged();
  updateMotion();
  update();
}

void GradientFace::fadeTo(const QList<QColor>& colors, bool light) {
  const bool isFirst = shown_.isEmpty();
  const bool turns = light != light_ && fade_.state() != QAbstractAnimation::Running;
  if (colors != shown_ || turns) {
    const double t = fadeProgress();
    recolors_ = colors != shown_;
    lightBefore_ = light_;
    rampBefore_ = ColorRamp::between(rampBefore_, ramp_, t);
    shadeBefore_ = ColorRamp::between(shadeBefore_, shade_, t);
    fade_.stop();
    if (!isFirst && isVisible() && !reducedMotion_) fade_.start();
  }
  shown_ = colors;
  ramp_ = rampOf(shown_, style() == Scrolling);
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
  if (isInWindow()) update();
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
  const QRectF card = boundingRect();
  const auto colors = colorsAt(card);
  const double t = fadeProgress();
  const bool hasLetters = shaded() && lettersFrom() > 0;
  const auto under = [&](const ColorRamp& shade, const Tone& color, double y, bool darkLetters) {
    const Tone black = shade.at((y - card.y()) / card.height());
    if (!hasLetters) return over(black, color);
    const double above = std::clamp(1 - y / lettersFrom(), 0.0, 1.0);
    // White letters would stand in a stripe if the face were paler again below them.
    const double below = darkLetters ? std::clamp((y - lettersTo()) / 40, 0.0, 1.0) : 0;
    constexpr double enough = 4.7;  // 4.5, and some for what is only estimated.
    const double contrast = std::lerp(1, enough, (1 - above * above) * (1 - below * below));
    return readable(color, black.w(), contrast, darkLetters);
  };
  // The shade goes with the colours that it lay on: a dim light that is switched off never flashes.
  const auto toneAt = [&](QPointF point) {
    const Tone color = colors(point);
    const Tone now = under(shade_, color, point.y(), light_);
    if (t >= 1) return now;
    const Tone before = recolors_ ? rampBefore_.at(alongDiagonal(card, point)) : color;
    return mix(under(shadeBefore_, before, point.y(), lightBefore_), now, t);
  };
  return paintSoftShape(node, window(), {.shape = card, .radius = radius(), .toneAt = toneAt});
}

#include "moc_gradient_face.cpp"
