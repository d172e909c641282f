/*
 * Joins the reasons for keeping a candidate: a flag set on either side stays set, and none is ever
 * cleared.
 */
#include "recovered/extractor_records.h"

namespace hue_recovered {

PoolFlags& PoolFlags::operator|=(const PoolFlags& other) {
  baseKeep |= other.baseKeep;
  coverageRepresentative |= other.coverageRepresentative;
  warmSeed |= other.warmSeed;
  coolSeed |= other.coolSeed;
  bridgeSeed |= other.bridgeSeed;
  diversityKeep |= other.diversityKeep;
  structureKeep |= other.structureKeep;
  return *this;
}

}  // namespace hue_recovered
