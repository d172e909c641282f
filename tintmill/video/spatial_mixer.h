#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "tintmill.h"

// Colours lights by where they stand. In the room x runs from -1 at the left of the screen to 1, z
// from -1 at its bottom to 1, and y is the depth.
namespace hue_recovered::video {

struct Location {
  double x = 0, y = 0, z = 0;
  double DistanceTo(const Location& other) const;
};

struct Rgba {
  double red = 0, green = 0, blue = 0, alpha = 0;
};

// A box between two opposite corners, which belong to it.
struct SpatialArea {
  Location first, second;
  std::string name;
  bool testsDepth = false;
  bool Contains(const Location& location) const;
};

struct SpatialLight {
  SpatialLight(std::string id, const Location& location) : id(std::move(id)), location(location) {}

  std::string id;
  Location location;
  Rgba color{0, 0, 0, 1};
  double x = 0, y = 0;  // The chromaticity of the colour.
  double brightness = 0;
};

// A source of colour that covers a part of the room.
class SpatialEffect {
 public:
  virtual ~SpatialEffect() = default;
  virtual bool IsActive() const = 0;
  // Alpha tells how much of what lies underneath is covered.
  virtual Rgba GetColorForLight(const SpatialLight& light) const = 0;
};

class AreaSpatialEffect : public SpatialEffect {
 public:
  explicit AreaSpatialEffect(const Rgba& color) : color_(color) {}
  void AddArea(SpatialArea area) { areas_.push_back(std::move(area)); }
  void SetActive(bool active) { active_ = active; }

  bool IsActive() const override { return active_; }
  Rgba GetColorForLight(const SpatialLight& light) const override;

 private:
  std::vector<SpatialArea> areas_;
  Rgba color_;
  bool active_ = true;
};

// Strongest in its centre, gone at its radius.
class SphereSpatialEffect : public SpatialEffect {
 public:
  SphereSpatialEffect(const Location& center, double radius, const Rgba& color, double intensity)
      : center_(center), radius_(radius), color_(color), intensity_(intensity) {}

  bool IsActive() const override { return true; }
  Rgba GetColorForLight(const SpatialLight& light) const override;

 private:
  Location center_;
  double radius_;
  Rgba color_;
  double intensity_;
};

class SpatialMixer {
 public:
  void AddLight(const SpatialLight& light) { lights_.push_back(light); }
  // Covers the effects added before it.
  void AddEffect(std::shared_ptr<const SpatialEffect> effect) {
    effects_.push_back(std::move(effect));
  }
  void ClearEffects() { effects_.clear(); }

  Rgba ApplyEffectsOnLight(const SpatialLight& light) const;
  // Gives every light its colour.
  void Render();
  const std::vector<SpatialLight>& Lights() const { return lights_; }

 private:
  std::vector<SpatialLight> lights_;
  std::vector<std::shared_ptr<const SpatialEffect>> effects_;
};

// Colours the fixtures from the zones of the screen that they stand at; a later zone covers an
// earlier one. Writes one result for each fixture, and only when nothing was thrown.
void RenderZones(std::span<const RenderFixture> fixtures, std::span<const ZoneColor> zones,
                 double brightnessScale, RenderFixtureColor* out);

}  // namespace hue_recovered::video
