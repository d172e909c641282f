#include "ui_prefs_in_qml.h"

#include <QQmlEngine>

UiPrefs& uiPrefsOf(QQmlEngine& engine) {
  auto* prefs = engine.findChild<UiPrefs*>({}, Qt::FindDirectChildrenOnly);
  if (!prefs) {
    prefs = new UiPrefs(&engine);
    QQmlEngine::setObjectOwnership(prefs, QQmlEngine::CppOwnership);
  }
  return *prefs;
}
