/*
 * Spreads three key colours over nine stops, mixing in Oklab and easing with a cosine so that the
 * change slows down at each key. The keys are picked from the given colours first, then dimmed,
 * then mixed.
 */
#include "sync_card_colors.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "oklab.h"

namespace {

using Keys = std::array<QColor, 3>;

// One colour fills all three places, two get their mix as the middle, and of four the third is the
// middle. None at all means two blues.
Keys keysOf(const QList<QColor>& colors) {
  if (colors.isEmpty()) return keysOf({0xFF38BDF8, 0xFF0A65CC});
  const QColor& first = colors.first();
  const QColor& last = colors.last();
  if (colors.size() > 2) return {first, colors[colors.size() / 2], last};
  const OklabColor from = OklabColor::fromColor(first), to = OklabColor::fromColor(last);
  return {first, OklabColor::lerp(from, to, 0.5).toColor(), last};
}

OklabColor dimmed(const QColor& color, double glow) {
  OklchColor dim = OklchColor::fromColor(color);
  dim.lightness = std::clamp(dim.lightness * glow, 0.0, 1.0);
  // Colour fades later than lightness: a glow of 0.5 halves the lightness but keeps the full
  // chroma, and 0.25 halves the chroma.
  dim.chroma *= std::clamp(2 * glow, 0.0, 1.0);
  return OklabColor::fromColor(dim.toColor());
}

}  // namespace

QList<QColor> syncCardColors(const QList<QColor>& colors, double glow) {
  constexpr int kSteps = 8;
  const Keys keys = keysOf(colors);
  QList<QColor> stops;
  for (int step = 0; step <= kSteps; ++step) {
    const double position = 2.0 * step / kSteps;  // From one key to the next in steps of 1.
    // Step 4 is at 1 and still ends the first pair with a share of 1, and step 5, at 1.25, starts
    // the second with about 0.15. Step 8 ends on the last key, so nothing past it is read.
    const size_t from = position > 1 ? 1 : 0;
    const double share = (1 - std::cos(std::numbers::pi * (position - double(from)))) / 2;
    stops.append(OklabColor::lerp(dimmed(keys[from], glow), dimmed(keys[from + 1], glow),
                                  std::clamp(share, 0.0, 1.0))
                     .toColor());
  }
  return stops;
}
