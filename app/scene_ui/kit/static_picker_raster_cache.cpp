/*
 * Keeps painted pictures in a list ordered by use. of() finds the cache among the engine's
 * children or makes it there, so it goes when the engine goes. picture() moves a hit to the end of
 * the list, and drops the first entry when a new one finds the list full.
 */
#include "static_picker_raster_cache.h"

#include <QPainter>
#include <QQmlEngine>
#include <algorithm>

StaticPickerRasterCache& StaticPickerRasterCache::of(QQmlEngine& engine) {
  constexpr char name[] = "vantrelPickerPictures";
  // The class has no Q_OBJECT, so findChild() can't look for its type. The cast below relies on no
  // other child having this name.
  auto* cache = engine.findChild<QObject*>(name, Qt::FindDirectChildrenOnly);
  if (!cache) {
    cache = new StaticPickerRasterCache(&engine);
    cache->setObjectName(name);
  }
  return static_cast<StaticPickerRasterCache&>(*cache);
}

bool StaticPickerRasterCache::contains(const QString& key) const {
  return std::any_of(entries_.begin(), entries_.end(),
                     [&](const Entry& entry) { return entry.key == key; });
}

QImage StaticPickerRasterCache::picture(const QString& key, QSizeF size, double ratio,
                                        const std::function<void(QPainter&)>& paint) {
  const double longest = std::max(size.width(), size.height());
  // A side of 800 at a ratio of 2 would take 1600 pixels, so the ratio becomes 1.28. It isn't
  // lowered past 0.5, so sides above 2048 do exceed the limit.
  if (longest * ratio > kLongestSide) ratio = std::max(kLongestSide / longest, 0.5);
  const QSize pixels = (size * ratio).toSize();
  if (pixels.isEmpty()) return {};

  const auto known = std::find_if(entries_.begin(), entries_.end(),
                                  [&](const Entry& entry) { return entry.key == key; });
  if (known != entries_.end()) {
    // Moves the entry without copying it; `known` stays valid and is now the last, which is what
    // pop_back() below counts on.
    entries_.splice(entries_.end(), entries_, known);
    if (known->image.size() == pixels) return known->image;
    entries_.pop_back();  // The window went to a finer screen.
  }
  QImage image(pixels, QImage::Format_ARGB32_Premultiplied);
  image.fill(Qt::transparent);
  QPainter painter(&image);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.scale(pixels.width() / size.width(), pixels.height() / size.height());
  paint(painter);
  painter.end();
  if (entries_.size() == kMostPictures) entries_.pop_front();
  entries_.push_back({key, image});
  return image;
}
