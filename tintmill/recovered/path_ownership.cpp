/*
 * Measures the connected groups of accepted pixels in a picture and picks the one that looks most
 * like a path. AnalysePathOwnership labels the pixels twice, first by direct contact and then with
 * one-pixel gaps jumped. For each labelling, Shapes gathers the figures of every component in one
 * pass over the map, and a writer copies those of the chosen ones into the record. The number of
 * accepted pixels must be in the record before either writer runs, since both subtract from it.
 */
#include "recovered/path_ownership.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <numeric>

#include "color/rgb.h"
#include "recovered/color_steps.h"

namespace hue_recovered {
namespace {

constexpr double kEpsilon = 1e-12;

// The shape of one component.
struct ComponentStats {
  int32_t size = 0;
  // The box starts inside out, so that the first pixel sets all four sides. Until then width and
  // height mean nothing, which is why the measures below test the size first.
  int32_t left = INT_MAX, right = -1, top = INT_MAX, bottom = -1;
  int32_t boundary = 0, endpoints = 0, junctions = 0;  // Pixels, by their neighbours.
  int32_t seamEdges = 0, smoothEdges = 0;              // Between neighbours.

  int32_t Width() const { return right - left + 1; }
  int32_t Height() const { return bottom - top + 1; }

  // Long side by short side, so never below 1 for a component with pixels: a box of 12 by 3 gives
  // 4, upright or lying.
  double AspectRatio() const {
    return size == 0 ? 0 : double(std::max(Width(), Height())) / std::min(Width(), Height());
  }
  // The share of its box that it fills.
  double Extent() const { return size == 0 ? 0 : Clamp01(size / (double(Width()) * Height())); }
  // Both relative to the diagonal of the picture.
  double EndpointDistance(double diagonal) const {
    // Runs between the corner pixels of the box, not between the pixels counted as endpoints. A
    // box 4 wide and 5 high gives hypot(3, 4) = 5, which is 0.1 in a picture of 30 by 40. A single
    // pixel gives 0, while Span, which counts whole pixels, gives more.
    return size == 0 ? 0 : Clamp01(std::hypot(right - left, bottom - top) / diagonal);
  }
  double Span(double diagonal) const {
    return size == 0 ? 0 : Clamp01(std::hypot(Width(), Height()) / diagonal);
  }
  double SeamRatio() const {
    const int32_t edges = seamEdges + smoothEdges;
    return edges == 0 ? 0 : double(seamEdges) / edges;
  }
};

class Shapes {
 public:
  Shapes(const PixelMap& map, const PixelComponents& components, double seam, int32_t pixels)
      : diagonal_(std::hypot(map.width, map.height)), pixels_(pixels), stats_(components.count) {
    for (int32_t y = 0; y < map.height; ++y) {
      for (int32_t x = 0; x < map.width; ++x) Measure(map, components, seam, x, y);
    }
  }

  int32_t Count() const { return static_cast<int32_t>(stats_.size()); }
  const ComponentStats& At(int32_t index) const { return stats_[index]; }
  double Diagonal() const { return diagonal_; }
  double Coverage(const ComponentStats& stats) const {
    return pixels_ == 0 ? 0 : double(stats.size) / pixels_;
  }
  // At least a twentieth of all accepted pixels, rounded up, and never less than one: 110 pixels
  // ask for 6, and 10 pixels for 1.
  bool IsSignificant(const ComponentStats& stats) const {
    return stats.size >= std::max(1.0, std::ceil(0.05 * pixels_));
  }
  int32_t SignificantCount() const {
    return static_cast<int32_t>(std::count_if(
        stats_.begin(), stats_.end(), [&](const ComponentStats& s) { return IsSignificant(s); }));
  }
  int32_t Isolated() const {
    return static_cast<int32_t>(std::count_if(stats_.begin(), stats_.end(),
                                              [](const ComponentStats& s) { return s.size == 1; }));
  }

  // The first of the largest ones; -1 when there is none.
  int32_t Dominant() const {
    const auto largest = std::max_element(
        stats_.begin(), stats_.end(), [](const auto& a, const auto& b) { return a.size < b.size; });
    return largest == stats_.end() ? -1 : static_cast<int32_t>(largest - stats_.begin());
  }

