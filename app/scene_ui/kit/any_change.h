#pragma once

#include <QMetaProperty>
#include <QObject>

// Calls a slot of the object after any property changed that `declaring` itself has, so that an
// item with ten of them needs one line to repaint.
inline void onAnyChange(QObject* object, const QMetaObject& declaring, const char* slot) {
  const QMetaMethod method = declaring.method(declaring.indexOfSlot(slot));
  for (int i = declaring.propertyOffset(); i < declaring.propertyCount(); ++i) {
    const QMetaProperty property = declaring.property(i);
    if (property.isWritable()) {
      QObject::connect(object, property.notifySignal(), object, method);
    }
  }
}
