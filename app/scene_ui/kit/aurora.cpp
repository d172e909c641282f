/*
 * Paints drifting curtains of light whose strength follows six levels. While motion runs, the
 * window's PreviewClock calls tick, which lets drive_ ease its levels and colours towards the
 * properties and asks for a repaint. updatePaintNode then hands paintSoftShape a function that
 * works out the tone of a point from drive_ and the focus point. syncAnimationTicker decides
 * whether the clock is listened to, so whatever bears on that has to end up there.
 */
#include "aurora.h"

#include <algorithm>
#include <cmath>

#include "any_change.h"
#include "oklab.h"
#include "preview_clock.h"
#include "soft_shape.h"
#include "ui_prefs_in_qml.h"

void AuroraDrive::advance(double elapsedSeconds, const std::array<double, 6>& targets,
                          const QList<QColor>& palette) {
  const double step = std::min(elapsedSeconds, 0.05);  // A long frame makes no jump.
  seconds += step;
  // The share of the remaining way that one step covers, independent of the frame rate: at speed
  // 32, 16 ms cover 1 - exp(-0.512), about 40 %, and two steps of 8 ms come to the same.
  const auto share = [step](double speed) { return 1 - std::exp(-speed * step); };
  for (size_t j = 0; j < levels.size(); ++j) {
    constexpr size_t beat = 4;  // Follows more closely than the others.
    const bool rises = levels[j] < targets[j];
    const double speed = j == beat ? (rises ? 48 : 28) : (rises ? 32 : 14);
    levels[j] += (targets[j] - levels[j]) * share(speed);
  }
  const QList<QColor> wanted = blendPaletteOklab(palette, 4);
  if (colors.isEmpty()) colors = wanted;
  for (qsizetype j = 0; j < colors.size(); ++j) {
    colors[j] = blendColorsOklch(colors[j], wanted[j], share(10));
  }
}

Aurora::Aurora(QQuickItem* parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  // The slot is looked up by this text, so a rename has to reach it too. Visibility and window
  // belong to QQuickItem and come through itemChange instead.
  onAnyChange(this, staticMetaObject, "syncAnimationTicker()");
}

void Aurora::componentComplete() {
  QQuickItem::componentComplete();
  followReducedMotion(*this, [this](bool isReduced) {
    reducedMotion_ = isReduced;
    syncAnimationTicker();
  });
  syncAnimationTicker();
}

void Aurora::itemChange(ItemChange change, const ItemChangeData& data) {
  QQuickItem::itemChange(change, data);
  // Has to come before the sync, which subscribes only when no subscription is active.
  if (change == ItemSceneChange) ticks_.end();  // Each window has its own.
  if (change == ItemSceneChange || change == ItemVisibleHasChanged) syncAnimationTicker();
}

void Aurora::syncAnimationTicker() {
  if (!isComponentComplete()) return;
  const bool runs = active() && isVisible() && window() && !reducedMotion_;
  if (runs && !ticks_.isActive()) {
    // tick restarts this timer, so it has to run before the first tick; starting it afresh also
    // keeps the pause out of the first step.
    sinceFrame_.start();
    ticks_ = PreviewClock::of(*window()).listen([this] { tick(); });
  } else if (!runs) {
    ticks_.end();
    // No tick eases the colours now, so a new palette has to show at once. Levels and seconds
    // stay, and motion goes on from there.
    drive_.colors = blendPaletteOklab(palette(), 4);
    update();
  }
}

std::array<double, 6> Aurora::targets() const {
  std::array<double, 6> result{};
  const QList<double> values = active() ? levels() : QList<double>();
  // Missing levels stay 0, and a seventh is ignored.
  std::copy_n(values.begin(), std::min<qsizetype>(values.size(), 6), result.begin());
  return result;
}

void Aurora::tick() {
  drive_.advance(double(sinceFrame_.restart()) / 1000, targets(), palette());
  update();
}

