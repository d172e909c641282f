#pragma once

#include <QImage>
#include <QObject>
#include <functional>
#include <list>

class QQmlEngine;

// Pictures of wheels and their glows. They are costly to paint and seldom change, so all views of
// an engine share them for as long as the program runs; those that were not shown for longest go
// first.
class StaticPickerRasterCache : public QObject {
 public:
  static constexpr int kMostPictures = 12;
  static constexpr double kLongestSide = 1024;

  using QObject::QObject;
  static StaticPickerRasterCache& of(QQmlEngine& engine);

  // The picture of this name, which is painted now unless it is known in the same fineness. `ratio`
  // is how many pixels of the screen make one of the page.
  QImage picture(const QString& key, QSizeF size, double ratio,
                 const std::function<void(QPainter&)>& paint);
  bool contains(const QString& key) const;

 private:
  struct Entry {
    QString key;
    QImage image;
  };
  std::list<Entry> entries_;  // The one shown last is the last.
};
