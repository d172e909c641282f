#include "palette_context.h"

#include <cmath>
#include <stdexcept>

PaletteIdentity PaletteIdentity::create(PaletteIdentity fields) {
  requireIdentity(fields.paletteKey, "paletteKey");
  requireNonNegative(fields.contentRevision, "contentRevision");
  requireIdentity(fields.algorithmVersion, "algorithmVersion");
  requireNonNegative(fields.layoutRevision, "layoutRevision");
  return fields;
}

PaletteContextPoint PaletteContextPoint::create(const PaletteIdentity& identity, QPointF place) {
  if (!std::isfinite(place.x()) || !std::isfinite(place.y())) {
    throw std::invalid_argument("Non-finite palette point");
  }
  if (identity.kind == PaletteKind::Temperature) {
    requireUnitInterval("x", place.x());
    requireUnitInterval("y", place.y());
  } else if (QPointF::dotProduct(place, place) > 1.000000001) {
    throw std::invalid_argument("Point lies outside the normalized disk");
  }
  return {identity, place};
}

void PaletteContextPoint::checkContext(const PaletteIdentity& identity) const {
  if (!(identity_ == identity)) throw std::logic_error("Palette context mismatch");
}
