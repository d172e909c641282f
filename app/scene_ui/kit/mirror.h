#pragma once

#include <QPointer>
#include <QQuickItem>

// Shows an item as in a mirror where people read from the right to the left. Twice is as before, so
// that what lies in it can be read:  transform: Mirror { item: list }
// Elsewhere it is no transform at all, not even one that changes nothing: the texts in a scaled
// item are drawn one by one.
class Mirror : public QQuickTransform {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QQuickItem* item READ item WRITE setItem REQUIRED)

 public:
  using QQuickTransform::QQuickTransform;

  QQuickItem* item() const { return item_; }
  void setItem(QQuickItem* item);
  void applyTo(QMatrix4x4* matrix) const override;

 private:
  QPointer<QQuickItem> item_;
};
