/*
 * Computes the colours of two kinds of special wheel, one made from a palette's anchors and one
 * that needs none. AnchorPalette reduces the anchors to mean hues, spaces them evenly around the
 * rim as stops and blends between these. BuildSpecialVisualPaletteRgb takes its rim and inner hues
 * from SoftRings, averaged rings that are filled on the first call and shared afterwards. Both end
 * alike: ShadeAt turns the radius into shares of chroma and darkness, and Shaded applies them to
 * the rim's colour.
 */
#include "picker/special_palette.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "color/chromaticity.h"
#include "color/hue.h"
#include "color/lookup.h"
#include "color/rgb.h"
#include "picker/color_wheel.h"
#include "picker/picker_replay.h"

namespace hue_recovered {
namespace {

constexpr double kTurn = 2.0 * kPi;
constexpr double kSameHue = kPi / 10.0;
constexpr double kPaletteLuminance = 0.835;

double WrapRadians(double angle) { return kTurn * WrapUnit(angle / kTurn); }

// As colourful as a light can show this hue.
Rgb HueDisplayRgb(double hue) {
  // Only the chromaticity of the full-value colour is kept; its brightness gives way to
  // kPaletteLuminance, the same for every hue.
  return XyToDisplayRgb(SrgbToXy(FullValueRgb(hue / kTurn, 1.0)), kPaletteLuminance);
}

struct HueSample {
  double hue, saturation;
};

// The anchors' places play no part here, only their hue in radians and their saturation.
std::vector<HueSample> SortedHues(std::span<const VisualPaletteAnchor> anchors) {
  std::vector<HueSample> samples;
  for (const VisualPaletteAnchor& anchor : anchors) {
    const Hsv hsv = RgbToHsv(Clamp01(anchor.color));
    samples.push_back({kTurn * hsv.h, hsv.s});
  }
  std::sort(samples.begin(), samples.end(),
            [](const HueSample& a, const HueSample& b) { return a.hue < b.hue; });
  return samples;
}

// Neighbours that look alike form a group, across the end of the circle too.
std::vector<std::vector<HueSample>> GroupHues(const std::vector<HueSample>& samples) {
  std::vector<std::vector<HueSample>> groups;
  for (const HueSample& sample : samples) {
    // The samples must be sorted. Each is compared with the last of its group, so groups can
    // chain: 0, 15 and 30 degrees join, though the ends are more than 18 apart.
    if (groups.empty() || sample.hue - groups.back().back().hue > kSameHue) groups.emplace_back();
    groups.back().push_back(sample);
  }
  // Joins hues such as 350 and 5 degrees, 15 apart across 0. A single group is left out, as it
  // would be joined to itself.
  if (groups.size() > 1 &&
      groups.front().front().hue + kTurn - groups.back().back().hue <= kSameHue) {
    groups.front().insert(groups.front().begin(), groups.back().begin(), groups.back().end());
    groups.pop_back();
  }
  return groups;
}

// Colourful members count more, greys hardly at all.
double MeanHue(const std::vector<HueSample>& group) {
  double x = 0.0, y = 0.0;
  for (const HueSample& sample : group) {
    // Adding directions lets 350 and 10 degrees average to 0 instead of 180. The floor of 0.01
    // still gives a group of pure greys a direction.
    const double weight = std::max(0.01, sample.saturation);
    x += weight * std::cos(sample.hue);
    y += weight * std::sin(sample.hue);
  }
  return RadiansOf(x, y);
}

// Begins the circle after its widest gap, so that the hues keep their places as well as they can.
void RotateBehindWidestGap(std::vector<double>& hues) {
  size_t first = 0;
  double widest = -1.0;
  for (size_t i = 0; i < hues.size(); ++i) {
    const size_t next = (i + 1) % hues.size();
    // The last hue is measured across the end of the circle. For 10, 200 and 300 degrees the gaps
    // are 190, 100 and 70, so the order becomes 200, 300, 10.
    const double gap = next == 0 ? hues[next] + kTurn - hues[i] : hues[next] - hues[i];
    if (gap > widest) {
      widest = gap;
      first = next;
    }
  }
  std::rotate(hues.begin(), hues.begin() + static_cast<ptrdiff_t>(first), hues.end());
}

// What a special wheel makes of the colour of its rim on the way to the centre, which is grey and
// light.
struct Shade {
  double chroma;    // The share of the rim's that is left.
  double darkness;  // 0 is white, 1 is the rim's lightness.
  double bend;      // How far a hue follows that of the rim, for wheels that have two.
};

Shade ShadeAt(double radius) {
  static const std::array<Shade, 1025> table = [] {
    std::array<Shade, 1025> made;
    for (size_t i = 0; i < made.size(); ++i) {
      const double r = static_cast<double>(i) / 1024.0;
      made[i] = {SmoothCurveLookup(kSpecialChromaCurve, r), std::pow(r, 1.55),
                 0.18 * std::pow(r, 0.72)};
    }
    return made;
  }();
  const double position = radius * 1024.0;
  // The limit makes radius 1 use the last pair with t = 1 instead of reading past the table.
  const size_t i = std::min<size_t>(static_cast<size_t>(position), 1023);
  const Shade &from = table[i], &to = table[i + 1];
  const double t = position - static_cast<double>(i);
  return {from.chroma + (to.chroma - from.chroma) * t,
          from.darkness + (to.darkness - from.darkness) * t, from.bend + (to.bend - from.bend) * t};
}

Rgb Shaded(const Shade& shade, double rim_lightness, double rim_chroma, double hue) {
  static const double white = SrgbToOklab({1, 1, 1}).L;
  // A rim darker than 0.88 is lifted to it. With white at 1 and a darkness of 0.5, a rim lightness
  // of 0.7 gives 0.94.
  const double lightness = white + (std::max(0.88, rim_lightness) - white) * shade.darkness;
  return OklabToSrgb(OklabFromPolar(lightness, rim_chroma * shade.chroma, hue));
}

// The colours of the display hues around the wheel, each the mean of its surroundings. Computed
// once: a colour costs 42 conversions otherwise, and a picture has a million of them.
class SoftRings {
 public:
  struct Color {
    double lightness, chroma, turn;
  };
  static constexpr double kInnermost = 0.18;

