#pragma once

#include "ui_prefs.h"

// What the person has asked of all programs in the settings of the system, now and whenever it
// changes.
void followSystemWishes(UiPrefs& prefs);
