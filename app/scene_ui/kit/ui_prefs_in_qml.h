#pragma once

#include <QtQml/qqml.h>
#include <functional>

#include "ui_prefs.h"

// The preferences that all QML of an engine follows, there as the singleton `UiPrefs`.
UiPrefs& uiPrefsOf(QQmlEngine& engine);

// Tells an item now, and whenever it changes, whether the person wants no motion.
void followReducedMotion(QObject& item, std::function<void(bool isReduced)> tell);

struct UiPrefsInQml {
  Q_GADGET
  QML_FOREIGN(UiPrefs)
  QML_NAMED_ELEMENT(UiPrefs)
  QML_SINGLETON

 public:
  static UiPrefs* create(QQmlEngine* engine, QJSEngine*) { return &uiPrefsOf(*engine); }
};
