/*
 * Compares ShortestPath with a search through every order of a few points. Costs are compared
 * rather than orders, because different orders can be equally short.
 */
#include "palette/shortest_path.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <random>

using hue_palette::CostMatrix;
using hue_palette::ShortestPath;

namespace {

double CostOf(const std::vector<int>& order, const CostMatrix& cost, bool closeLoop) {
  double sum = 0;
  for (size_t i = 1; i < order.size(); ++i) sum += cost[order[i - 1]][order[i]];
  // Closing the loop counts the last step at 0.99 of its cost. The order must not be empty then.
  return closeLoop ? sum + 0.99 * cost[order.back()][order.front()] : sum;
}

CostMatrix RandomDistances(int size, std::mt19937& random) {
  std::uniform_real_distribution<double> distance(0, 1);
  CostMatrix cost(size, std::vector<double>(size));
  for (int i = 0; i < size; ++i) {
    for (int j = 0; j < i; ++j) cost[i][j] = cost[j][i] = distance(random);
  }
  return cost;
}

}  // namespace

TEST(ShortestPath, FindsWhatTryingEveryOrderFinds) {
  std::mt19937 random(7);
  for (int round = 0; round < 60; ++round) {
    // Sizes run from 2 to 7, and 7 points have 5040 orders. Loops fall on the even sizes and open
    // paths on the odd ones.
    const int size = 2 + round % 6;
    const bool closeLoop = round % 2 == 0;
    const CostMatrix cost = RandomDistances(size, random);
    std::vector<int> order(size);
    std::iota(order.begin(), order.end(), 0);
    double lowest = CostOf(order, cost, closeLoop);
    while (std::next_permutation(order.begin(), order.end())) {
      lowest = std::min(lowest, CostOf(order, cost, closeLoop));
    }
    const std::vector<int> found = ShortestPath(cost, closeLoop);
    EXPECT_NEAR(CostOf(found, cost, closeLoop), lowest, 1e-12) << size << " colours";
    // A path costs the same backwards, so the direction with the smaller index in front is the one
    // returned.
    EXPECT_LT(found.front(), found.back());
  }
}

TEST(ShortestPath, TakesTheFirstOfEqualOrders) {
  const CostMatrix alike(5, std::vector<double>(5, 1.0));
  EXPECT_EQ(ShortestPath(alike, false), (std::vector<int>{0, 1, 2, 3, 4}));
  EXPECT_TRUE(ShortestPath({}, true).empty());
}
