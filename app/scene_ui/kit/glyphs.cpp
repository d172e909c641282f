#include "glyphs.h"

#include <QPainter>
#include <QPainterPath>
#include <algorithm>
#include <array>
#include <cmath>

#include "device_kind.h"

Glyph::Glyph(QSizeF size, QQuickItem* parent) : QQuickPaintedItem(parent) {
  setAntialiasing(true);
  setImplicitSize(size.width(), size.height());
  connect(this, &Glyph::lookChanged, this, [this] { update(); });
}

void MountingIcon::paint(QPainter* painter) {
  const double w = width();
  const double h = height();
  const double cx = w / 2;
  const double cy = h / 2;
  const auto light = [&](QPointF from, QPointF to) {
    painter->setPen(roundPen(Qt::white, 2));
    painter->drawLine(from, to);
  };
  const auto screen = [&](QPointF from, QPointF to) {
    painter->setPen(roundPen(faded(Qt::white, 0.35), 2));
    painter->drawLine(from, to);
  };
  const auto cable = [&](QPointF place) {
    painter->setPen(Qt::NoPen);
    painter->setBrush(QColor(0, 122, 255));
    painter->drawEllipse(place, 3.2, 3.2);
  };
  const auto besideScreen = [&](double cableY) {
    light({cx, 8}, {cx, h - 3});
    screen({4, 4}, {w - 4, 4});
    cable({cx, cableY});
  };
  switch (option_) {
    case LyingFlat:
      light({3, cy + 4}, {w - 3, cy + 4});
      light({3, cy + 4}, {8, cy - 1});
      return light({w - 3, cy + 4}, {w - 8, cy - 1});
    case Upright:
      light({cx, 2}, {cx, h - 2});
      return screen({cx - 5, h - 2}, {cx + 5, h - 2});
    case Parallel:
      light({4, h - 5}, {w - 4, h - 5});
      return screen({4, 5}, {w - 4, 5});
    case Perpendicular:
      light({cx, 8}, {cx, h - 2});
      return screen({4, 4}, {w - 4, 4});
    case PlugLeft:
      light({4, cy}, {w - 4, cy});
      return cable({5, cy});
    case PlugRight:
      light({4, cy}, {w - 4, cy});
      return cable({w - 5, cy});
    case PlugTowards:
      return besideScreen(8);
    case PlugAway:
      return besideScreen(h - 3);
    case PlugTop:
      light({cx, 3}, {cx, h - 3});
      return cable({cx, 3});
    case PlugBottom:
      light({cx, 3}, {cx, h - 3});
      return cable({cx, h - 3});
  }
}

void SensitivityWave::paint(QPainter* painter) {
  struct Wave {
    double height;
    double cycles;
  };
  constexpr std::array<Wave, 4> waves{{{2, 1}, {6.5, 1}, {11, 1.25}, {12, 2.2}}};
  const Wave wave = level_ >= 1 && level_ <= 3 ? waves[size_t(level_) - 1] : waves.back();
  constexpr double margin = 6;
  const double length = width() - 2 * margin;
  QPainterPath path;
  for (int x = 0; x <= length; ++x) {
    const double way = x / length;
    const double y =
        height() / 2 - std::sin(M_PI * way) * wave.height * std::sin(2 * M_PI * wave.cycles * way);
    x == 0 ? path.moveTo(x + margin, y) : path.lineTo(x + margin, y);
  }

  // A blurred stroke: many thin ones on top of each other, each a little wider.
  const QColor glow = active_ ? QColor(47, 107, 255) : QColor(Qt::white);
  const double strength = active_ ? 0.6 : 0.12;
  const double thickness = active_ ? 7 : 4.5;
  const double blur = active_ ? 5 : 2.5;
  constexpr int rings = 8;
  for (int ring = 0; ring < rings; ++ring) {
    const double reach = thickness + 2 * blur * (double(ring) / (rings - 1) * 2 - 1);
    if (reach > 0) painter->strokePath(path, roundPen(faded(glow, strength / rings), reach));
  }
  painter->strokePath(path, roundPen(faded(Qt::white, active_ ? 1 : 0.65), active_ ? 3.8 : 2.8));
}

void ProgressRing::paint(QPainter* painter) {
  const QRectF ring = boundingRect().adjusted(2, 2, -2, -2);
  painter->setPen(roundPen(faded(Qt::white, 0.25), 3));
  painter->drawEllipse(ring);
  painter->setPen(roundPen(Qt::white, 3));
  constexpr int degree = 16;
  painter->drawArc(ring, 90 * degree, -qRound(std::clamp(value_, 0.0, 1.0) * 360 * degree));
}

#include "moc_glyphs.cpp"
