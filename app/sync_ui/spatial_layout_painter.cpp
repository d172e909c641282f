/*
 * Paints the lights of a spatial layout onto a transparent item, projecting their room coordinates
 * to the canvas. Each paint() copies the placements, narrows them to one light if asked, and hands
 * them to a short-lived RoomFrame. That draws shadows, then stems, then lights, each layer over
 * the one before. How strongly a light is shown comes from the highlights if they are set,
 * otherwise from the selection, and it turns a round point into a coloured tube. Changes to the
 * painter's adjustable properties and to the highlight time ask for a new paint.
 */
#include "spatial_layout_painter.h"

#include <QLineF>
#include <QPainter>
#include <QPainterPath>

#include "device_kind.h"
#include "layout_preview_colors.h"
#include "room_projection.h"
#include "soft_painting.h"

namespace {

const QColor kShade(10, 13, 16);
const QColor kCapDot(20, 21, 35);

// The same in one colour, out of focus.
void paintBlurred(QPainter& painter, const QRectF& core, double sigma,
                  const std::function<void(QPainter&)>& paint) {
  // A Gaussian blur has all but faded three sigmas out, so a sigma of 4 needs 12 pixels on each
  // side to avoid a visible cut.
  const double margin = 3 * sigma;
  paintSoftly(painter, core.adjusted(-margin, -margin, margin, margin), sigma, paint);
}

void drawBlurredLine(QPainter& painter, const QLineF& line, const QBrush& brush, double width,
                     double sigma) {
  const double half = width / 2;
  // The line may run in any direction, so the rectangle is normalized before it grows. Half the
  // width makes room for the stroke and its round caps, even where a level line gives a rectangle
  // without height.
  const QRectF core = QRectF(line.p1(), line.p2()).normalized().adjusted(-half, -half, half, half);
  paintBlurred(painter, core, sigma, [&](QPainter& soft) {
    soft.setPen(QPen(brush, width, Qt::SolidLine, Qt::RoundCap));
    soft.drawLine(line);
  });
}

void drawBlurredEllipse(QPainter& painter, const QRectF& rect, const QColor& color, double sigma) {
  paintBlurred(painter, rect, sigma, [&](QPainter& soft) {
    soft.setPen(Qt::NoPen);
    soft.setBrush(color);
    soft.drawEllipse(rect);
  });
}

QRectF around(QPointF centre, double halfWidth, double halfHeight) {
  return {centre.x() - halfWidth, centre.y() - halfHeight, 2 * halfWidth, 2 * halfHeight};
}

// One frame: everything that the drawing of a light needs to know.
class RoomFrame {
 public:
  // Keeps references to the painter and the item, so a frame must not outlive the paint() that
  // made it.
  RoomFrame(QPainter& painter, QSizeF canvas, const SpatialLayoutPainter& look,
            const LayoutDeviceListState* highlights)
      : painter_(painter),
        canvas_(canvas),
        look_(look),
        highlights_(highlights),
        mode_(look.session().mode) {}

  void draw(const PlacementList& placements) {
    for (const auto& placement : placements) drawShadow(placement);
    for (const auto& placement : placements) drawStem(placement);
    // Two passes put the selected light on top of the others wherever they overlap, whatever its
    // place in the list.
    for (const bool selected : {false, true}) {
      for (const auto& placement : placements) {
        if (isSelected(placement) == selected) drawLight(placement);
      }
    }
  }

 private:
  bool isSelected(const SpatialPlacement& placement) const {
    return placement.deviceId() == look_.selectedDeviceId();
  }
  double emphasisOf(const SpatialPlacement& placement) const {
    // Without highlights the selection itself is the number: 1 for the selected light, 0 for the
    // rest.
    return highlights_ ? highlights_->highlightOf(placement.deviceId()) : isSelected(placement);
  }
  QPointF canvasPoint(const Vector3D& point) const { return projectSpatialPoint(point, canvas_); }
  // The floor is at z = -1, so this is the point straight below the given one.
  QPointF floorPoint(const Vector3D& point) const { return canvasPoint({point.x, point.y, -1}); }

  static bool isLong(const SpatialPlacement& placement) {
    return placement.hasMultipleLightPoints() || placement.hasStraightChannelLine();
  }

  void drawShadow(const SpatialPlacement& placement) {
    // In this mode the strip is drawn as a marker at the screen's place, not at its own position,
    // so a shadow there would belong to nothing.
    if (placement.isFixedTvStrip(mode_)) return;
    const bool selected = isSelected(placement);
    const QColor color = faded(Qt::black, selected ? 0.24 : 0.12);
    constexpr double sigma = 4;
    const bool isLamp = placement.kind == SpatialDeviceKind::FloorLamp ||
                        placement.kind == SpatialDeviceKind::DeskLamp;
    // A selected long light throws a shadow along its whole reach. Lamps and upright lights stand
    // over one spot and get the ellipse below.
    if (selected && isLong(placement) && !isLamp &&
        placement.mountingPose != MountingPose::Upright) {
      const Span3D reach = placement.defaultSpan();
      const QLineF line(floorPoint(reach.start), floorPoint(reach.end));
      // A reach that projects to 4 pixels or less would be a mere dot, so it falls through to the
      // ellipse.
      if (line.length() > 4) return drawBlurredLine(painter_, line, color, 9, sigma);
    }
    const QPointF place = floorPoint(placement.position);
    drawBlurredEllipse(painter_, selected ? around(place, 10, 3.75) : around(place, 8, 3), color,
                       sigma);
  }

