/*
 * Keeps the factor for letters within 1 to 1.35: 0.8 becomes 1.
 */
#include "ui_prefs.h"

#include <algorithm>

UiPrefs::UiPrefs(QObject* parent) : QObject(parent) {}

void UiPrefs::setTextScale(double scale) { textScale_ = std::clamp(scale, 1.0, 1.35); }

#include "moc_ui_prefs.cpp"
