/*
 * Labels groups of connected accepted pixels with a flood fill. Run scans row by row, and each
 * accepted pixel without a label starts a new component, which Spread extends from a stack until
 * no neighbour can join. The labels also serve as the mark of visited pixels.
 */
#include "recovered/pixel_map.h"

#include "recovered/color_steps.h"

namespace hue_recovered {
namespace {

struct Step {
  int32_t x, y;
};
constexpr Step kDirections[] = {{-1, -1}, {0, -1}, {1, -1}, {-1, 0},
                                {1, 0},   {-1, 1}, {0, 1},  {1, 1}};

class Flood {
 public:
  Flood(const PixelMap& map, const ComponentRules& rules) : map_(map), rules_(rules) {
    found_.labels.assign(map.accepted.size(), -1);
  }

  PixelComponents Run() {
    for (int32_t y = 0; y < map_.height; ++y) {
      for (int32_t x = 0; x < map_.width; ++x) {
        if (!map_.accepted[map_.Index(x, y)] || found_.labels[map_.Index(x, y)] >= 0) continue;
        Add(x, y);
        Spread();
        // Raised only after the spread, because Add uses the count as the label of the current
        // component.
        ++found_.count;
      }
    }
    // Gives the result away, so a Flood can run only once.
    return std::move(found_);
  }

 private:
  void Add(int32_t x, int32_t y) {
    // Labelled when pushed, not when popped, so that no pixel gets onto the stack twice.
    found_.labels[map_.Index(x, y)] = found_.count;
    open_.push_back({x, y});
  }

  void Spread() {
    while (!open_.empty()) {
      const Step from = open_.back();
      open_.pop_back();
      for (const Step& step : kDirections) {
        TryAdd(from, {from.x + step.x, from.y + step.y});
        // Only a pixel that was not accepted can be jumped. An accepted one with too sharp a step
        // still blocks this direction.
        if (rules_.jumpGaps && !map_.IsAccepted(from.x + step.x, from.y + step.y)) {
          TryAdd(from, {from.x + 2 * step.x, from.y + 2 * step.y});
        }
      }
    }
  }

  void TryAdd(const Step& from, const Step& to) {
    if (!map_.IsAccepted(to.x, to.y) || found_.labels[map_.Index(to.x, to.y)] >= 0) return;
    const double step = HsvStepDifference(map_.colors[map_.Index(from.x, from.y)],
                                          map_.colors[map_.Index(to.x, to.y)]);
    if (step <= rules_.maxStep) Add(to.x, to.y);
  }

  const PixelMap& map_;
  const ComponentRules& rules_;
  PixelComponents found_;
  std::vector<Step> open_;
};

}  // namespace

PixelComponents FindComponents(const PixelMap& map, const ComponentRules& rules) {
  return Flood(map, rules).Run();
}

}  // namespace hue_recovered
