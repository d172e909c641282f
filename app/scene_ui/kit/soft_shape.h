#pragma once

#include <QColor>
#include <QRectF>
#include <QVector4D>
#include <functional>

class QQuickWindow;
class QSGNode;

// Red, green, blue and opacity from 0 to 1, the colours multiplied by the opacity already.
using Tone = QVector4D;

Tone toneOf(const QColor& color, double opacity = 1);
Tone over(const Tone& top, const Tone& below);
Tone mix(const Tone& from, const Tone& to, double t);

// A rounded shape in colours that differ from place to place: a card's face, its glow, its rim.
// The colours are worked out at the crossings of a coarse grid and blended between them, which is
// all that soft light needs; edges are exact at any size. All shapes of a window are drawn at once.
struct SoftShape {
  QRectF shape;
  double radius = 0;
  double line = 0;  // Width of the line along the edge; 0 fills the shape.
  double blur = 0;  // Width of the soft edge; 0 is sharp.
  // For a shadow: how far above lies what casts it, which may be of glass and is left out.
  double castFrom = -1;
  // An opaque rectangle with hard edges, much cheaper for a whole page. Stays so for a node's life.
  bool isGround = false;
  QRectF area = {};        // Draws only this part; empty draws all.
  QSizeF cell = {12, 12};  // Of the grid.
  std::function<Tone(QPointF)> toneAt = {};
};

// Draws the shape into the node of last time, or into a new one. An empty shape has none.
QSGNode* paintSoftShape(QSGNode* node, QQuickWindow* window, const SoftShape& shape);