  void drawStem(const SpatialPlacement& placement) {
    if (!look_.heightView() || placement.isFixedTvStrip(mode_)) return;
    const QLineF stem(floorPoint(placement.position), canvasPoint(placement.position));
    // A light this close to the floor has no visible stem.
    if (stem.length() < 1.5) return;
    const bool selected = isSelected(placement);
    // A wide soft line first, then a thin sharp one over it, which gives the stem its glow.
    drawBlurredLine(painter_, stem, faded(Qt::white, selected ? 0.52 : 0.24), selected ? 2.4 : 1.6,
                    2.5);
    painter_.setPen(roundPen(faded(Qt::white, selected ? 0.75 : 0.35), selected ? 1.2 : 0.8));
    painter_.drawLine(stem);
  }

  void drawLight(const SpatialPlacement& placement) {
    const bool selected = isSelected(placement);
    if (placement.isFixedTvStrip(mode_)) return drawTvMarker(selected);
    const double emphasis = emphasisOf(placement);
    const QColor base = mixColors(kOtherLight, kSelectedLight, emphasis);
    const QPointF centre = canvasPoint(placement.position);
    // At an emphasis of 0 the tube would have no length, so the light stays a point.
    if (isLong(placement) && emphasis > 0) {
      const Span3D reach = placement.defaultSpan();
      const QPointF start = canvasPoint(reach.start);
      const QPointF end = canvasPoint(reach.end);
      // Ends that fall on the same spot give the tube no direction, which drawTube() needs for its
      // sheen. Such a light is drawn as a point too.
      if (QLineF(start, end).length() > 0.0001) {
        // It grows out of its middle.
        const QLineF line(centre + (start - centre) * emphasis, centre + (end - centre) * emphasis);
        QList<QColor> colors = spatialPreviewColors(placement, mode_, look_.heightView());
        // The colours come in together with the length: at an emphasis of 0.5 each is halfway
        // between the plain colour of the light and its own.
        for (QColor& color : colors) color = mixColors(base, color, emphasis);
        return drawTube(placement, line, colors, emphasis);
      }
    }
    // The radius grows from 7 to 9.5 with the emphasis.
    drawPoint(centre, base, 7 + 2.5 * emphasis, selected, 0.6);
  }

  void drawPoint(QPointF centre, const QColor& color, double radius, bool selected,
                 double highlight) {
    // The glow reaches past the body by a fixed amount: a fully lit, selected point of radius 9.5
    // gets one of 21, before the blur widens it.
    const double glow = radius + (selected ? 11.5 : 4.5);
    drawBlurredEllipse(painter_, around(centre, glow, glow), faded(color, selected ? 0.65 : 0.32),
                       selected ? 12 : 5.5);
    painter_.setPen(Qt::NoPen);
    // A dark disc, a little larger and lower than the body, shows below it as an edge of shade.
    painter_.setBrush(faded(kShade, 0.3));
    painter_.drawEllipse(centre + QPointF(0, 1.5), radius + 0.8, radius + 0.8);

    // The bright spot sits up and to the left of the middle, which makes the disc look like a
    // ball. For a radius of 10 it is moved by (-3.5, -4.5), and the gradient reaches 18.4 from
    // there.
    QRadialGradient body(centre + QPointF(-0.35, -0.45) * radius, 0.92 * 2 * radius);
    body.setColorAt(0, mixColors(color, Qt::white, highlight));
    body.setColorAt(0.45, color);
    body.setColorAt(1, mixColors(color, kShade, 0.42));
    painter_.setBrush(body);
    painter_.drawEllipse(centre, radius, radius);

    // The gradient is still set as the brush, and the ring would otherwise fill the disc again.
    painter_.setBrush(Qt::NoBrush);
    painter_.setPen(QPen(faded(Qt::white, selected ? 1 : 0.42), selected ? 2.2 : 0.8));
    painter_.drawEllipse(centre, radius, radius);
  }

  void drawTvMarker(bool selected) {
    QPointF place = canvasPoint(kScreenAnchor);
    // The shake moves the whole marker, disc and screen alike, as both are placed from here.
    if (selected) place.rx() += look_.shakeOffset();
    drawPoint(place, selected ? kSelectedLight : kOtherLight, selected ? 14.5 : 10.5, selected,
              0.22);

    const double half = selected ? 6 : 4.5;
    const double corner = selected ? 3 : 2;
    const double left = place.x() - half;
    const double right = place.x() + half;
    const double top = place.y() - half;
    const double bottom = place.y() + (selected ? 5 : 3.5);
    // The outline runs up the left side, across the top with rounded corners and down the right
    // side. The path stays open, so the screen has no lower edge.
    QPainterPath screen({left, bottom});
    screen.lineTo(left, top + corner);
    screen.quadTo(left, top, left + corner, top);
    screen.lineTo(right - corner, top);
    screen.quadTo(right, top, right, top + corner);
    screen.lineTo(right, bottom);
    painter_.setBrush(Qt::NoBrush);
    painter_.setPen(roundPen(faded(Qt::white, selected ? 1 : 0.95), selected ? 2.2 : 1.7));
    painter_.drawPath(screen);
  }

