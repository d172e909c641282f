/*
 * Paints into a small transparent picture, blurs it there and stretches it over the area.
 * paintSoftly() picks a scale at which the blur spans few pixels and lets the callback paint in
 * its own coordinates. blur() then runs one row pass twice, since each pass also swaps rows and
 * columns, and rounds the sums only at the end.
 */
#include "soft_painting.h"

#include <QPainter>
#include <algorithm>
#include <cmath>
#include <numeric>
#include <vector>

namespace {

// The bell curve, as shares of a whole.
std::vector<float> weightsFor(double sigma) {
  // At a sigma of 2.5 pixels, the most that paintSoftly() asks for, the reach is 7, which makes 15
  // weights.
  const int reach = std::max(1, int(std::ceil(2.5 * sigma)));
  std::vector<float> weights(size_t(2 * reach + 1));
  for (int i = -reach; i <= reach; ++i) {
    weights[size_t(i + reach)] = float(std::exp(-i * i / (2 * sigma * sigma)));
  }
  const float sum = std::accumulate(weights.begin(), weights.end(), 0.0f);
  for (float& weight : weights) weight /= sum;
  return weights;
}

// Blurs along the rows and turns the picture over, so that the second time does the columns.
void blurRows(const std::vector<float>& from, std::vector<float>& to, int width, int height,
              const std::vector<float>& weights) {
  constexpr int channels = 4;
  const int reach = int(weights.size()) / 2;
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      float sum[channels] = {};
      // The range is cut at the borders and the weights are not scaled up again, so what lies
      // outside counts as transparent.
      const int first = std::max(-reach, -x);
      const int last = std::min(reach, width - 1 - x);
      for (int i = first; i <= last; ++i) {
        const float weight = weights[size_t(i + reach)];
        const float* pixel = &from[size_t((y * width + x + i) * channels)];
        for (int channel = 0; channel < channels; ++channel)
          sum[channel] += weight * pixel[channel];
      }
      // Pixel (x, y) lands in row x, column y; so `to` is `height` wide, and the second call has
      // to swap the two measures.
      std::copy_n(sum, channels, &to[size_t((x * height + y) * channels)]);
    }
  }
}

void blur(QImage& image, double sigma) {
  const std::vector<float> weights = weightsFor(sigma);
  const int width = image.width();
  const int height = image.height();
  const size_t row = size_t(width) * 4;
  std::vector<float> sharp(row * size_t(height));
  std::vector<float> soft(sharp.size());
  for (int y = 0; y < height; ++y) {
    std::copy_n(reinterpret_cast<const quint16*>(image.constScanLine(y)), row,
                &sharp[size_t(y) * row]);
  }
  blurRows(sharp, soft, width, height, weights);
  blurRows(soft, sharp, height, width, weights);
  for (int y = 0; y < height; ++y) {
    std::transform(&sharp[size_t(y) * row], &sharp[size_t(y) * row] + row,
                   reinterpret_cast<quint16*>(image.scanLine(y)),
                   [](float value) { return quint16(std::lround(value)); });
  }
}

}  // namespace

void paintSoftly(QPainter& painter, const QRectF& area, double sigma,
                 const std::function<void(QPainter&)>& paint) {
  constexpr double sigmaInPixels = 2.5;  // Enough for a curve without corners.
  const double most = painter.deviceTransform().m11();
  // Never finer than the painter itself. With a sigma of 20 at a painter scale of 2, 0.125 is
  // taken, and an area of 400 by 200 needs only 50 by 25 pixels.
  const double scale = std::min(most, sigmaInPixels / sigma);
  const QSize size = (area.size() * scale).toSize().expandedTo({1, 1});
  QImage image(size, QImage::Format_RGBA64_Premultiplied);  // Soft light needs many steps.
  image.fill(Qt::transparent);
  {
    // This painter ends with its block, before blur() reads and changes the pixels.
    QPainter small(&image);
    small.setRenderHint(QPainter::Antialiasing);
    // The size was rounded to whole pixels, so each axis gets its own scale and the area fills the
    // picture exactly.
    small.scale(size.width() / area.width(), size.height() / area.height());
    small.translate(-area.topLeft());
    paint(small);
  }
  blur(image, sigma * scale);
  painter.save();
  painter.setRenderHint(QPainter::SmoothPixmapTransform);
  painter.drawImage(area, image);
  painter.restore();
}
