/*
 * Finds the main colours and the white of a photo away from the calling thread. The file is
 * checked, decoded at a limited size and brought to one pixel layout; then the colour library
 * reads the pixels and its answer becomes a palette. Trouble on the way is thrown, and the future
 * carries it to whoever asks for the result.
 */
#include "photo_palette_extractor.h"

#include <QFile>
#include <QImageReader>
#include <QtConcurrentRun>
#include <cmath>
#include <span>

#include "scene_model.h"
#include "web_picture.h"

namespace {

using ProcessImage = LibraryFunction<decltype(hue_recovered_process_image)>;

constexpr QSize largest{1000, 1000};  // More pixels have no other colours.

// Rows of blue, green and red. What is transparent counts with the colour below its veil.
QImage readPhoto(const QString& path) {
  if (!QFile::exists(path)) throw std::runtime_error("图像文件不存在: " + path.toStdString());
  if (!isPhoto(path)) throw std::runtime_error("This is no photo: " + path.toStdString());
  QImageReader reader(path);
  reader.setDecideFormatFromContent(true);
  reader.setAutoTransform(true);
  const QSize whole = reader.size();
  if (whole.width() > largest.width() || whole.height() > largest.height()) {
    // The short side of a long strip could vanish: 10000 by 5 would become 1000 by 0, so it is
    // raised to 1.
    reader.setScaledSize(whole.scaled(largest, Qt::KeepAspectRatio).expandedTo({1, 1}));
  }
  QImage photo = reader.read();
  if (photo.isNull()) {
    throw std::runtime_error("Decoding returned no data for the file " + path.toStdString() + ": " +
                             reader.errorString().toStdString());
  }
  if (photo.hasAlphaChannel()) {
    // This format is not premultiplied, so once the alpha is ignored a half transparent red still
    // counts as full red.
    photo.convertTo(QImage::Format_ARGB32);
    photo.reinterpretAsFormat(QImage::Format_RGB32);
  }
  // Qt pads rows to a multiple of four bytes: 333 pixels take 1000 bytes, not 999. That is why the
  // request carries a stride.
  photo.convertTo(QImage::Format_BGR888);
  return photo;
}

PhotoPalette paletteOf(const QImage& photo, int colorCount, ProcessImage processImage) {
  const ProcessImageRequest request{.pixels = photo.constBits(),
                                    .width = photo.width(),
                                    .height = photo.height(),
                                    .stride = int32_t(photo.bytesPerLine()),
                                    .pixelFormat = 1,
                                    .paletteSize = std::clamp(colorCount, 1, 16)};
  ProcessImageResult result{};
  processImage.call(&request, &result);
  PhotoPalette palette{.colors = {},
                       .whiteKelvin = result.whiteKelvin,
                       .whiteMired = result.whiteMired,
                       .whiteBrightness = result.whiteBrightness};
  // Kept within the array, for the span below trusts this number.
  const int count = std::clamp(result.count, 0, int(std::size(result.colors)));
  for (const HueWeightedRgb& color : std::span(result.colors, size_t(count))) {
    palette.colors << toColor({color.red, color.green, color.blue});
  }
  if (count == 0) throw std::runtime_error("Native color extraction returned an empty palette");
  return palette;
}

}  // namespace

int PhotoPalette::normalizedKelvin() const {
  // 250 mired make 4000 kelvin; the kelvin value serves only when there is no mired value above 0.
  const double kelvin = whiteMired > 0 ? 1'000'000 / whiteMired : whiteKelvin;
  // `fmax` turns a value that is no number into 0, and the upper limit keeps the conversion to int
  // defined.
  return clampSceneKelvin(int(std::round(std::fmin(std::fmax(kelvin, 0), 1e6))));
}

QFuture<PhotoPalette> PhotoPaletteExtractor::extractFromFile(const QString& path, int colorCount) {
  processImage_.isAvailable();  // Looked up here: the library belongs to this thread.
  // The work holds its own copies of the path, the count and the function, and doesn't touch the
  // extractor.
  return QtConcurrent::run([=, function = processImage_](QPromise<PhotoPalette>& palette) {
    try {
      palette.addResult(paletteOf(readPhoto(path), colorCount, function));
    } catch (...) {
      palette.setException(std::current_exception());  // Qt itself would lose its text.
    }
  });
}
