// In the place of `qml_ownership.cpp`, where there is no QML.
#include "qml_ownership.h"

void keepFromQml(QObject*) {}
