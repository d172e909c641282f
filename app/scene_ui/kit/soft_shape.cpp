/*
 * Turns a SoftShape into a scene graph node. paintSoftShape() lays a grid of triangles over the
 * area, asks toneAt for the colour at each crossing and writes it into the vertices together with
 * the measures of the outline. For the software renderer, paintPlainly() samples the colours into
 * a small picture instead. Both fill the node of last time again if there is one, and delete it
 * when there is nothing to draw.
 */
#include "soft_shape.h"

#include <QQuickWindow>
#include <QSGGeometryNode>
#include <QSGImageNode>
#include <QSGMaterial>
#include <QSGRendererInterface>
#include <algorithm>
#include <cmath>

namespace {

// The measures of the outline are repeated in each vertex, so that the material can do without
// values. Order and count have to match attributes(): 2 + 4 + 4 + 4 floats.
struct Vertex {
  float x, y;
  float red, green, blue, alpha;
  float fromMiddleX, fromMiddleY, halfWidth, halfHeight;
  float radius, line, blur, castFrom;
};

const QSGGeometry::AttributeSet& attributes() {
  using A = QSGGeometry::Attribute;
  constexpr auto floats = QSGGeometry::FloatType;
  // Both are static because a QSGGeometry only refers to its attribute set, which in turn points
  // to this list.
  static const A list[] = {
      A::createWithAttributeType(0, 2, floats, QSGGeometry::PositionAttribute),
      A::createWithAttributeType(1, 4, floats, QSGGeometry::ColorAttribute),
      A::createWithAttributeType(2, 4, floats, QSGGeometry::TexCoord1Attribute),
      A::createWithAttributeType(3, 4, floats, QSGGeometry::TexCoord2Attribute)};
  static const QSGGeometry::AttributeSet set{4, sizeof(Vertex), list};
  return set;
}

class Shader : public QSGMaterialShader {
 public:
  explicit Shader(const QString& fragment) {
    const QString folder = QStringLiteral(":/qt/qml/Vantrel/scene_ui/kit/shaders/");
    setShaderFileName(VertexStage, folder + QStringLiteral("soft_shape.vert.qsb"));
    setShaderFileName(FragmentStage, folder + fragment);
  }

  // The uniform data begins with the matrix, 16 floats in 64 bytes, and the opacity follows as one
  // float; the shaders have to lay it out alike. Only what changed is written, and the result
  // tells the renderer whether anything was.
  bool updateUniformData(RenderState& state, QSGMaterial*, QSGMaterial*) override {
    char* data = state.uniformData()->data();
    constexpr int matrixSize = 64;
    if (state.isMatrixDirty()) {
      const QMatrix4x4 matrix = state.combinedMatrix();
      std::copy_n(reinterpret_cast<const char*>(matrix.constData()), matrixSize, data);
    }
    if (state.isOpacityDirty()) {
      const float opacity = state.opacity();
      std::copy_n(reinterpret_cast<const char*>(&opacity), sizeof opacity, data + matrixSize);
    }
    return state.isMatrixDirty() || state.isOpacityDirty();
  }
};

// Has no values of its own, so that all nodes fit into one call.
class Material : public QSGMaterial {
 public:
  Material() { setFlag(Blending); }
  QSGMaterialType* type() const override {
    // The address of this one object tells the renderer which materials share a shader.
    static QSGMaterialType type;
    return &type;
  }
  QSGMaterialShader* createShader(QSGRendererInterface::RenderMode) const override {
    return new Shader(QStringLiteral("soft_shape.frag.qsb"));
  }
  // 0 means equal, which lets the renderer join the nodes.
  int compare(const QSGMaterial*) const override { return 0; }
};

// For the grounds of whole pages, which hide what is below.
class GroundMaterial : public QSGMaterial {
 public:
  // Unlike Material, this one doesn't set Blending, so the renderer may treat it as opaque. Its
  // own type keeps the two shaders apart.
  QSGMaterialType* type() const override {
    static QSGMaterialType type;
    return &type;
  }
  QSGMaterialShader* createShader(QSGRendererInterface::RenderMode) const override {
    return new Shader(QStringLiteral("soft_ground.frag.qsb"));
  }
  int compare(const QSGMaterial*) const override { return 0; }
};

// The material is chosen only here, which is why a later change of isGround has no effect on the
// shader of a node.
QSGGeometryNode* createNode(bool isGround) {
  auto* node = new QSGGeometryNode;
  auto* geometry = new QSGGeometry(attributes(), 0, 0, QSGGeometry::UnsignedShortType);
  geometry->setDrawingMode(QSGGeometry::DrawTriangles);
  geometry->setVertexDataPattern(QSGGeometry::DynamicPattern);
  node->setGeometry(geometry);
  node->setMaterial(isGround ? static_cast<QSGMaterial*>(new GroundMaterial) : new Material);
  // Deleting the node is then enough to free all three.
  node->setFlags(QSGNode::OwnsGeometry | QSGNode::OwnsMaterial);
  return node;
}

// A width of 300 with cells of 12 gives 25 columns. The upper limit keeps the grid at 201 x 201 =
// 40401 vertices, which 16-bit indices can still number; the lower one leaves a single cell where
// the cell is larger than the area.
QSize cellsOf(const SoftShape& shape, const QRectF& area) {
  return {std::clamp(int(std::ceil(area.width() / shape.cell.width())), 1, 200),
          std::clamp(int(std::ceil(area.height() / shape.cell.height())), 1, 200)};
}

void allocate(QSGGeometry& geometry, int columns, int rows) {
  const int vertices = (columns + 1) * (rows + 1);
  const int indices = columns * rows * 6;
  if (geometry.vertexCount() == vertices && geometry.indexCount() == indices) return;
  geometry.allocate(vertices, indices);
  quint16* index = geometry.indexDataAsUShort();
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column) {
      const auto corner = quint16(row * (columns + 1) + column);
      const auto below = quint16(corner + columns + 1);
      // Two triangles for each cell, sharing the edge from its upper right to its lower left
      // corner. With 3 columns the first cell gives 0, 1, 4 and 1, 5, 4.
      for (const int vertex : {+corner, corner + 1, +below, corner + 1, below + 1, +below}) {
        *index++ = quint16(vertex);
      }
    }
  }
}