  // The one that looks most like a path; -1 when there is none.
  int32_t Owned() const {
    int32_t best = -1;
    for (int32_t i = 0; i < Count(); ++i) {
      // The earlier component stays when the two are equal in everything, so the result does not
      // depend on chance.
      if (best < 0 || IsMoreOfAPath(stats_[i], stats_[best])) best = i;
    }
    return best;
  }

 private:
  // Adds one pixel to the figures of its component. Only neighbours with the same label count, so
  // other components and the edge of the picture look like empty space.
  void Measure(const PixelMap& map, const PixelComponents& components, double seam, int32_t x,
               int32_t y) {
    const int32_t label = components.labels[map.Index(x, y)];
    if (label < 0) return;
    const auto isSame = [&](int32_t nx, int32_t ny) {
      return map.IsAccepted(nx, ny) && components.labels[map.Index(nx, ny)] == label;
    };
    ComponentStats& stats = stats_[label];
    ++stats.size;
    stats.left = std::min(stats.left, x);
    stats.right = std::max(stats.right, x);
    stats.top = std::min(stats.top, y);
    stats.bottom = std::max(stats.bottom, y);

    int neighbours = 0;
    for (int dy = -1; dy <= 1; ++dy) {
      for (int dx = -1; dx <= 1; ++dx) neighbours += (dx != 0 || dy != 0) && isSame(x + dx, y + dy);
    }
    // The three classes overlap. In a line one pixel wide the ends have one neighbour and the
    // inner pixels two, so none is a junction; a pixel without neighbours is an endpoint as well.
    // Inside a filled area every pixel has eight and is a junction, but not boundary.
    if (neighbours <= 1) ++stats.endpoints;
    if (neighbours <= 7) ++stats.boundary;
    if (neighbours >= 3) ++stats.junctions;

    // Every edge once, from its upper or left end.
    const Hsv& color = map.colors[map.Index(x, y)];
    // The other four directions are covered when the scan stands on the neighbour. Two neighbours
    // with a sharp step can still share a label through a chain of gentler steps, and such an edge
    // counts as a seam.
    const int32_t later[][2] = {{x + 1, y}, {x, y + 1}, {x + 1, y + 1}, {x - 1, y + 1}};
    for (const auto& [nx, ny] : later) {
      if (!isSame(nx, ny)) continue;
      const bool isSeam = HsvStepDifference(map.colors[map.Index(nx, ny)], color) > seam;
      ++(isSeam ? stats.seamEdges : stats.smoothEdges);
    }
  }

  // High for what is thin, long, has ends and few junctions.
  double PathScore(const ComponentStats& stats) const {
    const double size = stats.size;
    // Squared in the product, so it weighs most. Ten pixels on a diagonal fill a tenth of their
    // box and get 0.905, or about 0.82 squared; a level line fills its box and gets 0.05.
    const double hollow = (1 - stats.Extent()) * 0.95 + 0.05;
    const double length = 0.75 * stats.EndpointDistance(diagonal_) + 0.25;
    const double thinness = 0.8 * stats.boundary / size + 0.2;
    // Grows from 0.35 for a square box to 1 at a ratio of 12; longer shapes gain nothing more.
    const double slimness = 0.65 * Clamp01((std::min(stats.AspectRatio(), 12.0) - 1) / 11) + 0.35;
    // Reaches its lowest value, 0.3, as soon as a third of the pixels are junctions.
    const double plainness = 1 - 0.7 * Clamp01(3 * stats.junctions / size);
    // Two endpoints give 0.7, and six or more give 1. A closed ring without any gets 0.35.
    const double ends = stats.endpoints > 0 ? 0.55 + 0.45 * Clamp01(stats.endpoints / 6.0) : 0.35;
    return hollow * hollow * length * thinness * slimness * plainness * ends;
  }

  // Differences up to kEpsilon count as rounding, and the next measure decides: first the score,
  // then the longer distance, then the emptier box, and last the larger size.
  bool IsMoreOfAPath(const ComponentStats& a, const ComponentStats& b) const {
    const double score = PathScore(a) - PathScore(b);
    if (std::abs(score) > kEpsilon) return score > 0;
    const double distance = a.EndpointDistance(diagonal_) - b.EndpointDistance(diagonal_);
    if (std::abs(distance) > kEpsilon) return distance > 0;
    const double extent = a.Extent() - b.Extent();
    if (std::abs(extent) > kEpsilon) return extent < 0;
    return a.size > b.size;
  }

