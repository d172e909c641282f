/*
 * Measures how far the wheel's colours have moved from white at 33 radii in each of 18 sectors,
 * and samples rings and curves for drawing. Both are built together on the first request and
 * shared from then on. Afterwards the lookups read the same rows in both directions: from radius
 * to fraction with blending between sectors, from fraction to radius within one sector.
 */
#include "picker/standard_palette_assets.h"

#include <algorithm>
#include <cmath>

#include "color/mapper.h"
#include "color/rgb.h"
#include "color/wheel_hue.h"
#include "picker/color_wheel.h"

namespace hue_recovered {
namespace {

constexpr int kSectors = StandardVisualPaletteInverseLut::kSectors;

// Closer together where pale colours change fastest.
constexpr std::array<double, StandardVisualPaletteInverseLut::kRadii> kRadiusSamples = {
    0.0,
    0.011764705882352941,
    0.023529411764705882,
    0.03529411764705882,
    0.047058823529411764,
    0.058823529411764705,
    0.07058823529411765,
    0.08235294117647059,
    0.09411764705882353,
    0.10490196078431373,
    0.11666666666666667,
    0.1284313725490196,
    0.14019607843137255,
    0.15196078431372548,
    0.16372549019607843,
    0.17549019607843136,
    0.18725490196078431,
    0.19901960784313724,
    0.2107843137254902,
    0.22254901960784312,
    0.23431372549019608,
    0.246078431372549,
    0.297244094488189,
    0.36811023622047245,
    0.4330708661417323,
    0.5039370078740157,
    0.5748031496062992,
    0.6456692913385826,
    0.7165354330708662,
    0.7874015748031495,
    0.8582677165354331,
    0.9291338582677164,
    1.0};

using Row = std::array<double, StandardVisualPaletteInverseLut::kRadii>;

// Linear between samples and constant beyond the ends. The inputs must not fall. Where several
// inputs are equal, the first of them decides, so a fraction shared by several radii gives the
// smallest radius.
double Interpolate(const Row& inputs, const Row& outputs, double x) {
  // Written as a negation so that NaN also takes the first output.
  if (!(x > inputs.front())) return outputs.front();
  for (size_t i = 0; i + 1 < inputs.size(); ++i) {
    if (inputs[i + 1] < x) continue;
    const double length = inputs[i + 1] - inputs[i];
    // A rise this small counts as flat, which avoids dividing by almost nothing.
    const double t = length <= 1e-12 ? 0.0 : (x - inputs[i]) / length;
    return outputs[i] + (outputs[i + 1] - outputs[i]) * t;
  }
  return outputs.back();
}

int SectorOf(double turn) {
  // The limit keeps the index at 17 even if the product reaches 18.
  return std::min(static_cast<int>(kSectors * WrapUnit(turn)), kSectors - 1);
}

Xy WheelXy(double turn, double radius) {
  Rgb color;
  PtColorWheel().PositionToRgb({turn, radius}, &color);
  return Warp2021RgbToXy(color);
}

// Measured on the wheel itself, shortly after the beginning of the sector.
Row SectorFractions(int sector) {
  // The offset is less than a sector's width of 1/18, about 0.056, so the spoke stays inside its
  // own sector.
  const double turn = static_cast<double>(sector) / kSectors + 0.017;
  const Xy white = WheelXy(turn, 0.0), rim = WheelXy(turn, 1.0);
  const double dx = rim.x - white.x, dy = rim.y - white.y;
  Row fractions;
  double reached = 0.0;  // Rounding must not make the row fall anywhere.
  for (size_t i = 0; i < fractions.size(); ++i) {
    const Xy xy = WheelXy(turn, kRadiusSamples[i]);
    const double t = ((xy.x - white.x) * dx + (xy.y - white.y) * dy) / (dx * dx + dy * dy);
    // RadiusAt searches this row as inputs, which needs ascending order: 0.50 followed by 0.49 is
    // stored as 0.50 twice.
    fractions[i] = reached = std::max(reached, t);
  }
  return fractions;
}

constexpr double kRingHuePhase = 0.445;
constexpr double kSoftRingSpread = 0.24;  // In turns.

Oklab RingColor(double turn) {
  return SrgbToOklab(FullValueRgb(DisplayHueAt(kRingHuePhase + turn), 1.0));
}

// The mean of the ring around a place, near colours counting most.
Oklab SoftRingColor(double turn) {
  Oklab sum;
  double total = 0.0;
  for (int i = 0; i <= 20; ++i) {
    // Runs from -0.24 over 0 at i = 10 to 0.24. The deviation is then 2 at both ends, where the
    // weight has dropped to about 0.135.
    const double offset = (2.0 * i / 20.0 - 1.0) * kSoftRingSpread;
    const double deviation = offset / (kSoftRingSpread / 2.0);
    const double weight = std::exp(-0.5 * deviation * deviation) + 1e-6;
    const Oklab color = RingColor(turn + offset);
    sum = {sum.L + weight * color.L, sum.a + weight * color.a, sum.b + weight * color.b};
    total += weight;
  }
  return {sum.L / total, sum.a / total, sum.b / total};
}

StandardVisualPaletteRuntimeDescriptor BuildStandardRuntimeDescriptor() {
  StandardVisualPaletteRuntimeDescriptor descriptor;
  for (size_t i = 0; i < 6; ++i) {
    // Steps backwards by a sixth of a turn: 0.375, 0.208, 0.042, and then -0.125, which wraps to
    // 0.875.
    descriptor.primary_turns[i] = WrapUnit(0.375 - static_cast<double>(i) / 6.0);
  }
  for (size_t i = 0; i < 144; ++i) {
    // Divided by the number of entries because the ring closes: an entry at a full turn would
    // repeat the first.
    const double turn = static_cast<double>(i) / 144.0;
    descriptor.sharp_ring[i] = RingColor(turn);
    descriptor.soft_ring[i] = SoftRingColor(turn);
  }
  for (size_t i = 0; i < 65; ++i) {
    // Divided by one less than the number of entries, so that centre and rim both have one; entry
    // 32 is radius 0.5.
    const double radius = static_cast<double>(i) / 64.0;
    descriptor.chroma_curve[i] = SmoothCurveLookup(kStandardChromaCurve, radius);
    // Both falloffs start at 1 in the centre and end at 0.12 and 0.08. Halfway out they are about
    // 0.75 and 0.63.
    descriptor.steep_falloff[i] = Clamp01(0.12 + 0.88 * std::pow(1.0 - radius, 0.48));
    descriptor.gentle_falloff[i] = Clamp01(0.08 + 0.92 * std::pow(1.0 - radius, 0.74));
    descriptor.lightness_curve[i] = Clamp01(std::pow(radius, 1.92));
  }
  return descriptor;
}

}  // namespace

double StandardVisualPaletteInverseLut::FractionAt(double turn, double radius) const {
  const double position = kSectors * WrapUnit(turn);
  const int sector = SectorOf(turn);
  const double before = Interpolate(kRadiusSamples, fractions[sector], Clamp01(radius));
  const double after =
      Interpolate(kRadiusSamples, fractions[(sector + 1) % kSectors], Clamp01(radius));
  // Turn 0.25 is position 4.5, so rows 4 and 5 count half each. The last sector blends into the
  // first, which closes the circle.
  return Clamp01(before + (after - before) * (position - sector));
}

double StandardVisualPaletteInverseLut::RadiusAt(double turn, double fraction) const {
  // Without blending, this inverts FractionAt exactly only where a sector begins.
  return Interpolate(fractions[SectorOf(turn)], kRadiusSamples, Clamp01(fraction));
}

const StandardVisualPaletteAssets& GetStandardVisualPaletteAssets() {
  // A local static is initialised once even when several threads arrive together; the others wait
  // for it.
  static const StandardVisualPaletteAssets assets = [] {
    StandardVisualPaletteAssets made;
    for (int sector = 0; sector < kSectors; ++sector) {
      made.inverse.fractions[sector] = SectorFractions(sector);
    }
    made.runtime = BuildStandardRuntimeDescriptor();
    return made;
  }();
  return assets;
}

}  // namespace hue_recovered
