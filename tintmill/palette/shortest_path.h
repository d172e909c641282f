#pragma once

#include <vector>

namespace hue_palette {

// One row and one column for each colour, zero on the diagonal, nothing negative.
using CostMatrix = std::vector<std::vector<double>>;

// The cheapest order in which to visit all; of equal ones the lexicographically first. With
// `closeLoop` the way back from the last to the first counts as well, at 0.99 of its cost.
// A path and its mirror cost the same, so the first index is always below the last.
std::vector<int> ShortestPath(const CostMatrix& cost, bool closeLoop);

}  // namespace hue_palette
