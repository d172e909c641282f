/*
 * Spreads a palette over a number of places without making new colours. The visible colours are
 * sorted round the wheel and grouped into clusters, whose means shape a path through Oklab.
 * Samples at even distances along that path are then matched to clusters, and each sample gets the
 * real colour that stands for its cluster. The order of the clusters is fixed by the first sort,
 * and the later steps rely on it.
 */
#include "palette_resampling.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <vector>

#include "color/rgb.h"
#include "color/wheel_hue.h"
#include "color_maths.h"
#include "oklab.h"

// Alike colours are taken together, a curve is drawn through what remains, and each of the evenly
// spaced places on it gets the nearest colour, never going back.
namespace {

constexpr double pi = std::numbers::pi;
constexpr double greyChroma = 0.018;  // Below it a hue says nothing.
constexpr size_t maxClusters = 8;
// Eight clusters have seven segments, so a path holds at most 7 * 14 + 1 = 99 points.
constexpr int stepsPerSegment = 14;

// Its hue may leave the circle, so that a path never jumps.
using Polar = OklchColor;

// The weight counts how often this very colour was given, and merging doesn't change it.
struct Candidate {
  QColor color;
  Polar polar;
  double weight;
};

// `polar` and `key` become weighted means that may match no given colour; they serve for comparing
// and for the path, while `best` is what is handed out.
struct Cluster {
  Polar polar;
  Candidate best;  // The one of its colours that stands for all.
  double weight;
  double key;  // Its place on the colour wheel, in turns.
};

// The hue stays between -pi and pi here. Almost without chroma the angle would be rounding noise,
// so it is 0.
Polar polarOf(const QColor& color) {
  const OklabColor lab = OklabColor::fromColor(color);
  const double chroma = std::hypot(lab.a, lab.b);
  return {lab.lightness, chroma, chroma > 1e-6 ? std::atan2(lab.b, lab.a) : 0};
}

// Measured in Lab, where a hue that is whole turns off still means the same colour.
double distance(const Polar& a, const Polar& b) { return a.toLab().distanceTo(b.toLab()); }

// The same direction, less than half a circle away from another.
double nearAngle(double angle, double other) {
  while (angle - other > pi) angle -= 2 * pi;
  while (angle - other < -pi) angle += 2 * pi;
  return angle;
}

double keyDistance(double a, double b) { return std::abs(shortestHueDelta(a - b)); }

double wheelKey(const QColor& color) {
  const auto [red, green, blue] = RgbColor::of(color);
  const hue_recovered::Hsv hsv = hue_recovered::RgbToHsv({red, green, blue});
  // Without saturation there is no hue to place, so all greys share the key 0.
  return hsv.s > 0 ? wrapTurn(hue_recovered::WheelPositionOf(hsv.h) - 0.5) : 0;
}

// Each colour once, in the order of the wheel, beginning after the widest gap.
std::vector<Cluster> sortedByWheel(const QList<QColor>& colors) {
  std::vector<Cluster> result;
  for (const QColor& color : colors) {
    const auto same = std::ranges::find_if(
        result, [&](const Cluster& c) { return c.best.color.rgba() == color.rgba(); });
    if (same != result.end()) {
      same->weight = ++same->best.weight;
    } else {
      // Cut to 8 bits like the comparison above, so colours that differ only below that count as
      // one. The alpha is kept, and another alpha makes another entry.
      const QColor exact = QColor::fromRgba(color.rgba());
      const Polar polar = polarOf(exact);
      result.push_back({polar, {exact, polar, 1}, 1, wheelKey(exact)});
    }
  }
  std::ranges::stable_sort(result, {}, &Cluster::key);
  if (result.size() < 3) return result;
  const auto gapAfter = [&](size_t j) {
    // For the last one this is the gap across the start of the circle. Keys 0.1, 0.2 and 0.7 have
    // gaps of 0.1, 0.5 and 0.4, so the list will begin at 0.7.
    return wrapTurn(result[(j + 1) % result.size()].key - result[j].key);
  };
  size_t widest = 0;
  for (size_t j = 1; j < result.size(); ++j) {
    if (gapAfter(j) > gapAfter(widest)) widest = j;
  }
  std::ranges::rotate(result, result.begin() + long(widest + 1) % long(result.size()));
  return result;
}

bool looksAlike(const Cluster& cluster, const Cluster& next) {
  const double lighter = std::abs(cluster.polar.lightness - next.polar.lightness);
  const double stronger = std::abs(cluster.polar.chroma - next.polar.chroma);
  const bool bothGrey = std::max(cluster.polar.chroma, next.polar.chroma) <= greyChroma;
  // Greys may differ more in lightness than the first test allows: 0.50 and 0.54 are 0.04 apart
  // and still count as one. The last test does the same for shades of nearly one hue.
  return distance(cluster.polar, next.polar) <= 0.03 || (bothGrey && lighter <= 0.045) ||
         (keyDistance(cluster.key, next.key) <= 0.02 && lighter <= 0.07 && stronger <= 0.04);
}

const Candidate& nearest(const Candidate& a, const Candidate& b, const Polar& mean) {
  const double difference = distance(a.polar, mean) - distance(b.polar, mean);
  // Two colours of one hue and equal weight lie equally far from their mean, so rounding must not
  // choose between them. Then the more frequent one wins, and after that the stronger.
  if (std::abs(difference) > 1e-6) return difference < 0 ? a : b;
  if (a.weight != b.weight) return a.weight > b.weight ? a : b;
  return b.polar.chroma > a.polar.chroma ? b : a;
}

Cluster merged(const Cluster& a, const Cluster& b) {
  const double weight = a.weight + b.weight;
  const double share = b.weight / weight;
  // The hue of `b` is first brought near that of `a`: 3.0 and -3.0 radians become 3.0 and 3.28
  // with a mean of about 3.14, where a plain mean would be 0, the opposite side.
  const Polar mean{std::lerp(a.polar.lightness, b.polar.lightness, share),
                   std::lerp(a.polar.chroma, b.polar.chroma, share),
                   std::lerp(a.polar.hue, nearAngle(b.polar.hue, a.polar.hue), share)};
  return {mean, nearest(a.best, b.best, mean), weight, lerpHueWrapped(a.key, b.key, share)};
}

std::vector<Cluster> clusterPalette(const QList<QColor>& colors) {
  std::vector<Cluster> clusters;
  for (const Cluster& next : sortedByWheel(colors)) {
    // Only the cluster before is compared, for the list is sorted. Its mean moves with each colour
    // it takes in.
    if (!clusters.empty() && looksAlike(clusters.back(), next)) {
      clusters.back() = merged(clusters.back(), next);
    } else {
      clusters.push_back(next);
    }
  }
  // Joining is dearer for neighbours that differ in hue or strength, so close shades go first when
  // there are too many clusters.
  const auto cost = [&](size_t j) {
    const Cluster& a = clusters[j];
    const Cluster& b = clusters[j + 1];
    return distance(a.polar, b.polar) + 0.18 * keyDistance(a.key, b.key) +
           0.35 * std::abs(a.polar.chroma - b.polar.chroma);
  };
  while (clusters.size() > maxClusters) {
    size_t cheapest = 0;
    // Only neighbours may join, which keeps the order; `j + 1` has to stay inside the list because
    // the cost reads it.
    for (size_t j = 1; j + 1 < clusters.size(); ++j) {
      if (cost(j) < cost(cheapest)) cheapest = j;
    }
    clusters[cheapest] = merged(clusters[cheapest], clusters[cheapest + 1]);
    clusters.erase(clusters.begin() + long(cheapest) + 1);
  }
  return clusters;
}

// Greys take the hue of their neighbour, and no hue is further than half a circle from the next.
std::vector<Polar> withContinuousHues(const std::vector<Cluster>& clusters) {
  std::vector<Polar> result;
  for (const Cluster& cluster : clusters) result.push_back(cluster.polar);
  const auto isColorful = [](const Polar& polar) { return polar.chroma > greyChroma; };
  const auto first = std::ranges::find_if(result, isColorful);
  if (first == result.end()) {
    for (Polar& polar : result) polar.hue = 0;
    return result;
  }
  const auto follow = [&](Polar& polar, const Polar& neighbour) {
    polar.hue = isColorful(polar) ? nearAngle(polar.hue, neighbour.hue) : neighbour.hue;
  };
  // Both passes start at the first real hue, so each grey finds a neighbour that is already
  // settled. A grey followed by 3.0 and -3.0 becomes 3.0, 3.0 and 3.28.
  for (auto it = first + 1; it < result.end(); ++it) follow(*it, *(it - 1));
  for (auto it = first; it > result.begin(); --it) follow(*(it - 1), *it);
  return result;
}

// The hue is mixed as a plain number, so both must already be on the same turn.
Polar mix(const Polar& a, const Polar& b, double t) {
  return {std::lerp(a.lightness, b.lightness, t), std::lerp(a.chroma, b.chroma, t),
          std::lerp(a.hue, b.hue, t)};
}

// A soft curve from b to c that leaves b as if it came from a, and arrives as if it went on to d.
Polar curve(const Polar& a, const Polar& b, const Polar& c, const Polar& d, double u) {
  // Scales how strongly the neighbours bend the curve. At u = 0 only the weight of b is left, at u
  // = 1 only that of c, so the curve meets both ends.
  constexpr double tangent = 0.29;
  const double toB = 2 * u * u * u - 3 * u * u + 1;
  const double fromB = u * u * u - 2 * u * u + u;
  const double toC = -2 * u * u * u + 3 * u * u;
  const double fromC = u * u * u - u * u;
  const auto value = [&](double Polar::*part) {
    return toB * b.*part + fromB * tangent * (c.*part - a.*part) + toC * c.*part +
           fromC * tangent * (d.*part - b.*part);
  };
  // Keeps the bend from fading to grey or growing too vivid: halfway between chroma 0.10 and 0.20
  // it stays within 0.125 and 0.235.
  const double least = std::max(0.0, std::lerp(b.chroma, c.chroma, u) - 0.025);
  const double most = std::max(b.chroma, c.chroma) + 0.035;
  return {std::clamp(value(&Polar::lightness), 0.0, 1.0),
          std::clamp(value(&Polar::chroma), least, most), value(&Polar::hue)};
}

std::vector<Polar> buildPalettePath(const std::vector<Cluster>& clusters) {
  const std::vector<Polar> points = withContinuousHues(clusters);
  std::vector<Polar> path{points.front()};
  for (size_t j = 0; j + 1 < points.size(); ++j) {
    const Polar& from = points[j];
    const Polar& to = points[j + 1];
    // At either end of the list the missing neighbour is replaced by the end point itself.
    const Polar& before = points[j == 0 ? 0 : j - 1];
    const Polar& after = points[std::min(j + 2, points.size() - 1)];
    // Across the circle, or through grey, a curve would swing out into colours nobody chose.
    const bool straight = std::min(from.chroma, to.chroma) <= greyChroma ||
                          std::abs(std::remainder(to.hue - from.hue, 2 * pi)) >= 1.319468914507713;
    // Starts at 1 because the path already ends with `from`.
    for (int step = 1; step <= stepsPerSegment; ++step) {
      const double u = double(step) / stepsPerSegment;
      // The easing only moves points along the same line, a quarter of the way becoming 0.156; the
      // sampling evens the distances out again.
      path.push_back(straight ? mix(from, to, u * u * (3 - 2 * u))
                              : curve(before, from, to, after, u));
    }
  }
  return path;
}

// Evenly spaced by what the eye sees. Empty when there is no way to go.
std::vector<Polar> samplePalettePath(const std::vector<Polar>& path, int count) {
  std::vector<double> length{0};
  for (size_t i = 1; i < path.size(); ++i) {
    length.push_back(length.back() + distance(path[i - 1], path[i]));
  }
  if (length.back() <= 1e-6) return {};
  std::vector<Polar> samples;
  for (int k = 0; k < count; ++k) {
    // Needs a count of at least 2, which the caller ensures. With lengths 0, 2 and 6 and four
    // samples, the third place is 4: it falls in the second span, at t = (4 - 2) / 4 = 0.5.
    const double place = k * length.back() / (count - 1);
    const auto next = std::clamp<long>(std::ranges::lower_bound(length, place) - length.begin(), 1,
                                       long(path.size()) - 1);
    const double span = length[size_t(next)] - length[size_t(next) - 1];
    const double t = span <= 1e-6 ? 1 : (place - length[size_t(next) - 1]) / span;
    samples.push_back(mix(path[size_t(next) - 1], path[size_t(next)], std::min(t, 1.0)));
  }
  return samples;
}

// Which cluster each sample gets: the nearest all in all, with the clusters in their order.
std::vector<size_t> assignSamplesToClusters(const std::vector<Polar>& samples,
                                            const std::vector<Cluster>& clusters) {
  constexpr double unreached = std::numeric_limits<double>::infinity();
  const size_t count = clusters.size();
  // Holds the least total distance of all samples up to k when sample k gets cluster m; `cameFrom`
  // remembers the cluster of the sample before on that way.
  std::vector best(samples.size(), std::vector(count, unreached));
  std::vector cameFrom(samples.size(), std::vector<size_t>(count, 0));
  for (size_t k = 0; k < samples.size(); ++k) {
    for (size_t m = 0; m < count; ++m) {
      const double cost = distance(samples[k], clusters[m].best.polar);
      if (k == 0) best[k][m] = cost;
      // Looking no further than m is what forbids going back. Clusters may be skipped, and of
      // equal ways the one from the earliest cluster stays.
      for (size_t before = 0; k > 0 && before <= m; ++before) {
        if (best[k - 1][before] + cost >= best[k][m]) continue;
        best[k][m] = best[k - 1][before] + cost;
        cameFrom[k][m] = before;
      }
    }
  }
  std::vector<size_t> result(samples.size());
  // The cheapest end is known only now, so the choices are read backwards from it.
  size_t cluster = size_t(std::ranges::min_element(best.back()) - best.back().begin());
  for (size_t k = samples.size(); k-- > 0;) {
    result[k] = cluster;
    cluster = cameFrom[k][cluster];
  }
  return result;
}

}  // namespace

QList<QColor> resamplePalette(const QList<QColor>& colors, int count) {
  QList<QColor> visible;
  std::ranges::copy_if(colors, std::back_inserter(visible),
                       [](const QColor& color) { return color.alpha() > 0; });
  if (visible.isEmpty()) return {};
  count = std::max(count, 2);
  const std::vector<Cluster> clusters = clusterPalette(visible);
  // The answer when there is only one cluster or the path has no length.
  const QList<QColor> plain(count, clusters.front().best.color);
  if (clusters.size() == 1) return plain;
  const std::vector<Polar> samples = samplePalettePath(buildPalettePath(clusters), count);
  if (samples.empty()) return plain;
  QList<QColor> result;
  for (const size_t cluster : assignSamplesToClusters(samples, clusters)) {
    result.append(clusters[cluster].best.color);
  }
  return result;
}
