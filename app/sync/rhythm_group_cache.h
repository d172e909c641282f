#pragma once

#include "preferences.h"

// Earlier versions remembered what lights had told about their music groups. What a light has told
// of a group that it has left is taken out.
void forgetRhythmGroupCache(Preferences& preferences, const QString& deviceId);
