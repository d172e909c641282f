#pragma once

#include <QColor>
#include <QFuture>
#include <QList>

#include "color_library.h"

// The main colours of a photo, the most important first, and its white.
struct PhotoPalette {
  QList<QColor> colors;
  double whiteKelvin = 0;
  double whiteMired = 0;  // 0: the photo has not told.
  double whiteBrightness = 0;

  int normalizedKelvin() const;  // As scenes know it.
};

// Asks the colour library what a photo is made of.
class PhotoPaletteExtractor {
 public:
  explicit PhotoPaletteExtractor(ColorLibrary& library)
      : processImage_(library, {"hue_recovered_process_image"}) {}

  // In the background, where `colorCount`, 1 to 16, is the most to look for. Fails with a text for
  // the log when the file is no photo, or the library has no answer.
  QFuture<PhotoPalette> extractFromFile(const QString& path, int colorCount = 5);

 private:
  LibraryFunction<decltype(hue_recovered_process_image)> processImage_;
};
