#pragma once

#include <array>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "color/oklab.h"
#include "picker/special_palette.h"

namespace hue_recovered {

// The wheel of one palette: its rim runs through vivid versions of the palette's colours, each in a
// sector of the same width, and its centre is nearly white.
class SpecialSession {
 public:
  struct Sector {
    Rgb dominant;    // The palette's colour, as vivid as it gets.
    double hue = 0;  // Its hue in Oklab. This and the centre are in turns.
    double center = 0;
    Rgb edge;  // The colour of the rim there.
  };
  struct Feathers {
    double left, right;  // How far the neighbours reach into a sector, in turns.
  };

  // From the anchors or, when there are none, from the rim. Without either it is a white wheel.
  SpecialSession(std::span<const VisualPaletteAnchor> anchors,
                 std::span<const VisualPaletteAnchor> rim);

  const std::vector<Sector>& sectors() const { return sectors_; }  // 1 to 8.
  const std::array<Oklab, 96>& rim() const { return rim_; }
  std::vector<Feathers> SectorFeathers() const;

  Rgb ColorAt(const Point2d& point) const;
  // The point that looks most like a colour, or that has a chromaticity.
  Point2d PointOf(const Rgb& color) const;
  Point2d PointOf(const Xy& xy) const;

 private:
  Oklab RimColorAt(double turn) const;
  static double RadiusOf(const Oklab& color, const Oklab& rim_color);

  std::vector<Sector> sectors_;
  std::array<Oklab, 96> rim_;
};

// All sessions by their token. They live as long as the program; a reader keeps the one it got,
// even when it is replaced meanwhile.
class SpecialSessionRegistry {
 public:
  static size_t Store(std::string_view token, SpecialSession session);   // How many there are then.
  static std::shared_ptr<const SpecialSession> Find(const char* token);  // Null when unknown.
  static size_t Count();
};

}  // namespace hue_recovered
