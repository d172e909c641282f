#pragma once

#include <QQuickItem>

#include "observable.h"

// Holds a page, which screen readers call by its `title`, and hides it from them while it is
// `silent`: Qt Quick would go on reading out what can still be seen behind a sheet. Needs an
// `Accessible.role`, or what is in it does not find its way up.
class SpokenArea : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT

 public:
  ADJUSTABLE(SpokenArea, QString, title, setTitle)
  ADJUSTABLE(SpokenArea, bool, silent, setSilent, false)

  explicit SpokenArea(QQuickItem* parent = nullptr);

 private slots:
  void tellReaders();
};
