// In the place of what needs Qt Quick, for tests that show no page where there is no Qt Quick.
#include "qml_ownership.h"
#include "turns.h"

void afterFrame(QQuickWindow*, QObject*, std::function<void()> action) { soon(std::move(action)); }

void keepFromQml(QObject*) {}
