#pragma once

#include <QtQml/qqml.h>

#include "ui_prefs.h"

// The preferences that all QML of an engine follows, there as the singleton `UiPrefs`.
UiPrefs& uiPrefsOf(QQmlEngine& engine);

struct UiPrefsInQml {
  Q_GADGET
  QML_FOREIGN(UiPrefs)
  QML_NAMED_ELEMENT(UiPrefs)
  QML_SINGLETON

 public:
  static UiPrefs* create(QQmlEngine* engine, QJSEngine*) { return &uiPrefsOf(*engine); }
};