  double diagonal_;
  int32_t pixels_;
  std::vector<ComponentStats> stats_;
};

// Without colour-aware paths the limit is the default one, infinity, so colour never separates
// accepted neighbours.
double MaxStep(const BinSettings& settings) {
  return settings.colorAwarePaths ? settings.pathSeam : ComponentRules().maxStep;
}

void WriteComponents(const Shapes& shapes, PathOwnership& record) {
  record.componentCount = shapes.Count();
  record.significantComponentCount = shapes.SignificantCount();
  record.isolatedPixelCount = shapes.Isolated();
  // Without components Dominant and Owned give -1, which must not reach At. The remaining fields
  // then keep what they held.
  if (shapes.Count() == 0) return;

  const ComponentStats& dominant = shapes.At(shapes.Dominant());
  record.dominantComponentPixels = dominant.size;
  record.dominantComponentCoverage = shapes.Coverage(dominant);
  record.dominantComponentSeamEdges = dominant.seamEdges;
  record.dominantComponentSmoothEdges = dominant.smoothEdges;
  record.dominantComponentSeamRatio = dominant.SeamRatio();

  const ComponentStats& owned = shapes.At(shapes.Owned());
  // Both references point into the same vector, so equal addresses mean the same component.
  record.ownedComponentMatchesDominant = &owned == &dominant;
  record.ownedComponentPixels = owned.size;
  record.ownedComponentCoverage = shapes.Coverage(owned);
  record.ownedComponentEndpointCount = owned.endpoints;
  record.ownedComponentJunctionCount = owned.junctions;
  record.ownedComponentSpan = owned.Span(shapes.Diagonal());
  record.ownedComponentAspectRatio = owned.AspectRatio();
  record.ownedComponentExtent = owned.Extent();
  record.ownedComponentEndpointDistance = owned.EndpointDistance(shapes.Diagonal());
  record.ownedComponentSatellitePixels = record.acceptedPixelCount - owned.size;
  // The owned component is taken out of the count only if it was in it.
  record.ownedComponentSignificantSatelliteCount =
      shapes.SignificantCount() - (shapes.IsSignificant(owned) ? 1 : 0);
  record.ownedComponentSeamEdges = owned.seamEdges;
  record.ownedComponentSmoothEdges = owned.smoothEdges;
  record.ownedComponentSeamRatio = owned.SeamRatio();
}

// The owned component is chosen anew among the joined shapes, so it need not contain the one found
// by WriteComponents.
void WriteJumpComponents(const Shapes& shapes, PathOwnership& record) {
  record.jumpComponentCount = shapes.Count();
  record.jumpSignificantComponentCount = shapes.SignificantCount();
  if (shapes.Count() == 0) return;
  const ComponentStats& owned = shapes.At(shapes.Owned());
  record.jumpOwnedComponentPixels = owned.size;
  record.jumpOwnedComponentCoverage = shapes.Coverage(owned);
  record.jumpOwnedComponentAspectRatio = owned.AspectRatio();
  record.jumpOwnedComponentExtent = owned.Extent();
  record.jumpOwnedComponentEndpointDistance = owned.EndpointDistance(shapes.Diagonal());
  record.jumpOwnedComponentSatellitePixels = record.acceptedPixelCount - owned.size;
}

}  // namespace

PixelComponents FindJumpComponents(const PixelMap& map, const BinSettings& settings) {
  return FindComponents(map, {.maxStep = MaxStep(settings), .jumpGaps = true});
}

void AnalysePathOwnership(const PixelMap& map, const BinSettings& settings, PathOwnership& record) {
  // Adds up the flags, which gives the number of pixels only while each flag is 0 or 1. The typed
  // start value keeps the sum from being held in a byte.
  const auto pixels = std::accumulate(map.accepted.begin(), map.accepted.end(), int32_t{0});
  record.acceptedPixelCount = pixels;
  const auto shapesOf = [&](const PixelComponents& components) {
    // Seams are counted against pathSeam even when the components were formed without a colour
    // limit.
    return Shapes(map, components, settings.pathSeam, pixels);
  };
  WriteComponents(shapesOf(FindComponents(map, {.maxStep = MaxStep(settings)})), record);
  WriteJumpComponents(shapesOf(FindJumpComponents(map, settings)), record);
}

}  // namespace hue_recovered
