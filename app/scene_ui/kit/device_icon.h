#pragma once

#include "glyphs.h"
#include "light_enums.h"

// The picture of a light by its icon number, or the sign of its kind when there is none; in one
// colour, painted once.
class DeviceIcon : public Glyph {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(int number MEMBER number_ NOTIFY lookChanged)
  Q_PROPERTY(light_enums::DeviceCategory kind MEMBER kind_ NOTIFY lookChanged)
  Q_PROPERTY(double size READ implicitWidth WRITE setSize NOTIFY implicitWidthChanged)
  // Without one it is white, and blue when selected.
  Q_PROPERTY(QColor color MEMBER color_ NOTIFY lookChanged)
  Q_PROPERTY(bool selected MEMBER selected_ NOTIFY lookChanged)

 public:
  explicit DeviceIcon(QQuickItem* parent = nullptr) : Glyph({32, 32}, parent) {}
  void paint(QPainter* painter) override;

 private:
  void setSize(double size) { setImplicitSize(size, size); }

  int number_ = 0;
  light_enums::DeviceCategory kind_ = light_enums::DeviceCategory::Bulb;
  QColor color_;
  bool selected_ = false;
};
