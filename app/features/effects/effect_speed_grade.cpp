/*
 * Sorts an effect's speed level into a grade and gives the grade its translated text.
 */
#include "effect_speed_grade.h"

#include "translate.h"

EffectSpeedGrade speedGradeOf(int level) {
  using enum EffectSpeedGrade;
  constexpr EffectSpeedGrade grades[] = {VerySlow, VerySlow, Slow, Slow,     Medium,   Medium,
                                         Medium,   Fast,     Fast, VeryFast, VeryFast, Extreme};
  // Level 7 reads grades[6], which is Medium; a level outside the table counts as Fast.
  return level >= 1 && level <= 12 ? grades[level - 1] : Fast;
}

QString speedGradeText(EffectSpeedGrade grade) {
  // The keys follow the order of the enum, whose value is the index.
  constexpr const char* keys[] = {"Very Slow", "Slow", "Medium", "Fast", "Very Fast", "Extreme"};
  return translate(QString::fromLatin1(keys[int(grade)]));
}
