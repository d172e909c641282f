#pragma once

#include <QtQml/qqmlregistration.h>
#include <QColor>
#include <QString>

#include "light_enums.h"

// An effect preset as pages show it.
struct EffectCard {
  Q_GADGET
  QML_VALUE_TYPE(effectCard)
  Q_PROPERTY(QString id MEMBER id)
  Q_PROPERTY(QString title MEMBER title)
  Q_PROPERTY(QString subtitle MEMBER subtitle)
  Q_PROPERTY(QColor accent MEMBER accent)
  Q_PROPERTY(int kind READ kindNumber)  // QML reads no enumeration out of a plain value.

 public:
  QString id;
  QString title;
  QString subtitle;
  QColor accent;
  EffectVisualKind kind = EffectVisualKind::Candle;

  int kindNumber() const { return int(kind); }
  bool operator==(const EffectCard&) const = default;
};
