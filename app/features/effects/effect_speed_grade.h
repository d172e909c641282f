#pragma once

#include <QString>

// How fast an effect feels. Its level, 1 to 12, is only a number.
enum class EffectSpeedGrade { VerySlow, Slow, Medium, Fast, VeryFast, Extreme };

EffectSpeedGrade speedGradeOf(int level);
QString speedGradeText(EffectSpeedGrade grade);