QSGNode* Aurora::updatePaintNode(QSGNode* node, UpdatePaintNodeData*) {
  const QRectF area = boundingRect();
  if (drive_.colors.size() < 4) return paintSoftShape(node, window(), {});
  struct Veil {
    Tone tone;
    double light, x, y, width, height;
  };
  std::array<Veil, 4> veils;
  const double time = drive_.seconds;
  for (size_t j = 0; j < veils.size(); ++j) {
    const double level = drive_.levels[j];
    // Own pace and phase for each veil, so that they don't sway in step. Their centres lie 0.39
    // and 0.13 of the width to either side of the focus point.
    const double drift = time * (0.11 + 0.03 * double(j)) + 1.7 * double(j);
    veils[j] = {toneOf(drive_.colors[qsizetype(j)]),
                0.26 + 0.6 * level,
                focusPoint().x() + (double(j) - 1.5) * 0.26 + 0.16 * std::sin(drift),
                focusPoint().y() + 0.05 * std::cos(1.3 * drift),
                0.2 + 0.1 * level,
                0.2 + 0.16 * level};
  }
  const Tone ground = toneOf(QColor(0x0B, 0x13, 0x1C));
  const double beat = drive_.levels[4];
  const double shimmer = 0.1 + 0.25 * drive_.levels[5];
  const auto toneAt = [&](QPointF point) {
    const double x = (point.x() - area.x()) / area.width();
    const double y = (point.y() - area.y()) / area.height();
    // The tiny start avoids 0 / 0 where every veil is too far away to count.
    double light = 0, shares = 1e-30;
    Tone color;
    for (const Veil& veil : veils) {
      // Hangs down like a curtain: steep above, long below.
      const double down = (y - veil.y) / (y < veil.y ? 0.6 * veil.height : 1.5 * veil.height);
      const double side = (x - veil.x - 0.06 * std::sin(5 * y + time * 0.5)) / veil.width;
      const double here = veil.light * std::exp(-side * side - down * down);
      // The stronger veil has its colour: orange and turquoise in equal parts would be olive.
      light += here;
      // Squares favour the stronger one: veils of 0.6 and 0.2 weigh 0.36 and 0.04, so the first
      // gives 90 % of the colour.
      shares += here * here;
      color += veil.tone * float(here * here);
    }
    const double folds = std::sin(17 * x + 2.2 * std::sin(3 * y + 0.4 * time) + 0.6 * time);
    // Both ways are measured in widths, which keeps the glow round on an area that isn't square.
    const QPointF way(x - focusPoint().x(), (y - focusPoint().y()) * area.height() / area.width());
    const double glow = beat * 0.35 * std::exp(-12 * QPointF::dotProduct(way, way));
    // Lights add up without ever burning out.
    const double shine = 1 - std::exp(-1.25 * light * (1 + shimmer * folds + glow));
    // Pale colours are muddy in the dark, so most of their white goes.
    color /= float(shares);
    const float highest = std::max({color.x(), color.y(), color.z(), 1e-6f});
    const float white = 0.75f * std::min({color.x(), color.y(), color.z()});
    const double brightness = std::pow(highest, 0.4);  // The levels tell it already.
    const auto lit = [&](float channel, float dark) {
      // The strongest channel stays at 1 and the others sink: 1, 0.6, 0.4 has a white of 0.3 and
      // becomes 1, 0.43, 0.14 before the power, which deepens colours further where little shines.
      // Without shine only the ground is left.
      const double deep = std::pow((channel - white) / (highest - white), 1.8 - 0.8 * shine);
      return dark + float(shine * brightness * deep) * (1 - dark);
    };
    return Tone(lit(color.x(), ground.x()), lit(color.y(), ground.y()), lit(color.z(), ground.z()),
                1);
  };
  return paintSoftShape(node, window(),
                        {.shape = area, .isGround = true, .cell = {14, 14}, .toneAt = toneAt});
}

#include "moc_aurora.cpp"
