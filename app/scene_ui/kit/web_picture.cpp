/*
 * Judges addresses and picture data before they are used, and alters an address for another
 * attempt. problemOfPicture() asks a reader only for format and size, without decoding the pixels;
 * an empty answer means no objection. isSafePicture() puts the same question for bytes in memory.
 */
#include "web_picture.h"

#include <QBuffer>
#include <QImageReader>
#include <QUrlQuery>
#include <algorithm>

QString problemOfPicture(QImageReader& reader) {
  // Nothing that can name further files, as drawings in SVG do.
  constexpr QByteArrayView formats[] = {"jpeg", "png", "webp", "gif"};
  const bool isAllowed = std::ranges::find(formats, reader.format()) != std::end(formats);
  // Asking a drawing for its size would open them.
  const QSize size = isAllowed ? reader.size() : QSize();
  if (size.isEmpty()) return QStringLiteral("Not a picture");
  constexpr qint64 mostPixels = 40 * 1000 * 1000;
  // Multiplied in 64 bits, as the product of two ints could overflow. 8000 by 5000 is just within
  // the limit.
  const bool isTooLarge = qint64(size.width()) * size.height() > mostPixels;
  return isTooLarge ? QStringLiteral("The picture is too large") : QString();
}

bool isWebAddress(const QString& address) {
  const QString scheme = QUrl(address).scheme();
  return scheme == QLatin1String("https") || scheme == QLatin1String("http");
}

bool isPhoto(const QString& file) {
  QImageReader reader(file);
  // Otherwise the file's extension would have a say, and a drawing named like a photo could pass
  // for one.
  reader.setDecideFormatFromContent(true);
  const QByteArray format = reader.format();
  return !format.isEmpty() && !format.startsWith("svg");
}

bool isSafePicture(const QByteArray& bytes) {
  QBuffer buffer;
  buffer.setData(bytes);
  QImageReader reader(&buffer);
  return problemOfPicture(reader).isEmpty();
}

QString retryUrl(const QString& address, int attempt) {
  // The first attempt keeps its address, so a cache may answer it.
  if (attempt == 0) return address;
  QUrl url(address);
  if (!url.isValid()) return address + QStringLiteral("?retry=%1").arg(attempt);
  QUrlQuery query(url);
  // Replaces the number of an earlier attempt: `?a=1&retry=1` becomes `?a=1&retry=2`, and other
  // items stay.
  query.removeAllQueryItems(QStringLiteral("retry"));
  query.addQueryItem(QStringLiteral("retry"), QString::number(attempt));
  url.setQuery(query);
  return url.toString(QUrl::FullyEncoded);
}
