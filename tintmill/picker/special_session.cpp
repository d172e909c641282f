/*
 * Builds a colour wheel from a palette, finds the colour at a point and the point for a colour,
 * and keeps finished wheels by token. The constructor makes the palette's colours vivid, drops
 * near duplicates, gives the rest equal sectors and blends their edges into a rim table. ColorAt
 * fades a rim colour towards the centre along the standard wheel's curves. RadiusOf reads the same
 * curves backwards, and the searches in PointOf build on both. The registry hands out shared
 * pointers to constant sessions, so one can be replaced while another thread still reads it.
 */
#include "picker/special_session.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <mutex>
#include <string>
#include <string_view>

#include "color/chromaticity.h"
#include "color/hue.h"
#include "color/lookup.h"
#include "color/plane.h"
#include "color/rgb.h"
#include "picker/color_wheel.h"
#include "picker/standard_palette_assets.h"

namespace hue_recovered {
namespace {

using Sector = SpecialSession::Sector;

double Ease(double t) { return t * t * (3.0 - 2.0 * t); }

double Chroma(double radius) {
  return Lut65Lookup(GetStandardVisualPaletteAssets().runtime.chroma_curve, radius);
}

// From the centre's lightness to that of the rim.
double Lightness(double rim_lightness, double radius) {
  const double center = 1.0 + (rim_lightness - 1.0) * kCenterLightnessWeight;
  return center + (rim_lightness - center) *
                      Lut65Lookup(GetStandardVisualPaletteAssets().runtime.lightness_curve, radius);
}

// Where on the way from the centre to the rim a rising curve reaches a value.
double RadiusAt(std::span<const double, 65> curve, double value) {
  // The negated test sends NaN to 0 as well. Past both tests the value lies inside the curve, so
  // `next` has an entry before it and is greater than that entry. A value halfway between entries
  // 9 and 10 gives 9.5 / 64.
  if (!(value > curve.front())) return 0.0;
  if (value >= curve.back()) return 1.0;
  const auto next = std::upper_bound(curve.begin(), curve.end(), value);
  const double before = *(next - 1);
  return (static_cast<double>(next - curve.begin() - 1) + (value - before) / (*next - before)) /
         64.0;
}

bool IsInGamut(const Rgb& linear) {
  return std::min({linear.red, linear.green, linear.blue}) >= 0.0 && LargestChannel(linear) <= 1.0;
}

// How colourful sRGB can be there.
double LargestChroma(double lightness, double hue) {
  // Halves the range 24 times, down to about 3e-8. The lower end only moves to chromas that passed
  // the test, so it is the one returned.
  double low = 0.0, high = 0.55;
  for (int i = 0; i < 24; ++i) {
    const double middle = (low + high) / 2.0;
    (IsInGamut(OklabToLinear(OklabFromPolar(lightness, middle, hue))) ? low : high) = middle;
  }
  return low;
}

// The same hue near the most colourful lightness that is not far from its own.
Rgb VividEdgeColor(const Rgb& color) {
  const Oklab lab = SrgbToOklab(color);
  const double own = Clamp01(lab.L), hue = lab.hue();
  // An own lightness of 0.9 searches from 0.74 to 0.82. For a very dark 0.1 the limits are 0.3 and
  // 0.26, and the loop walks downwards.
  const double darkest = std::max(own - 0.16, 0.3), lightest = std::min(own + 0.16, 0.82);
  double best_score = -std::numeric_limits<double>::infinity();
  double best_chroma = 0.0, best_lightness = 0.0;
  for (int i = 0; i <= 24; ++i) {
    const double lightness = darkest + (lightest - darkest) * i / 24.0;
    const double chroma = LargestChroma(lightness, hue);
    // A lightness 0.1 away must offer 0.018 more chroma to win.
    const double score = chroma - 0.18 * std::fabs(lightness - own);
    if (score > best_score) {
      best_score = score;
      best_chroma = chroma;
      best_lightness = lightness;
    }
  }
  const double own_chroma = lab.chroma();
  // The limit below and the 0.985 here keep the result between 98.5% and 100% of the best chroma.
  // With a best of 0.3 and an own chroma of 0.1, 0.2955 is taken.
  const double wanted = std::max({1.1 * own_chroma, 0.985 * best_chroma, own_chroma + 0.08, 0.24});
  return OklabToSrgb(OklabFromPolar(best_lightness, std::min(best_chroma, wanted), hue));
}

struct Dominant {
  Rgb color;
  double hue, position;  // In turns.
};

bool AreNear(const Dominant& a, const Dominant& b) {
  const double dr = a.color.red - b.color.red, dg = a.color.green - b.color.green,
               db = a.color.blue - b.color.blue;
  // Both must hold: hues within 7.2 degrees, and less than 0.05 between the colours, as 0.0025 is
  // a square.
  return std::fabs(SignedTurnDelta(a.hue, b.hue)) <= 0.02 && dr * dr + dg * dg + db * db < 0.0025;
}

bool IsMoreColorful(const Dominant& a, const Dominant& b) {
  return SrgbToOklab(a.color).chroma() > SrgbToOklab(b.color).chroma();
}

double PositionOf(const Point2d& point) {
  const double turn = TurnOf(point.x, point.y);
  if (std::isnan(turn)) return 1.0;  // Sorts last; NaN would break the order.
  return turn >= 0.99999 ? 0.0 : turn;
}

// The palette's colours around the wheel; of near neighbours only the more colourful one stays.
std::vector<Dominant> PrepareDominantColors(std::span<const VisualPaletteAnchor> anchors) {
  // White stands in for an empty palette, so the session has at least one sector, which its
  // divisions rely on.
  if (anchors.empty()) return {{{1, 1, 1}, 0, 0}};
  std::vector<Dominant> sorted;
  for (const VisualPaletteAnchor& anchor : anchors) {
    const Rgb vivid = VividEdgeColor(anchor.color);
    sorted.push_back({vivid, SrgbToOklab(vivid).turn(), PositionOf(anchor.point)});
  }
  std::sort(sorted.begin(), sorted.end(),
            [](const Dominant& a, const Dominant& b) { return a.position < b.position; });
  std::vector<Dominant> kept;
  for (const Dominant& color : sorted) {
    // Compared with the last colour kept, which may already have replaced an earlier one.
    if (kept.empty() || !AreNear(kept.back(), color)) {
      kept.push_back(color);
    } else if (IsMoreColorful(color, kept.back())) {
      kept.back() = color;
    }
  }
  // The last and the first are neighbours across 0 too. On equal chroma the first one stays.
  if (kept.size() > 1 && AreNear(kept.front(), kept.back())) {
    kept.erase(IsMoreColorful(kept.back(), kept.front()) ? kept.begin() : kept.end() - 1);
  }
  return kept;
}

double Distance(const Oklab& a, const Oklab& b) {
  return std::hypot(a.L - b.L, a.a - b.a, a.b - b.b);
}

}  // namespace

SpecialSession::SpecialSession(std::span<const VisualPaletteAnchor> anchors,
                               std::span<const VisualPaletteAnchor> rim) {
  const std::vector<Dominant> colors = PrepareDominantColors(anchors.empty() ? rim : anchors);
  for (size_t i = 0; i < colors.size(); ++i) {
    // The anchors' places decide only the order; the sectors themselves are evenly spread.
    const double center = static_cast<double>(i) / static_cast<double>(colors.size());
    sectors_.push_back({colors[i].color, colors[i].hue, center, VividEdgeColor(colors[i].color)});
  }
  for (size_t i = 0; i < rim_.size(); ++i) {
    // With 3 sectors, the entry halfway through the table gets 1.5, midway between the edges of
    // sectors 1 and 2. The position stays below the number of sectors, so the index is valid.
    const double position =
        static_cast<double>(i * sectors_.size()) / static_cast<double>(rim_.size());
    const size_t sector = static_cast<size_t>(position);
    const Oklab from = SrgbToOklab(sectors_[sector].edge);
    const Oklab to = SrgbToOklab(sectors_[(sector + 1) % sectors_.size()].edge);
    // By way of sRGB, since the straight way between two vivid colours may leave it.
    rim_[i] =
        SrgbToOklab(OklabToSrgb(Lerp(from, to, Ease(position - static_cast<double>(sector)))));
  }
}

std::vector<SpecialSession::Feathers> SpecialSession::SectorFeathers() const {
  const size_t count = sectors_.size();
  if (count == 1) return {{0.0, 0.0}};
  const double width = 1.0 / static_cast<double>(count);
  // With 4 sectors the width is 0.25, a third of it is set aside and base is 0.0833. The reach
  // then runs from 0.025 for equal edges to 0.035 for those at least 0.18 apart.
  const double base = (width - std::max(width / 3.0, 0.05)) / 2.0;
  const auto reach = [&](const Sector& a, const Sector& b) {
    const double distance = Distance(SrgbToOklab(a.edge), SrgbToOklab(b.edge));
    return base * (0.3 + 0.12 * Ease(Clamp01(distance / 0.18)));
  };
  std::vector<Feathers> feathers;
  for (size_t i = 0; i < count; ++i) {
    feathers.push_back({reach(sectors_[i], sectors_[(i + count - 1) % count]),
                        reach(sectors_[i], sectors_[(i + 1) % count])});
  }
  return feathers;
}

Oklab SpecialSession::RimColorAt(double turn) const {
  const double position = WrapUnit(turn) * static_cast<double>(rim_.size());
  // Guards against a product that rounds up to the size of the table.
  const size_t i = std::min(static_cast<size_t>(position), rim_.size() - 1);
  return Lerp(rim_[i], rim_[(i + 1) % rim_.size()], position - static_cast<double>(i));
}

Rgb SpecialSession::ColorAt(const Point2d& point) const {
  const PolarPoint position = DiscToPolar(point);
  const Oklab rim = RimColorAt(position.turn);
  return OklabToSrgb(OklabFromPolar(Lightness(rim.L, position.radius),
                                    rim.chroma() * Chroma(position.radius), rim.hue()));
}

// Where on the way from the centre to a rim colour a colour belongs: by its chroma or, when it is
// nearly grey, by its lightness.
double SpecialSession::RadiusOf(const Oklab& color, const Oklab& rim_color) {
  const auto& curves = GetStandardVisualPaletteAssets().runtime;
  const double center = Lightness(rim_color.L, 0.0);
  // If the rim is as light as the centre this divides by 0, and RadiusAt turns the infinity or NaN
  // into 1 or 0.
  const double by_lightness =
      RadiusAt(curves.lightness_curve, (center - color.L) / (center - rim_color.L));
  const double chroma = color.chroma();
  const double by_chroma = RadiusAt(curves.chroma_curve, chroma / rim_color.chroma());
  // A chroma of 0.03 counts a quarter by chroma and the rest by lightness; from 0.12 on chroma
  // alone decides.
  return by_lightness + Clamp01(chroma / 0.12) * (by_chroma - by_lightness);
}

Point2d SpecialSession::PointOf(const Rgb& target) const {
  const Rgb wanted = Clamp01(target);
  const Oklab wanted_lab = SrgbToOklab(wanted);
  const Xy wanted_xy = SrgbToXy(wanted);
  // The radius follows from the turn, so only the turn has to be searched.
  const auto point_at = [&](double turn) {
    return PolarToDisc({turn, RadiusOf(wanted_lab, RimColorAt(turn))});
  };
  // One sector has the same colour all around, so any turn would do.
  if (sectors_.size() == 1) return point_at(0.0);

  double best_error = std::numeric_limits<double>::infinity(), best_turn = 0.0;
  const auto attempt = [&](double turn) {
    const Rgb color = ColorAt(point_at(turn));
    const double dr = color.red - wanted.red, dg = color.green - wanted.green,
                 db = color.blue - wanted.blue;
    const double hue_error =
        std::fabs(SignedTurnDelta(SrgbToOklab(color).turn(), wanted_lab.turn()));
    const double error = dr * dr + dg * dg + db * db + 0.35 * hue_error +
                         24.0 * SquaredDistance(SrgbToXy(color), wanted_xy);
    // An error that is NaN does not pass this test, so it cannot displace a good turn.
    if (error < best_error) {
      best_error = error;
      best_turn = turn;
    }
  };
  double step = 1.0 / static_cast<double>(rim_.size());
  for (size_t i = 0; i < rim_.size(); ++i) attempt(static_cast<double>(i) * step);
  for (int pass = 0; pass < 4; ++pass, step /= 4.0) {
    // A copy, since attempts move best_turn during the pass. From the second pass on, three steps
    // either way reach 3/4 of the step before, just short of turns already tried.
    const double center = best_turn;
    for (int i = -3; i <= 3; ++i) attempt(center + i * step);
  }
  return point_at(best_turn);
}

Point2d SpecialSession::PointOf(const Xy& xy) const {
  const Rgb color = XyToSrgb(xy, 0.835);
  const Xy wanted = SrgbToXy(color);  // The nearest that sRGB can show.
  const auto error = [&](const Point2d& p) {
    return SquaredDistance(SrgbToXy(ColorAt(p)), wanted);
  };
  // A chromaticity says nothing of the lightness, so the colour is only nearly the right one. From
  // its place it is never far to where the chromaticity is exact.
  Point2d best = PointOf(color);
  double best_error = error(best);
  // Tries four directions and halves the step when none helps. Ten halvings bring 0.1 below 1e-4;
  // the other rounds each lower the error, so they cannot go in a circle.
  for (double step = 0.1; step > 1e-4;) {
    const Point2d start = best;
    for (const Point2d& way : {Point2d{step, 0}, {-step, 0}, {0, step}, {0, -step}}) {
      const Point2d candidate = MoveIntoDisc({start.x + way.x, start.y + way.y});
      const double candidate_error = error(candidate);
      if (!(candidate_error < best_error)) continue;
      best_error = candidate_error;
      best = candidate;
    }
    if (best.x == start.x && best.y == start.y) step /= 2.0;
  }
  return best;
}

namespace {

struct Registry {
  std::mutex mutex;
  // The transparent std::less<> lets Find look up a string_view without making a string.
  std::map<std::string, std::shared_ptr<const SpecialSession>, std::less<>> sessions;
};

Registry& TheRegistry() {
  static Registry& registry = *new Registry;  // Threads may still read it when the program ends.
  return registry;
}

}  // namespace

size_t SpecialSessionRegistry::Store(std::string_view token, SpecialSession session) {
  // Made before the lock is taken, so other threads wait only for the map to change.
  auto stored = std::make_shared<const SpecialSession>(std::move(session));
  Registry& registry = TheRegistry();
  const std::lock_guard lock(registry.mutex);
  registry.sessions.insert_or_assign(std::string(token), std::move(stored));
  return registry.sessions.size();
}

std::shared_ptr<const SpecialSession> SpecialSessionRegistry::Find(const char* token) {
  // A string_view must not be made from a null pointer.
  if (token == nullptr) return nullptr;
  Registry& registry = TheRegistry();
  const std::lock_guard lock(registry.mutex);
  const auto found = registry.sessions.find(std::string_view(token));
  // The pointer is copied while the lock is held; after that the session stays alive without it.
  return found == registry.sessions.end() ? nullptr : found->second;
}

// Only a snapshot, as another thread may store a session right after the lock is released.
size_t SpecialSessionRegistry::Count() {
  Registry& registry = TheRegistry();
  const std::lock_guard lock(registry.mutex);
  return registry.sessions.size();
}

}  // namespace hue_recovered
