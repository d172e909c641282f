#include "reverse/strong_bins.h"

#include <algorithm>
#include <array>
#include <numeric>

namespace hue_reverse {
namespace {

class Pool {
 public:
  explicit Pool(size_t limit) : limit_(limit) {}

  void Push(int index) {
    const bool known = std::find(indices_.begin(), indices_.end(), index) != indices_.end();
    if (index >= 0 && !known && indices_.size() < limit_) indices_.push_back(index);
  }
  std::vector<int> Take() { return std::move(indices_); }

 private:
  size_t limit_;
  std::vector<int> indices_;
};

// The strongest bin of each eighth of the hue circle, where it is strong enough.
void PushRepresentatives(Pool& pool, const Bins& bins, const std::vector<int>& order,
                         double minScore) {
  std::array<int, 8> representatives;
  representatives.fill(-1);
  for (const int index : order) {
    int& representative = representatives[HueOctant(bins[index].h)];
    if (representative < 0 && BaseBinScore(bins[index]) >= minScore) representative = index;
  }
  for (const int index : representatives) pool.Push(index);
}

// The bin with the largest key among those that score enough; of equal ones the strongest.
template <typename Key>
int Extreme(const Bins& bins, const std::vector<int>& order, double minScore, Key key,
            double maxSaturation = 1) {
  int extreme = -1;
  for (const int index : order) {
    const Bin& bin = bins[index];
    if (BaseBinScore(bin) < minScore || bin.s > maxSaturation) continue;
    if (extreme < 0 || key(bin) > key(bins[extreme])) extreme = index;
  }
  return extreme;
}

}  // namespace

std::vector<int> BinsByScore(const Bins& bins) {
  std::vector<int> order(bins.size());
  std::iota(order.begin(), order.end(), 0);
  std::stable_sort(order.begin(), order.end(), [&](int a, int b) {
    return RanksBefore(BaseBinScore(bins[a]), BaseBinScore(bins[b]));
  });
  return order;
}

std::vector<int> BuildCandidatePool(const SourceSummary& sources, int limit) {
  const Bins& bins = sources.AllBins();
  const std::vector<int> order = BinsByScore(bins);
  const size_t head = std::min<size_t>(std::max(6, limit / 2), order.size());
  Pool pool(limit);
  for (size_t i = 0; i < head; ++i) pool.Push(order[i]);

  if (sources.IsNarrow()) {
    const double threshold = sources.SignificantScore();
    const auto light = [](const Bin& bin) { return bin.v; };
    const auto dark = [](const Bin& bin) { return -bin.v; };
    PushRepresentatives(pool, bins, order, 0.55 * threshold);
    pool.Push(Extreme(bins, order, 0.4 * threshold, light));
    pool.Push(Extreme(bins, order, 0.32 * threshold, light, 0.42));
    pool.Push(Extreme(bins, order, 0.24 * threshold, dark));
    pool.Push(Extreme(bins, order, 0.24 * threshold, light));
  }
  for (const int index : order) pool.Push(index);
  return pool.Take();
}

}  // namespace hue_reverse
