#pragma once

#include <QPointerEvent>

#include "window_filter.h"

// In its window a drag reaches only the page or the sheet on which it began. Qt keeps a press from
// the buttons that lie below another page, but not from what can be dragged there: a light would be
// dimmed by whoever scrolls the sheet above it.
class DragsInLayers : public WindowFilter {
  Q_OBJECT
  QML_ELEMENT

 private:
  bool eventFilter(QObject* window, QEvent* event) override;
  const QQuickItem* layerOf(const QObject* grabber) const;
};
