#include "device_icon.h"

#include <QFile>
#include <QPainter>
#include <QSvgRenderer>

#include "device_kind.h"

void DeviceIcon::paint(QPainter* painter) {
  const QColor color = color_.isValid() ? color_ : selected_ ? QColor(11, 108, 255) : Qt::white;
  const double side = 0.85 * std::min(width(), height());
  const QRectF box(QPointF(width() - side, height() - side) / 2, QSizeF(side, side));
  const QString picture =
      QStringLiteral(":/qt/qml/Vantrel/scene_ui/kit/images/%1.svg").arg(number_);
  if (number_ < 1 || !QFile::exists(picture)) {
    painter->translate(box.topLeft());
    return paintDeviceKind(*painter, kind_, box.size(), color, selected_);
  }
  QSvgRenderer(picture).render(painter, box);
  painter->setCompositionMode(QPainter::CompositionMode_SourceIn);
  painter->fillRect(boundingRect(), color);
}

#include "moc_device_icon.cpp"
