#include "icon.h"

#include <QPainter>
#include <QQuickWindow>
#include <QSGImageNode>
#include <QSvgRenderer>

#include "any_change.h"

namespace {

QImage draw(const QString& picture, QSize size) {
  QImage image(size, QImage::Format_ARGB32_Premultiplied);
  image.fill(Qt::transparent);
  QPainter painter(&image);
  QSvgRenderer(QStringLiteral(":/qt/qml/Vantrel/scene_ui/kit/images/%1.svg").arg(picture))
      .render(&painter);
  return image;
}

QImage colored(QImage image, const QColor& color) {
  QPainter painter(&image);
  painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
  painter.fillRect(image.rect(), color);
  return image;
}

}  // namespace

Icon::Icon(QQuickItem* parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  setSize(20);
  onAnyChange(this, staticMetaObject, "repaint()");
}

void Icon::repaint() { update(); }

QSGNode* Icon::updatePaintNode(QSGNode* node, UpdatePaintNodeData*) {
  const QSize size = (this->size() * window()->effectiveDevicePixelRatio()).toSize();
  if (picture().isEmpty() || size.isEmpty()) {
    delete node;
    return nullptr;
  }
  if (drawn_.size() != size || drawnPicture_ != picture()) drawn_ = draw(picture(), size);
  drawnPicture_ = picture();
  auto* image = static_cast<QSGImageNode*>(node);
  if (!image) {
    image = window()->createImageNode();
    image->setOpaqueMaterial(nullptr);  // One shader for all icons, also for pale ones.
    image->setOwnsTexture(true);
    image->setFiltering(QSGTexture::Linear);
  }
  image->setTexture(
      window()->createTextureFromImage(colored(drawn_, color()), QQuickWindow::TextureCanUseAtlas));
  image->setRect(boundingRect());
  image->setTextureCoordinatesTransform(mirror() ? QSGImageNode::MirrorHorizontally
                                                 : QSGImageNode::NoTransform);
  return image;
}

#include "moc_icon.cpp"
