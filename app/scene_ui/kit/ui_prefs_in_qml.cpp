/*
 * Keeps one UiPrefs for each engine, made at first use as its child, and passes the wish for
 * reduced motion on to items.
 */
#include "ui_prefs_in_qml.h"

#include <QQmlEngine>

#include "qml_ownership.h"

UiPrefs& uiPrefsOf(QQmlEngine& engine) {
  auto* prefs = engine.findChild<UiPrefs*>({}, Qt::FindDirectChildrenOnly);
  if (!prefs) {
    prefs = new UiPrefs(&engine);
    keepFromQml(prefs);
  }
  return *prefs;
}

void followReducedMotion(QObject& item, std::function<void(bool isReduced)> tell) {
  QQmlEngine* engine = qmlEngine(&item);
  // Without an engine there are no preferences to follow, and `tell` is not called at all.
  if (!engine) return;
  const UiPrefs* prefs = &uiPrefsOf(*engine);
  // With the item as context, the connection ends when the item does.
  QObject::connect(prefs, &UiPrefs::reducedMotionChanged, &item,
                   [prefs, tell] { tell(prefs->reducedMotion()); });
  tell(prefs->reducedMotion());
}

#include "moc_ui_prefs_in_qml.cpp"
