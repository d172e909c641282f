#pragma once

#include <QQuickPaintedItem>

// A small drawing that is painted once and then shown as a picture.
class Glyph : public QQuickPaintedItem {
  Q_OBJECT
  QML_ANONYMOUS

 protected:
  Glyph(QSizeF size, QQuickItem* parent);

 signals:
  void lookChanged();
};

// How a light stands to the screen or its speakers, and where its cable leaves it.
class MountingIcon : public Glyph {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(MountingIcon::Option option MEMBER option_ NOTIFY lookChanged)

 public:
  enum Option {
    LyingFlat,
    Upright,
    Parallel,
    Perpendicular,
    PlugLeft,
    PlugRight,
    PlugTowards,
    PlugAway,
    PlugTop,
    PlugBottom
  };
  Q_ENUM(Option)

  explicit MountingIcon(QQuickItem* parent = nullptr) : Glyph({24, 20}, parent) {}
  void paint(QPainter* painter) override;

 private:
  Option option_ = LyingFlat;
};

// How strongly the lights answer to music, from 1 to 4: the more, the taller and busier.
class SensitivityWave : public Glyph {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(int level MEMBER level_ NOTIFY lookChanged)
  Q_PROPERTY(bool active MEMBER active_ NOTIFY lookChanged)

 public:
  explicit SensitivityWave(QQuickItem* parent = nullptr) : Glyph({48, 32}, parent) {}
  void paint(QPainter* painter) override;

 private:
  int level_ = 1;
  bool active_ = false;
};

// How much of something is done, from 0 to 1.
class ProgressRing : public Glyph {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(double value MEMBER value_ NOTIFY lookChanged)

 public:
  explicit ProgressRing(QQuickItem* parent = nullptr) : Glyph({32, 32}, parent) {}
  void paint(QPainter* painter) override;

 private:
  double value_ = 0;
};
