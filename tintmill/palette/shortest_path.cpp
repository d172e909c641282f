#include "palette/shortest_path.h"

#include <algorithm>
#include <limits>
#include <numeric>

namespace hue_palette {
namespace {

constexpr double kClosingShare = 0.99;

// Tries the orders in lexicographic order and gives one up as soon as it costs too much.
class Search {
 public:
  Search(const CostMatrix& cost, bool closeLoop)
      : cost_(cost), closeLoop_(closeLoop), order_(cost.size()), best_(cost.size()) {
    std::iota(order_.begin(), order_.end(), 0);
    best_ = order_;
  }

  std::vector<int> Run() {
    if (order_.size() > 2) Extend(0, 0);
    return best_;
  }

 private:
  // `order_` holds the path up to `length`, and behind it what is left, in ascending order.
  void Extend(size_t length, double cost) {
    if (cost >= bestCost_) return;
    if (length == order_.size()) return Finish(cost);
    for (size_t next = length; next < order_.size(); ++next) {
      std::rotate(order_.begin() + length, order_.begin() + next, order_.begin() + next + 1);
      Extend(length + 1, length == 0 ? 0 : cost + cost_[order_[length - 1]][order_[length]]);
      std::rotate(order_.begin() + length, order_.begin() + length + 1, order_.begin() + next + 1);
    }
  }

  void Finish(double cost) {
    if (order_.front() > order_.back()) return;
    if (closeLoop_) cost += kClosingShare * cost_[order_.back()][order_.front()];
    if (cost >= bestCost_) return;
    bestCost_ = cost;
    best_ = order_;
  }

  const CostMatrix& cost_;
  const bool closeLoop_;
  std::vector<int> order_;
  std::vector<int> best_;
  double bestCost_ = std::numeric_limits<double>::infinity();
};

}  // namespace

std::vector<int> ShortestPath(const CostMatrix& cost, bool closeLoop) {
  return Search(cost, closeLoop).Run();
}

}  // namespace hue_palette