  static QLinearGradient along(const QLineF& line, const QList<QColor>& colors, double opacity) {
    QLinearGradient gradient(line.p1(), line.p2());
    for (qsizetype i = 0; i < colors.size(); ++i) {
      // Three colours lie at 0, 0.5 and 1. The lower bound of 1 keeps a single colour from
      // dividing by zero and puts it at 0.
      gradient.setColorAt(double(i) / double(std::max<qsizetype>(colors.size() - 1, 1)),
                          faded(colors[i], opacity));
    }
    return gradient;
  }

  void stroke(const QLineF& line, const QBrush& brush, double width) {
    painter_.setPen(QPen(brush, width, Qt::SolidLine, Qt::RoundCap));
    painter_.drawLine(line);
  }

  void drawTube(const SpatialPlacement& placement, const QLineF& line, const QList<QColor>& colors,
                double emphasis) {
    constexpr double width = 13.5;
    // The halo goes below everything else and grows with the emphasis, from 14 to 23 pixels wide
    // before the blur.
    drawBlurredLine(painter_, line, along(line, colors, 0.3 + 0.2 * emphasis), 14 + 9 * emphasis,
                    12);
    // From here the layers get their look from their widths: a shade of 16 set 1.8 lower, a white
    // one of 14.5 to 17, and the colours at 13.5. What remains of the white is a rim of 0.5 to
    // 1.75 pixels on each side.
    stroke(line.translated(0, 1.8), faded(kShade, 0.35), 16);
    stroke(line, faded(Qt::white, 0.42 + 0.48 * emphasis), 14.5 + 2.5 * emphasis);
    stroke(line, along(line, colors, 1), width);

    const QLineF normal = line.normalVector().unitVector();
    // Half the tube's width, at a right angle to it. For a line that runs to the right this points
    // down, so the sheen goes from white at the upper edge through clear to dark at the lower one.
    const QPointF across = QPointF(-normal.dx(), -normal.dy()) * (width / 2);
    QLinearGradient sheen(line.center() - across, line.center() + across);
    sheen.setColorAt(0, QColor(255, 255, 255, 68));
    sheen.setColorAt(0.42, QColor(255, 255, 255, 0));
    sheen.setColorAt(1, QColor(10, 13, 16, 85));
    stroke(line, sheen, width);

    const bool isStrip = placement.kind == SpatialDeviceKind::Lightstrip ||
                         placement.kind == SpatialDeviceKind::TvLightstrip;
    // The cap waits until the strip has nearly grown to its full length.
    if (!isStrip || emphasis <= 0.75) return;
    painter_.setPen(Qt::NoPen);  // The end with the cable.
    painter_.setBrush(Qt::white);
    painter_.drawEllipse(line.p1(), 4.6, 4.6);
    painter_.setBrush(kCapDot);
    painter_.drawEllipse(line.p1(), 2.3, 2.3);
  }

  QPainter& painter_;
  const QSizeF canvas_;
  const SpatialLayoutPainter& look_;
  const LayoutDeviceListState* const highlights_;
  const SpatialSyncMode mode_;
};

}  // namespace

SpatialLayoutPainter::SpatialLayoutPainter(QQuickItem* parent) : QQuickPaintedItem(parent) {
  setAntialiasing(true);
  const auto repaint = [this] { update(); };
  for (const auto changed :
       {&SpatialLayoutPainter::sessionChanged, &SpatialLayoutPainter::selectedDeviceIdChanged,
        &SpatialLayoutPainter::onlyDeviceIdChanged, &SpatialLayoutPainter::heightViewChanged,
        &SpatialLayoutPainter::shakeOffsetChanged}) {
    connect(this, changed, this, repaint);
  }
  connect(this, &SpatialLayoutPainter::highlightsChanged, this, [this, repaint] {
    if (!highlights_) return;
    connect(highlights_, &LayoutDeviceListState::highlightTimeChanged, this, repaint);
  });
}

void SpatialLayoutPainter::paint(QPainter* painter) {
  // A copy, so leaving lights out below doesn't change the session.
  PlacementList placements = session().placements;
  if (!onlyDeviceId().isEmpty()) {
    placements.removeIf([this](const auto& each) { return each.deviceId() != onlyDeviceId(); });
  }
  painter->setRenderHint(QPainter::Antialiasing);
  RoomFrame(*painter, size(), *this, highlights_).draw(placements);
}

#include "moc_spatial_layout_painter.cpp"
