#pragma once

#include <QImage>
#include <QQuickItem>

#include "hue_cpp_picker_mapper.h"
#include "observable.h"

// The disc on which people choose a colour: the standard wheel, that of a palette, or all whites
// from warm above to cold below. The item is its square; the glow around it reaches beyond.
class PickerDisc : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT

 public:
  enum Face { Standard, Special, White };
  Q_ENUM(Face)

  ADJUSTABLE(PickerDisc, Face, face, setFace, Standard)
  ADJUSTABLE(PickerDisc, bool, glows, setGlows, false)
  // Of a special wheel: the key under which the colour library knows it, or else its colours.
  ADJUSTABLE(PickerDisc, QString, paletteKey, setPaletteKey)
  ADJUSTABLE(PickerDisc, QList<PaletteAnchor>, paletteAnchors, setPaletteAnchors)

 public:
  explicit PickerDisc(QQuickItem* parent = nullptr);

 protected:
  void updatePolish() override;
  QSGNode* updatePaintNode(QSGNode* node, UpdatePaintNodeData*) override;
  void geometryChange(const QRectF& now, const QRectF& before) override;
  void itemChange(ItemChange change, const ItemChangeData& data) override;

 private slots:
  void repaint() { polish(); }

 private:
  QList<QColor> colors() const;

  QImage disc_;
  QImage glow_;
  QRectF glowArea_;
};