  SoftRings() : rim_(MakeRing(1.0, 0.04)) {
    for (size_t i = 0; i < inner_.size(); ++i) {
      const double position = static_cast<double>(i) / (inner_.size() - 1);
      inner_[i] = MakeRing(kInnermost + (1.0 - kInnermost) * position, 0.05);
    }
  }

  Color RimColor(double turn) const { return At(rim_, turn); }

  double InnerHue(double turn, double radius) const {
    // The radius must not be below kInnermost, or the position would be negative. With 12 rings, a
    // radius of 0.59 gives 5.5, halfway between rings 5 and 6.
    const double position = (radius - kInnermost) / (1.0 - kInnermost) * (inner_.size() - 1);
    const size_t i = std::min(static_cast<size_t>(position), inner_.size() - 2);
    return LerpTurn(At(inner_[i], turn).turn, At(inner_[i + 1], turn).turn,
                    position - static_cast<double>(i));
  }

 private:
  using Ring = std::array<Color, 720>;

  static Color At(const Ring& ring, double turn) {
    const double position = turn * ring.size();
    const size_t i = std::min(static_cast<size_t>(position), ring.size() - 1);
    // The entry after the last is the first again, so the ring closes without a seam.
    const Color &from = ring[i], &to = ring[(i + 1) % ring.size()];
    const double t = position - static_cast<double>(i);
    return {from.lightness + (to.lightness - from.lightness) * t,
            from.chroma + (to.chroma - from.chroma) * t, LerpTurn(from.turn, to.turn, t)};
  }

