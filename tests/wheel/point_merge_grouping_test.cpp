/*
 * Checks how points of the wheel are put into groups, by nearness or by hand, and how a group is
 * split, checked and moved to other slots. A group has one slot that stands for it and the list of
 * its members. The operations return a new grouping and leave the old one as it was, which is why
 * the tests can go on from earlier results.
 */
#include "point_merge_grouping.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace {

// Slots with gaps between them, so a slot can't be confused with its place in the list.
const QList<int> kBracket{0, 2, 4};

PointMergeGrouping grouping(QList<PointMergeGroup> groups) { return PointMergeGrouping(groups); }

// Nearness is passed on: 0, 0.08 and 0.16 form one group at a threshold of 0.1, though the ends
// are 0.16 apart. A threshold of 0 still joins points that coincide. A slot without a place stays
// alone.
TEST(GroupPointsByOverlap, BringsNearPointsTogether) {
  const struct {
    const char* what;
    QMap<int, QPointF> points;
    double threshold;
    PointMergeGrouping expected;
  } cases[] = {
      {"two are near",
       {{0, {0, 0}}, {2, {0.05, 0}}, {4, {0.55, 0}}},
       0.1,
       grouping({{0, {0, 2}}, {4, {4}}})},
      {"a chain holds, though its ends are far apart",
       {{0, {0, 0}}, {2, {0.08, 0}}, {4, {0.16, 0}}},
       0.1,
       grouping({{0, {0, 2, 4}}})},
      {"only what coincides",
       {{0, {0, 0}}, {2, {0.001, 0}}, {4, {0, 0}}},
       0,
       grouping({{0, {0, 4}}, {2, {2}}})},
      {"one has no place", {{0, {0, 0}}, {2, {0, 0}}}, 0.1, grouping({{0, {0, 2}}, {4, {4}}})},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(groupPointsByOverlap(kBracket, c.points, c.threshold), c.expected) << c.what;
  }
  EXPECT_EQ(groupPointsByOverlap({}, {}, 0.1), PointMergeGrouping());
  // A slot that is listed twice counts once.
  EXPECT_EQ(groupPointsByOverlap({2, 2}, {{2, {0, 0}}}, 0.1), PointMergeGrouping::singles({2}));
  EXPECT_THROW(groupPointsByOverlap(kBracket, {}, -0.1), std::invalid_argument);
}

TEST(PointMergeGrouping, MergesUpToThreePointsAndSplitsThemAgain) {
  const auto alone = PointMergeGrouping::singles({0, 1, 2, 3, 4});
  const auto pair = alone.merge(3, 1);
  EXPECT_EQ(pair, grouping({{0, {0}}, {1, {1, 3}}, {2, {2}}, {4, {4}}}));
  const auto three = pair.merge(4, 1);
  EXPECT_EQ(three, grouping({{0, {0}}, {1, {1, 3, 4}}, {2, {2}}}));

  // The groups {0, 2} and {1, 3} are allowed side by side, but together they would have four
  // members.
  EXPECT_FALSE(pair.merge(0, 2).canMerge(0, 1)) << "four are too many";
  EXPECT_FALSE(pair.canMerge(1, 3)) << "they are merged already";
  // A merge that isn't allowed gives back the same grouping and doesn't throw.
  EXPECT_EQ(three.merge(0, 1), three);

  // Point 1 stood for {1, 3, 4}. When it leaves, 3 takes over for {3, 4}.
  EXPECT_EQ(three.split(1), grouping({{0, {0}}, {1, {1}}, {2, {2}}, {3, {3, 4}}}))
      << "the next one stands for the rest";
  EXPECT_EQ(three.split(4), pair);
  // Point 2 is alone already, so there is nothing to split.
  EXPECT_EQ(three.split(2), three);
}

// A grouping fits when its groups hold each of the points exactly once and nothing else, and when
// the slot that stands for a group is one of its members.
TEST(PointMergeGrouping, KnowsWhetherItIsOfThesePoints) {
  const struct {
    const char* what;
    PointMergeGrouping grouping;
    bool fits;
  } cases[] = {
      {"all alone", PointMergeGrouping::singles(kBracket), true},
      {"two merged", grouping({{0, {0, 2}}, {4, {4}}}), true},
      {"of other points", grouping({{0, {0, 1, 2}}}), false},
      {"one is missing", grouping({{0, {0, 2}}}), false},
      {"one comes twice", grouping({{0, {0, 2}}, {4, {2, 4}}}), false},
      {"a stranger stands for them", grouping({{1, {0, 2}}, {4, {4}}}), false},
  };
  for (const auto& c : cases) EXPECT_EQ(c.grouping.fits(kBracket), c.fits) << c.what;
}

TEST(PointMergeGrouping, FollowsItsPointsToOtherSlots) {
  const auto before = grouping({{0, {0, 2}}, {4, {4}}});
  // Slots 0 and 4 trade places and 2, which the map leaves out, stays. The group {0, 2} becomes
  // {2, 4}, and 4 stands for it, because 0 did before; the lowest slot has no claim.
  EXPECT_EQ(before.remapped({{0, 4}, {4, 0}}), grouping({{0, {0}}, {4, {2, 4}}}));
  // Slot 0 is gone, so 2 has to stand for what is left of its group.
  EXPECT_EQ(before.restrictedTo({2, 4}), grouping({{2, {2}}, {4, {4}}}));
}

}  // namespace
