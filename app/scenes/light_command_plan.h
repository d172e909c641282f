#pragma once

#include "color_maths.h"
#include "light_entry.h"
#include "scene_model.h"

// Tells which white stands for a scene on a light without colours, and whether a scene's colours
// differ at all. Lights with colours do not follow it: each gets the whole scene.
//
// A plan shares the colours out among lights, each of which shows what it can: several of them,
// one, a white that comes near to one, or only the brightness. A light that leaves hands its
// colours back, and the next one takes them first. Values throughout: every change makes a new
// plan.

// How the screen shows what a light is told. None where that has no colour of its own.
std::optional<RgbColor> displayRgbOf(const ColorTarget& target);

// One colour of a scene, for one light or one place on it.
class LightCommand {
 public:
  // Without `rgb` the screen shows it as displayRgbOf() says. Throws std::invalid_argument for a
  // brightness outside 0..1.
  explicit LightCommand(ColorTarget colorTarget, std::optional<double> brightness = {},
                        std::optional<RgbColor> rgb = {});
  static LightCommand fromRgb(const RgbColor& color, double brightness);

  const ColorTarget& colorTarget() const { return colorTarget_; }
  const std::optional<double>& brightness() const { return brightness_; }
  std::optional<RgbColor> rgb() const { return rgb_ ? rgb_ : displayRgbOf(colorTarget_); }

  // What looks equal on the screen is equal.
  friend bool operator==(const LightCommand& a, const LightCommand& b);

 private:
  ColorTarget colorTarget_;
  std::optional<double> brightness_;
  std::optional<RgbColor> rgb_;  // Where it was given: it takes its time to work out.
};
using LightCommands = QList<LightCommand>;

// What is wanted of a light, whatever the colours.
struct LightIntent {
  double brightness = 1;
  double mired = 1e6 / 2700;
};

// What one light shows in a plan.
struct LightTarget {
  std::optional<double> brightness;
  ColorTarget colorTarget;

  // One for each place on the light.
  LightCommands commands() const;
  bool operator==(const LightTarget&) const = default;
};

class LightCommandPlan {
 public:
  struct PlannedLight {
    LightIdentity light;
    LightTarget target;
    bool operator==(const PlannedLight&) const = default;
  };

  LightCommandPlan() = default;
  explicit LightCommandPlan(LightCommands palette, QList<PlannedLight> targets = {})
      : targets_(std::move(targets)), palette_(std::move(palette)) {}

  // In the order in which they joined.
  const QList<PlannedLight>& targets() const { return targets_; }
  // The colours that no light shows yet.
  const LightCommands& palette() const { return palette_; }
  LightCommands assignedCommands() const;
  LightCommands allCommands() const { return assignedCommands() + palette_; }

  // Unchanged when the light is in it already, or has not told what it can do.
  LightCommandPlan withLight(const LightCapabilities& can, const LightIntent& intent) const;
  LightCommandPlan withoutLight(const LightIdentity& light) const;

  bool operator==(const LightCommandPlan&) const = default;

 private:
  QList<PlannedLight> targets_;
  LightCommands palette_;
};

LightCommandPlan buildPlanFromColors(const QList<RgbColor>& colors, double brightness);
LightCommandPlan buildScenePlan(const SceneModel& scene);
LightIntent intentOf(const SceneModel& scene);

// What the plan has for one more light, or why it has nothing.
struct TargetResolution {
  std::optional<LightTarget> accepted;
  QString rejection;
};
TargetResolution resolveLightTarget(const LightCapabilities& can, const LightIntent& intent,
                                    const LightCommandPlan& plan);

// ---- The steps of it

// The candidates that `used` holds least often, each once while there are others. The first wins.
LightCommands pickCommandsForSlots(const LightCommands& used, const LightCommands& candidates,
                                   qsizetype count);
// There has to be a candidate.
LightCommand leastUsedCommand(const LightCommands& used, const LightCommands& candidates);
// Around the hue circle, beginning after its widest gap.
LightCommands orderByHue(const LightCommands& commands);
// The white that comes nearest to a colour, after McCamy. None for colours that are far from white.
std::optional<int> mcCamyKelvin(const Chromaticity& color);

// ---- Whether there is anything to see when lights move through its colours

// Lights get the chromaticity alone: two shades of one colour look the same on them.
QSet<QRgb> distinctPlanColours(const LightCommandPlan& plan);
inline bool planHasMultipleColours(const LightCommandPlan& plan) {
  return distinctPlanColours(plan).size() > 1;
}