  // `spread` is in turns, and 21 samples lie within it on either side.
  static Ring MakeRing(double radius, double spread) {
    const PickerReplay replay(nullptr, nullptr, PickerPresentationGeometry::Direct,
                              PickerDisplayMode::SpecialPalette);
    std::array<Oklab, std::tuple_size_v<Ring>> sharp;
    for (size_t i = 0; i < sharp.size(); ++i) {
      Rgb color;
      const double turn = static_cast<double>(i) / sharp.size();
      replay.DisplayPointToDisplayRgb(PolarToDisc({turn, radius}), &color);
      sharp[i] = SrgbToOklab(color);
    }
    Ring ring;
    for (size_t i = 0; i < ring.size(); ++i) {
      Oklab sum;
      double total = 0.0;
      for (int k = -10; k <= 10; ++k) {
        const double offset = k / 10.0;
        const double weight = std::exp(-2.0 * offset * offset) + 1e-6;
        const double position = static_cast<double>(i) + offset * spread * sharp.size();
        const double before = std::floor(position);
        // Adding the size first brings negative positions back onto the ring: entry 0 with a
        // spread of 0.04 reaches to -28.8, which reads entries 691 and 692.
        const size_t from = static_cast<size_t>(before + sharp.size()) % sharp.size();
        const Oklab color = Lerp(sharp[from], sharp[(from + 1) % sharp.size()], position - before);
        sum = {sum.L + weight * color.L, sum.a + weight * color.a, sum.b + weight * color.b};
        total += weight;
      }
      // The direction of the sum needs no division by the weights. Chroma is that of the mean, so
      // opposite hues within the spread cancel out.
      ring[i] = {sum.L / total, sum.chroma() / total, sum.turn()};
    }
    return ring;
  }

  Ring rim_;
  std::array<Ring, 12> inner_;
};

}  // namespace

AnchorPalette::AnchorPalette(std::span<const VisualPaletteAnchor> anchors) {
  std::vector<double> hues;
  for (const auto& group : GroupHues(SortedHues(anchors))) hues.push_back(MeanHue(group));
  // Needed again, because the mean of a group that was joined across 0 may lie at the end of the
  // circle.
  std::sort(hues.begin(), hues.end());
  RotateBehindWidestGap(hues);
  for (size_t i = 0; i < hues.size(); ++i) {
    // Hues keep their order but not their distances: 200, 300 and 10 degrees get stops at 200, 320
    // and 80, each with the colour of its own hue.
    const double spread = kTurn * static_cast<double>(i) / static_cast<double>(hues.size());
    stops_.push_back({WrapRadians(hues[0] + spread), SrgbToOklab(HueDisplayRgb(hues[i]))});
  }
  std::sort(stops_.begin(), stops_.end(),
            [](const HueStop& a, const HueStop& b) { return a.angle < b.angle; });
}

Oklab AnchorPalette::RimColorAt(double angle) const {
  const auto next = std::upper_bound(stops_.begin(), stops_.end(), angle,
                                     [](double a, const HueStop& stop) { return a < stop.angle; });
  // Before the first stop and after the last, the pair is the last and the first. With these at
  // 320 and 80 degrees, angle 0 is 40 / 120 of the way. The stops must not be empty.
  const HueStop& from = next == stops_.begin() ? stops_.back() : *(next - 1);
  const HueStop& to = next == stops_.end() ? stops_.front() : *next;
  const double length = WrapRadians(to.angle - from.angle);
  // With a single stop both ends are the same and the length is 0, which must not be divided by.
  if (length <= 1e-12) return from.color;
  return Lerp(from.color, to.color, WrapRadians(angle - from.angle) / length);
}

Rgb AnchorPalette::ColorAt(const Point2d& point) const {
  if (stops_.empty()) return {};
  const PolarPoint position = DiscToPolar(point);
  const Oklab rim = RimColorAt(kTurn * position.turn);
  return Shaded(ShadeAt(position.radius), rim.L, rim.chroma(), rim.hue());
}

Rgb BuildSpecialVisualPaletteRgb(const Point2d& point) {
  static const SoftRings rings;
  const PolarPoint position = DiscToPolar(point);
  const SoftRings::Color rim = rings.RimColor(position.turn);
  const double inner_hue =
      rings.InnerHue(position.turn, std::max(SoftRings::kInnermost, position.radius));
  const Shade shade = ShadeAt(position.radius);
  // The hue follows mostly the inner ring; the rim's share is 0 at the centre and grows to only
  // 0.18 at radius 1.
  return Shaded(shade, rim.lightness, rim.chroma,
                kTurn * LerpTurn(inner_hue, rim.turn, shade.bend));
}

}  // namespace hue_recovered
