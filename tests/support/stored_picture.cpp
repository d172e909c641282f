/*
 * Shrinks the grabbed window to half its size, the form in which pictures are stored, then shrinks
 * both pictures to one pixel for each 6 by 6 and compares those. With VANTREL_RENEW_PICTURES set
 * it writes the file and compares nothing.
 */
#include "stored_picture.h"

#include <QDir>
#include <QFileInfo>
#include <QImage>
#include <QQuickWindow>
#include <cmath>

namespace {

// Half the size: small files, and the noise is gone.
QImage pictureOf(QQuickWindow& window) {
  const QImage picture = window.grabWindow().convertToFormat(QImage::Format_RGB32);
  // Scaling to the window's size and not by a factor gives the same picture on screens with more
  // pixels to a point.
  return picture.scaled(window.size() / 2, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

// The mean colours of squares of some pixels.
constexpr int square = 6;
QImage coarse(const QImage& picture) {
  return picture.scaled(picture.size() / square, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

// The channel that differs most counts: (10, 20, 30) and (12, 50, 30) are 30 apart.
int difference(QRgb one, QRgb other) {
  return std::max({std::abs(qRed(one) - qRed(other)), std::abs(qGreen(one) - qGreen(other)),
                   std::abs(qBlue(one) - qBlue(other))});
}

}  // namespace

testing::AssertionResult looksLike(QQuickWindow& window, const QString& file) {
  const QImage shown = pictureOf(window);
  if (qEnvironmentVariableIsSet("VANTREL_RENEW_PICTURES")) {
    return shown.save(file) ? testing::AssertionSuccess()
                            : testing::AssertionFailure() << "cannot write " << qPrintable(file);
  }
  // A file that cannot be read gives an empty picture, which ends below as a difference in size.
  const QImage stored = QImage(file).convertToFormat(QImage::Format_RGB32);
  const auto fail = [&] {
    const QString seen = QDir::temp().filePath("vantrel-" + QFileInfo(file).fileName());
    shown.save(seen);
    return testing::AssertionFailure()
           << "see " << qPrintable(seen) << "; stored is " << qPrintable(file) << ". ";
  };
  if (stored.size() != shown.size()) return fail() << "The sizes differ.";

  constexpr int allowed = 14;  // Of 255.
  const QImage one = coarse(stored), other = coarse(shown);
  for (int y = 0; y < one.height(); ++y) {
    for (int x = 0; x < one.width(); ++x) {
      const int differs = difference(one.pixel(x, y), other.pixel(x, y));
      if (differs > allowed) {
        // A coarse pixel covers 12 points of the window, so x = 10 is reported as 120.
        return fail() << "The window differs near " << 2 * square * x << ", " << 2 * square * y
                      << " by " << differs << " of 255.";
      }
    }
  }
  return testing::AssertionSuccess();
}
