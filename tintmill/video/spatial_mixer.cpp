/*
 * Colours fixtures by painting screen zones onto a model of the room. Each valid zone becomes a
 * box of light, and every fixture passes through the boxes in the order they were added, with
 * later ones laid over earlier ones. RenderZones builds a new mixer for each call, so nothing
 * carries over from the last frame. Render must run before Lights is read, because it fills in the
 * colour, chromaticity and brightness.
 */
#include "video/spatial_mixer.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "color/mapper.h"
#include "color/rgb.h"

namespace hue_recovered::video {
namespace {

struct Corners {
  Location first, second;
};

// Which part of the room each zone of the screen colours, in the order of the sampled regions.
constexpr Corners kZoneAreas[] = {
    {{0.33, 0.1, 1.0}, {1.0, -1.0, -1.0}},     // Right third.
    {{-0.33, 0.1, 1.0}, {0.33, -1.0, -1.0}},   // Middle third.
    {{-1.0, 0.1, 1.0}, {-0.33, -1.0, -1.0}},   // Left third.
    {{-0.33, 1.0, 0.33}, {0.33, 0.1, -0.33}},  // Centre.
    {{-0.33, 1.0, -0.33}, {0.33, 0.1, -1.0}},  // Bottom centre.
    {{0.33, 1.0, -0.33}, {1.0, 0.1, -1.0}},    // Bottom right.
    {{0.33, 1.0, 0.33}, {1.0, 0.1, -0.33}},    // Right middle.
    {{0.39, 1.0, 1.0}, {1.0, 0.1, 0.33}},      // Top right.
    {{0.13, 1.0, 1.0}, {0.39, 0.1, 0.33}},     // Top, right of centre.
    {{-0.13, 1.0, 1.0}, {0.13, 0.1, 0.33}},    // Top centre.
    {{-0.39, 1.0, 1.0}, {-0.13, 0.1, 0.33}},   // Top, left of centre.
    {{-1.0, 1.0, 1.0}, {-0.39, 0.1, 0.33}},    // Top left.
    {{-1.0, 1.0, 0.33}, {-0.33, 0.1, -0.33}},  // Left middle.
    {{-1.0, 1.0, -0.33}, {-0.33, 0.1, -1.0}},  // Bottom left.
};

// The ends may come in either order, and both are included. A light at x = 0.33 thus stands in the
// middle and the right third, and the zone added later wins.
bool IsBetween(double value, double a, double b) {
  return value >= std::min(a, b) && value <= std::max(a, b);
}

// At its brightness, but never over full: the brightest channel then gives the measure.
Rgba ZoneLight(const ZoneColor& zone, double brightnessScale) {
  // With 0.0 as the first argument, std::max also turns NaN into 0; swapping the arguments would
  // let it through.
  const double scale = std::max(0.0, brightnessScale);
  const double red = std::max(0.0, zone.red) * scale;
  const double green = std::max(0.0, zone.green) * scale;
  const double blue = std::max(0.0, zone.blue) * scale;
  // One divisor for all channels keeps the hue. Red 0.8 and green 0.4 at scale 2 become 1.6 and
  // 0.8, then 1 and 0.5; at scale 0.5 the divisor is 1 and they stay 0.4 and 0.2.
  const double limit = std::max({1.0, red, green, blue});
  return {red / limit, green / limit, blue / limit, 1.0};
}

double Clamp01Or(double value, double fallback) {
  // Infinity takes the fallback as well, instead of counting as full.
  return std::isfinite(value) ? Clamp01(value) : fallback;
}

// Keeps at most 63 bytes and fills the rest with zeros, so the result is always terminated and
// holds no remains of an earlier id.
void CopyId(std::string_view id, char (&out)[64]) {
  const size_t length = std::min(id.size(), sizeof out - 1);
  std::memcpy(out, id.data(), length);
  std::memset(out + length, 0, sizeof out - length);
}

}  // namespace

double Location::DistanceTo(const Location& other) const {
  return std::hypot(x - other.x, y - other.y, z - other.z);
}

// Unless testsDepth is set, y is ignored and the box reaches through the whole depth of the room.
bool SpatialArea::Contains(const Location& location) const {
  return IsBetween(location.x, first.x, second.x) && IsBetween(location.z, first.z, second.z) &&
         (!testsDepth || IsBetween(location.y, first.y, second.y));
}

// Several areas act as one union, so overlaps do not add up. Outside them alpha is 0, which leaves
// the colour underneath as it was.
Rgba AreaSpatialEffect::GetColorForLight(const SpatialLight& light) const {
  const bool reached = std::any_of(areas_.begin(), areas_.end(), [&](const SpatialArea& area) {
    return area.Contains(light.location);
  });
  return reached ? color_ : Rgba{};
}

Rgba SphereSpatialEffect::GetColorForLight(const SpatialLight& light) const {
  const double distance = center_.DistanceTo(light.location);
  const bool reached = radius_ > 0 && distance <= radius_;
  // The light falls off with the square of the distance: half way out, 0.75 of the intensity
  // remains. With a radius of 0 this division is meaningless, but then reached is false and the
  // share goes unused.
  const double share = distance / radius_;
  const double alpha = reached ? (1 - share * share) * intensity_ : 0;
  return {color_.red, color_.green, color_.blue, Clamp01(alpha)};
}

Rgba SpatialMixer::ApplyEffectsOnLight(const SpatialLight& light) const {
  Rgba mixed;
  for (const auto& effect : effects_) {
    if (effect == nullptr || !effect->IsActive()) continue;
    const Rgba color = effect->GetColorForLight(light);
    const double alpha = Clamp01(color.alpha);
    // Red at alpha 1 followed by blue at alpha 0.25 gives red 0.75 and blue 0.25. The start is
    // black, so a light that nothing covers comes out black.
    mixed.red = alpha * color.red + (1 - alpha) * mixed.red;
    mixed.green = alpha * color.green + (1 - alpha) * mixed.green;
    mixed.blue = alpha * color.blue + (1 - alpha) * mixed.blue;
  }
  return {Clamp01(mixed.red), Clamp01(mixed.green), Clamp01(mixed.blue), 1.0};
}

void SpatialMixer::Render() {
  const Warp2021Mapper mapper;
  for (SpatialLight& light : lights_) {
    light.color = ApplyEffectsOnLight(light);
    Xyb xyb;
    // Converted only after mixing, so that chromaticity and brightness describe the final colour.
    mapper.RgbToXyb({light.color.red, light.color.green, light.color.blue}, &xyb);
    light.x = xyb.x;
    light.y = xyb.y;
    light.brightness = xyb.brightness;
  }
}

// The caller provides room for as many results as there are fixtures; they come in the same order,
// since the mixer keeps its lights as added.
void RenderZones(std::span<const RenderFixture> fixtures, std::span<const ZoneColor> zones,
                 double brightnessScale, RenderFixtureColor* out) {
  SpatialMixer mixer;
  for (const RenderFixture& fixture : fixtures) {
    // An id may fill its array without a terminator, so the search stops at the array's end.
    const std::string id(fixture.id, strnlen(fixture.id, sizeof fixture.id));
    mixer.AddLight({id, {fixture.x, fixture.y, fixture.z}});
  }
  for (const ZoneColor& zone : zones) {
    // A zone with an unknown index is skipped and the others still count.
    if (zone.index < 0 || zone.index >= static_cast<int32_t>(std::size(kZoneAreas))) continue;
    const Corners& corners = kZoneAreas[zone.index];
    auto effect = std::make_shared<AreaSpatialEffect>(ZoneLight(zone, brightnessScale));
    // Depth is not tested, so the y values in kZoneAreas have no influence here. ZoneLight is
    // opaque, hence the last zone given that holds a fixture decides its colour alone.
    effect->AddArea({corners.first, corners.second, "", false});
    mixer.AddEffect(std::move(effect));
  }
  mixer.Render();

  for (const SpatialLight& light : mixer.Lights()) {
    RenderFixtureColor& result = *out++;
    CopyId(light.id, result.id);
    result.red = Clamp01Or(light.color.red, 0);
    result.green = Clamp01Or(light.color.green, 0);
    result.blue = Clamp01Or(light.color.blue, 0);
    // A chromaticity that is not finite falls back to the D65 white point, whereas 0 would be no
    // neutral colour.
    result.x = Clamp01Or(light.x, kD65.x);
    result.y = Clamp01Or(light.y, kD65.y);
    result.brightness = Clamp01Or(light.brightness, 0);
  }
}

}  // namespace hue_recovered::video
