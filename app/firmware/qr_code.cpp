/*
 * Paints a text as a QR code with libqrencode, and paints anew whenever the text changes.
 */
#include "qr_code.h"

#include <qrencode.h>

#include <QPainter>
#include <memory>

QrCode::QrCode(QQuickItem* parent) : QQuickPaintedItem(parent) {
  connect(this, &QrCode::textChanged, this, [this] { update(); });
}

void QrCode::paint(QPainter* painter) {
  painter->fillRect(boundingRect(), Qt::white);
  const std::unique_ptr<QRcode, void (*)(QRcode*)> code(
      QRcode_encodeString(text_.toUtf8().constData(), 0, QR_ECLEVEL_M, QR_MODE_8, 1), QRcode_free);
  if (!code) return;             // Nothing to say.
  constexpr int kQuietEdge = 4;  // Readers need it, in squares.
  // The quiet edge counts on both sides: 21 squares plus 8 make 29, so an item 290 wide and high
  // gets squares of 10.
  const double square = std::min(width(), height()) / (code->width + 2 * kQuietEdge);
  for (int row = 0; row < code->width; ++row) {
    for (int column = 0; column < code->width; ++column) {
      // Only the lowest bit tells black from white; the others describe the square's role.
      if (!(code->data[row * code->width + column] & 1)) continue;
      const QRectF place((column + kQuietEdge) * square, (row + kQuietEdge) * square, square,
                         square);
      painter->fillRect(place, Qt::black);
    }
  }
}

#include "moc_qr_code.cpp"
