#include "room_projection.h"

#include <QLineF>
#include <algorithm>

namespace {

// In shares of the canvas.
constexpr double kAcross = 0.25;
constexpr double kDown = 0.1249324942791762;
constexpr double kUp = 0.25013272311212814;
constexpr double kMiddle = 0.4999977116704806;

}  // namespace

QPointF projectSpatialPoint(const Vector3D& point, QSizeF canvas) {
  const double u = (point.x + point.y) * kAcross + 0.5;
  const double v = (point.x - point.y) * kDown + kMiddle - point.z * kUp;
  return {u * canvas.width(), v * canvas.height()};
}

Vector3D screenDeltaToRoomDelta(double dx, double dy, QSizeF canvas) {
  if (canvas.isEmpty()) return {};
  const double sum = dx / canvas.width() / kAcross;
  const double difference = dy / canvas.height() / kDown;
  return {(sum + difference) / 2, (sum - difference) / 2, 0};
}

Vector3D screenDeltaToHeightDelta(double dy, QSizeF canvas) {
  return canvas.isEmpty() ? Vector3D{} : Vector3D{0, 0, -dy / canvas.height() / kUp};
}

double distanceToSegment(QPointF point, QPointF start, QPointF end) {
  const QPointF way = end - start;
  const double square = QPointF::dotProduct(way, way);
  const double share =
      square == 0 ? 0 : std::clamp(QPointF::dotProduct(point - start, way) / square, 0.0, 1.0);
  return QLineF(point, start + way * share).length();
}
