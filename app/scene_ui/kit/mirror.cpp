/*
 * Flips an item about its vertical middle in right-to-left languages: x becomes the width minus x,
 * computed afresh whenever asked.
 */
#include "mirror.h"

#include <QMatrix4x4>

#include "translation_store.h"

void Mirror::setItem(QQuickItem* item) {
  item_ = item;
  connect(item, &QQuickItem::widthChanged, this, &Mirror::update);
}

void Mirror::applyTo(QMatrix4x4* matrix) const {
  if (!item_ || !translationStore().isRightToLeft()) return;
  matrix->translate(float(item_->width()), 0);
  matrix->scale(-1, 1);
}

#include "moc_mirror.cpp"
