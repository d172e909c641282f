#pragma once

#include <QHash>
#include <QPointF>

#include "color_maths.h"
#include "light_identity.h"

// Which colours a wheel offers.
enum class PaletteKind { Standard, Special, Temperature };

// Which palette a wheel shows, and in which version. What was worked out for one fits no other.
struct PaletteIdentity {
  QString paletteKey;
  PaletteKind kind = PaletteKind::Standard;
  qint64 contentRevision = 0;  // Another one with every load.
  QString algorithmVersion;
  qint64 layoutRevision = 0;  // Another one when the wheel has changed its size.

  // Returns what it was given; throws std::invalid_argument for what identifies nothing.
  static PaletteIdentity create(PaletteIdentity fields);
  bool operator==(const PaletteIdentity&) const = default;
};

// A place on the wheel of one palette; that of whites is a square from 0 to 1.
class PaletteContextPoint {
 public:
  // Throws std::invalid_argument for a place beside the wheel.
  static PaletteContextPoint create(const PaletteIdentity& identity, QPointF place);
  // Throws std::logic_error when the point belongs to another palette.
  void checkContext(const PaletteIdentity& identity) const;

  const PaletteIdentity& identity() const { return identity_; }
  QPointF place() const { return place_; }

 private:
  PaletteContextPoint(const PaletteIdentity& identity, QPointF place)
      : identity_(identity), place_(place) {}

  PaletteIdentity identity_;
  QPointF place_;
};

enum class LightPaletteState { Cold };

// The colours of a light as they were loaded onto a wheel.
struct PaletteSnapshot {
  struct Slot {
    PaletteContextPoint point;
    RgbColor color;
  };
  PaletteIdentity identity;
  QHash<VersionedColorSlot, Slot> colors;
  QHash<LightIdentity, LightPaletteState> lights;
};
