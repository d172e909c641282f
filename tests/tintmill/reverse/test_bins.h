#pragma once

#include "reverse/records.h"

// A bin of a colour, its hue in degrees, that has this score.
inline hue_reverse::Bin MakeBin(double degrees, double s, double v, double score = 0.3) {
  hue_reverse::Bin bin;
  bin.h = degrees / 360, bin.s = s, bin.v = v;
  bin.weightedOccurrence = score;
  bin.occurrence = score;
  bin.importance = 1;
  bin.count = 100;
  return bin;
}