// The software renderer knows no shaders, but blends the pixels of a small picture. The shape gets
// hard corners, and no line and no shadow.
QSGNode* paintPlainly(QSGNode* node, QQuickWindow* window, const SoftShape& shape) {
  if (shape.line > 0 || shape.blur > 0) {
    delete node;
    return nullptr;
  }
  const QRectF area = shape.area.isEmpty() ? shape.shape : shape.area;
  const QSize cells = cellsOf(shape, area);
  // One pixel for each cell; linear filtering blends them when the picture is stretched over the
  // area.
  QImage picture(cells, QImage::Format_RGBA8888_Premultiplied);
  for (int row = 0; row < cells.height(); ++row) {
    for (int column = 0; column < cells.width(); ++column) {
      // Taken at the middle of the cell, since that is where the middle of its pixel comes to lie.
      const Tone tone = shape.toneAt({area.x() + area.width() * (column + 0.5) / cells.width(),
                                      area.y() + area.height() * (row + 0.5) / cells.height()});
      for (int channel = 0; channel < 4; ++channel) {
        // This format stores red, green, blue and alpha in this order on any machine,
        // premultiplied like a Tone, so the channels go over one by one.
        picture.scanLine(row)[column * 4 + channel] =
            uchar(std::lround(std::clamp(tone[channel], 0.0f, 1.0f) * 255));
      }
    }
  }
  auto* painted = static_cast<QSGImageNode*>(node);
  if (!painted) painted = window->createImageNode();
  // Each call makes a new texture; without ownership by the node the old ones would pile up.
  painted->setOwnsTexture(true);
  painted->setTexture(window->createTextureFromImage(picture));
  painted->setFiltering(QSGTexture::Linear);
  painted->setRect(area);
  return painted;
}

}  // namespace

// White at an opacity of 0.5 becomes 0.5 in all four channels. over() and mix() rely on this, as
// they treat colour and alpha alike.
Tone toneOf(const QColor& color, double opacity) {
  const auto alpha = float(color.alphaF() * opacity);
  return {color.redF() * alpha, color.greenF() * alpha, color.blueF() * alpha, alpha};
}

Tone over(const Tone& top, const Tone& below) { return top + below * (1 - top.w()); }

// `t` is not limited: beyond 0 to 1 the result goes past both ends.
Tone mix(const Tone& from, const Tone& to, double t) { return from + (to - from) * float(t); }

QSGNode* paintSoftShape(QSGNode* node, QQuickWindow* window, const SoftShape& shape) {
  if (shape.shape.isEmpty() || !shape.toneAt) {
    // An item that returns no node has to delete its old one itself.
    delete node;
    return nullptr;
  }
  // Decides the kind of node: an image node there, a geometry node here. The static casts rely on
  // the node of last time having come the same way.
  if (window->rendererInterface()->graphicsApi() == QSGRendererInterface::Software) {
    return paintPlainly(node, window, shape);
  }
  auto* painted = static_cast<QSGGeometryNode*>(node);
  if (!painted) painted = createNode(shape.isGround);

  // Half the line and half the soft edge lie outside the outline: a line of 4 and a blur of 10
  // need 7, and 1 more.
  const double margin = shape.isGround ? 0 : (shape.line + shape.blur) / 2 + 1;  // 1: smooth edges.
  const QRectF area =
      shape.area.isEmpty() ? shape.shape.adjusted(-margin, -margin, margin, margin) : shape.area;
  const int columns = cellsOf(shape, area).width(), rows = cellsOf(shape, area).height();
  allocate(*painted->geometry(), columns, rows);

  const QPointF middle = shape.shape.center();
  const QSizeF half = shape.shape.size() / 2;
  // Corners can't be rounder than half the shorter side: a radius of 50 on a shape of 200 by 60
  // becomes 30.
  const double radius = std::min({shape.radius, half.width(), half.height()});
  auto* vertex = static_cast<Vertex*>(painted->geometry()->vertexData());
  // There is one crossing more than cells each way, and they are written row by row, as allocate()
  // numbered them.
  for (int row = 0; row <= rows; ++row) {
    for (int column = 0; column <= columns; ++column) {
      const QPointF point(area.x() + area.width() * column / columns,
                          area.y() + area.height() * row / rows);
      const Tone tone = shape.toneAt(point);
      // It changes evenly with the point, so blending between the crossings gives the exact value
      // for each pixel, however coarse the grid is.
      const QPointF fromMiddle = point - middle;
      *vertex++ = {float(point.x()),
                   float(point.y()),
                   tone.x(),
                   tone.y(),
                   tone.z(),
                   tone.w(),
                   float(fromMiddle.x()),
                   float(fromMiddle.y()),
                   float(half.width()),
                   float(half.height()),
                   float(radius),
                   float(shape.line),
                   float(shape.blur),
                   float(shape.castFrom)};
    }
  }
  // The renderer doesn't notice writes into the vertex data; without this mark it could go on
  // drawing the old ones.
  painted->markDirty(QSGNode::DirtyGeometry);
  return painted;
}
