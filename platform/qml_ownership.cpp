/*
 * Keeps QML's garbage collector from deleting an object that C++ owns.
 */
#include "qml_ownership.h"

#include <QQmlEngine>

void keepFromQml(QObject* object) {
  QQmlEngine::setObjectOwnership(object, QQmlEngine::CppOwnership);
}
