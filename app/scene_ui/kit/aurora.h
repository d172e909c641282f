#pragma once

#include <QElapsedTimer>
#include <QQuickItem>
#include <array>

#include "observable.h"
#include "turns.h"

// What moves the aurora: six values that follow the music, rising faster than they fall, and four
// colours that drift towards the palette.
struct AuroraDrive {
  std::array<double, 6> levels{};
  QList<QColor> colors;
  double seconds = 0;

  void advance(double elapsedSeconds, const std::array<double, 6>& targets,
               const QList<QColor>& palette);
};

// Northern lights behind the music page, brightest around a point of it. Nothing moves while nobody
// can see it, or it is not active.
class Aurora : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  ADJUSTABLE(Aurora, bool, active, setActive, true)
  ADJUSTABLE(Aurora, QList<QColor>, palette, setPalette)
  ADJUSTABLE(Aurora, QList<double>, levels, setLevels)               // Up to six, 0 to 1.
  ADJUSTABLE(Aurora, QPointF, focusPoint, setFocusPoint, 0.5, 0.18)  // In shares of the area.

 public:
  explicit Aurora(QQuickItem* parent = nullptr);

 protected:
  QSGNode* updatePaintNode(QSGNode* node, UpdatePaintNodeData*) override;
  void itemChange(ItemChange change, const ItemChangeData& data) override;
  void componentComplete() override;

 private slots:
  void syncAnimationTicker();

 private:
  void tick();
  std::array<double, 6> targets() const;

  bool reducedMotion_ = false;
  AuroraDrive drive_;
  Subscription ticks_;
  QElapsedTimer sinceFrame_;
};
