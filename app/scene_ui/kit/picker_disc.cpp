/*
 * Paints a colour wheel and, if wanted, its glow into pictures and shows them as textures. Changes
 * of properties, size, visibility or pixel ratio ask for a polish. updatePolish() then gets both
 * pictures through the engine's raster cache and calls update(), after which updatePaintNode()
 * turns them into nodes. disc_, glow_ and glowArea_ carry the result from one step to the other,
 * so they have to be complete before update().
 */
#include "picker_disc.h"

#include <QPainter>
#include <QQmlEngine>
#include <QQuickWindow>
#include <QSGImageNode>

#include "any_change.h"
#include "color_bridge.h"
#include "color_maths.h"
#include "soft_painting.h"
#include "static_picker_raster_cache.h"
#include "wheel_ring.h"

namespace {

constexpr double kGlowOpacity = 0.18;
// So faint a light has too few steps to be smooth: its picture is brighter than what is shown.
constexpr int kGlowGain = 3;

// Whites lie in rows, from the upper to the lower edge of a square; other colours around its
// centre.
QBrush lightOf(PickerDisc::Face face, const QList<QColor>& colors, const QRectF& square,
               double opacity = 1) {
  if (face != PickerDisc::White) return sweepBrush(colors, square.center(), opacity);
  QLinearGradient rows(square.topLeft(), square.bottomLeft());
  // The first colour lands at 0 and the last at 1; of 65 whites, number 32 lies at 0.5. It takes
  // at least two colours, since one alone would divide by zero.
  for (qsizetype i = 0; i < colors.size(); ++i) {
    QColor color = colors[i];
    color.setAlphaF(float(opacity));
    rows.setColorAt(double(i) / double(colors.size() - 1), color);
  }
  return rows;
}

// The colours are pure at the rim and white in the middle.
QBrush whiteMiddle(const QRectF& square) {
  QRadialGradient wash(square.center(), square.width() / 2);
  // One stop for each ninth of the radius. The last is fully transparent, so the colours painted
  // beneath stay pure at the rim.
  constexpr int opacities[] = {255, 250, 238, 225, 201, 174, 138, 100, 51, 0};
  for (int i = 0; i < 10; ++i) wash.setColorAt(i / 9.0, QColor(255, 255, 255, opacities[i]));
  return wash;
}

// How soft the glow of a disc is. It reaches one and a half times as far beyond its own width.
double glowBlur(PickerDisc::Face face) { return face == PickerDisc::White ? 70 : 75; }

QImage glowOf(double discRadius, PickerDisc::Face face, const QList<QColor>& colors,
              const QRectF& area, double scale) {
  // Sixteen bits a channel keep the steps of such faint light apart until it is made brighter.
  QImage glow((area.size() * scale).toSize(), QImage::Format_RGBA64_Premultiplied);
  glow.fill(Qt::transparent);
  QPainter painter(&glow);
  painter.scale(scale, scale);
  const double width = 1.15 * discRadius;
  const QPointF centre = area.center();
  const double reach = discRadius + width;
  // The rows of whites have to span the rings too. For a radius of 100 the reach is 215, while the
  // widest ring ends at about 201 before it is blurred.
  const QRectF square(centre - QPointF(reach, reach), centre + QPointF(reach, reach));
  const struct {
    double radius, thickness, sigma, opacity;
  } rings[] = {
      {discRadius + 0.25 * width, 1.25 * width, 1.15 * glowBlur(face), 0.45 * kGlowOpacity},
      {discRadius + 0.08 * width, 0.65 * width, 0.6 * glowBlur(face), 0.6 * kGlowOpacity},
      {discRadius + 4, 24, 14, 0.75 * kGlowOpacity}};
  // Wide, middle and narrow rings lie over each other, so the light is strongest near the rim and
  // fades outwards. For a radius of 100 their lines run at 128.75, 109.2 and 104.
  for (const auto& ring : rings) {
    paintSoftly(painter, area, ring.sigma, [&](QPainter& soft) {
      soft.setPen(QPen(lightOf(face, colors, square, ring.opacity), ring.thickness));
      soft.drawEllipse(centre, ring.radius, ring.radius);
    });
  }
  painter.end();
  return glow;
}

}  // namespace

PickerDisc::PickerDisc(QQuickItem* parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  // The slot is given as text, so the compiler won't notice when repaint() is renamed.
  onAnyChange(this, staticMetaObject, "repaint()");
}

