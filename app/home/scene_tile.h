#pragma once

#include <QtQml/qqmlregistration.h>
#include <QColor>
#include <QList>
#include <QString>
#include <QUrl>

// One of the user's scenes as its card on the home page shows it.
struct SceneTile {
  Q_GADGET
  QML_VALUE_TYPE(sceneTile)
  Q_PROPERTY(int id MEMBER id)
  Q_PROPERTY(QString name MEMBER name)
  Q_PROPERTY(QUrl picture MEMBER picture)
  Q_PROPERTY(QList<QColor> colors MEMBER colors)
  Q_PROPERTY(double brightness MEMBER brightness)
  Q_PROPERTY(int period MEMBER period)
  Q_PROPERTY(bool shown MEMBER shown)
  Q_PROPERTY(bool moving MEMBER moving)
  Q_PROPERTY(bool playable MEMBER playable)
  Q_PROPERTY(bool movable MEMBER movable)

 public:
  int id = 0;
  QString name;
  QUrl picture;
  QList<QColor> colors;
  double brightness = 1;
  int period = 12000;     // Milliseconds for all its colours.
  bool shown = false;     // The lights show it, or are about to,
  bool moving = false;    // and move through its colours.
  bool playable = false;  // Some light is there that can show it,
  bool movable = false;   // and one that can move through it.

  bool operator==(const SceneTile&) const = default;
};
