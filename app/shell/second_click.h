#pragma once

#include <QPointer>
#include <QQuickItem>

// Some people double-click whatever they mean. In its window the second click reaches nothing that
// the first one has opened: it would close a sheet at once, or press what a page has at that place.
// Nor does it reach what has taken the place of a button that went, or what lay below a sheet.
class SecondClick : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT

 public:
  SecondClick();

 private:
  bool eventFilter(QObject* window, QEvent* event) override;
  bool isStray(const QMouseEvent& press, const QQuickWindow& window) const;

  QPointF place_;  // Of the last press.
  std::optional<quint64> pressedAt_;
  QString button_;              // Who clicks "Back" twice wants to go back twice.
  QPointer<QQuickItem> focus_;  // Before its click was heard: whatever opens takes the focus.
  bool wasInSheet_ = false;     // Before the press, which may have closed it.
  bool isLost_ = false;
};