QList<QColor> PickerDisc::colors() const {
  ColorBridge* bridge = ColorBridge::behind(this);
  if (face() == White) {
    QList<QColor> whites;
    constexpr int steps = 64;
    for (int i = 0; i <= steps; ++i) {
      // Runs from -1 at the upper edge over 0 at step 32 to 1 at the lower edge, which makes 65
      // whites.
      const QPointF point(0, 2.0 * i / steps - 1);
      whites.append(bridge ? bridge->temperatures.displayColorOrFallback(point)
                           : fallbackTemperaturePointToColor(point));
    }
    return whites;
  }
  // What the colour library knows comes first, then a ring built from the anchors. With neither, a
  // special wheel looks like the standard one.
  if (face() == Special) {
    const QList<QColor> known =
        bridge ? sampleWheelRing(bridge->mapper, paletteKey()) : QList<QColor>();
    if (!known.isEmpty()) return known;
    if (!paletteAnchors().isEmpty()) return buildWheelRingColors(paletteAnchors());
  }
  return defaultHueRing();
}

void PickerDisc::updatePolish() {
  QQmlEngine* engine = qmlEngine(this);
  // Giving up here loses nothing for a hidden or empty disc: becoming visible or getting a size
  // asks for another polish.
  if (!engine || !window() || !isVisible() || width() <= 0) return;
  StaticPickerRasterCache& cache = StaticPickerRasterCache::of(*engine);
  const double ratio = window()->effectiveDevicePixelRatio();
  const QRectF square(0, 0, width(), width());
  const QString palette = face() != Special        ? QString()
                          : paletteKey().isEmpty() ? cacheKey(paletteAnchors())
                                                   : paletteKey();
  // Face, width and palette each change the picture, so each is part of its name. A standard wheel
  // 280 wide is "0:280:".
  const QString name = QStringLiteral("%1:%2:%3").arg(face()).arg(width()).arg(palette);
  disc_ = cache.picture("wheel:" + name, square.size(), ratio, [&](QPainter& painter) {
    painter.setPen(Qt::NoPen);
    painter.setBrush(lightOf(face(), colors(), square));
    painter.drawEllipse(square);
    if (face() == White) return;
    painter.setBrush(whiteMiddle(square));
    painter.drawEllipse(square);
  });
  // Without this, the old glow would stay after glows is switched off.
  glow_ = {};
  if (glows()) {
    // The same 1.15 radii as in glowOf(), and room for the blur. A wheel 200 wide gets 115 + 112.5
    // = 227.5 on each side.
    const double beyond = 1.15 * width() / 2 + 1.5 * glowBlur(face());
    glowArea_ = square.adjusted(-beyond, -beyond, beyond, beyond);
    // Light this soft needs no more.
    constexpr double enough = 0.25;
    glow_ = cache.picture("glow:" + name, glowArea_.size(), enough, [&](QPainter& painter) {
      const QRectF page({}, glowArea_.size());
      const QImage glow = glowOf(width() / 2, face(), colors(), page, enough);
      painter.setCompositionMode(QPainter::CompositionMode_Plus);
      // Adds the light up three times; updatePaintNode() shows the sum at a third, which gives the
      // faint glow finer steps.
      for (int i = 0; i < kGlowGain; ++i) painter.drawImage(page, glow);
    });
  }
  update();
}

QSGNode* PickerDisc::updatePaintNode(QSGNode* node, UpdatePaintNodeData*) {
  // Built anew each time. The old image nodes own their textures, so these go with them.
  delete node;
  if (disc_.isNull()) return nullptr;
  node = new QSGNode;
  const struct {
    const QImage& image;
    QRectF area;
    double opacity;
  } layers[] = {{glow_, glowArea_, 1.0 / kGlowGain}, {disc_, {0, 0, width(), width()}, 1}};
  // The glow comes first and so lies beneath the disc.
  for (const auto& [image, area, opacity] : layers) {
    if (image.isNull()) continue;
    QSGImageNode* picture = window()->createImageNode();
    picture->setOwnsTexture(true);
    picture->setTexture(window()->createTextureFromImage(image));
    picture->setRect(area);
    picture->setFiltering(QSGTexture::Linear);
    auto* layer = new QSGOpacityNode;
    layer->setOpacity(opacity);
    layer->appendChildNode(picture);
    node->appendChildNode(layer);
  }
  return node;
}

void PickerDisc::geometryChange(const QRectF& now, const QRectF& before) {
  QQuickItem::geometryChange(now, before);
  if (now.size() != before.size()) polish();
}

void PickerDisc::itemChange(ItemChange change, const ItemChangeData& data) {
  QQuickItem::itemChange(change, data);
  // The disc is painted for one pixel ratio and would be blurred or needlessly large at another.
  if (change == ItemVisibleHasChanged || change == ItemDevicePixelRatioHasChanged) polish();
}

#include "moc_picker_disc.cpp"
