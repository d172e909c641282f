/*
 * Carries tiles of a model with five rows over a grid and checks where TileOrder places them.
 * lift() starts a carry, carryTo() shifts the tiles under way, and drop() or putBack() ends it, of
 * which drop() reports a move through a signal. Rows fill a column downwards before the next
 * begins: 0 and 1 stand at x 0, 2 and 3 at x 116, and 4 at x 232.
 */
#include "tile_order.h"

#include <gtest/gtest.h>

#include <QStringListModel>

namespace {

// Two lines of tiles, 116 from column to column and 128 from line to line.
class TileOrderTest : public testing::Test {
 protected:
  TileOrderTest() {
    order.setModel(&model);
    QObject::connect(&order, &TileOrder::reordered, [this](int from, int to) {
      moves << QStringLiteral("%1 to %2").arg(from).arg(to);
    });
  }
  QPointF cornerOf(int row) const { return order.boxOf(row).topLeft(); }

  // Stands before the order that uses it, so it is destroyed after it.
  QStringListModel model{{"a", "b", "c", "d", "e"}};
  TileOrder order;
  QStringList moves;
};

TEST_F(TileOrderTest, ATileTakesThePlaceUnderThePointerOnceItIsClearlyThere) {
  // A tile in the first column leaves it at x 132, but one in the second comes back only at x 88.
  // Between the two it stays where it is, so a trembling pointer does not make it jump. From line
  // to line the limits are 140 and 120.
  const struct {
    const char* what;
    int row;
    QPointF pointer;
    QPointF place;
  } cases[] = {
      {"its own place", 0, {50, 50}, {0, 0}},
      {"just over the next column's border", 0, {131, 50}, {0, 0}},
      {"well in the next column", 0, {132, 50}, {116, 0}},
      {"just back over the border", 2, {89, 50}, {116, 0}},
      {"well back", 2, {88, 50}, {0, 0}},
      {"just below the middle", 0, {50, 139}, {0, 0}},
      {"in the lower line", 0, {50, 140}, {0, 128}},
      {"just above the middle", 1, {50, 121}, {0, 128}},
      {"in the upper line", 1, {50, 120}, {0, 0}},
      {"left of all", 4, {-300, 50}, {0, 0}},
      {"right of all", 0, {900, 200}, {232, 0}},
  };
  for (const auto& c : cases) {
    order.lift(c.row, cornerOf(c.row));
    order.carryTo(c.pointer, true);
    EXPECT_EQ(cornerOf(c.row), c.place) << c.what;
    // Undoes the carry without a signal, so each case starts from the same order.
    order.putBack();
  }
  EXPECT_TRUE(moves.isEmpty()) << qPrintable(moves.join(", "));
}

TEST_F(TileOrderTest, TellsOnceWhereATileWasDropped) {
  order.lift(0, {50, 50});
  order.lift(1, {50, 200});
  EXPECT_EQ(order.carriedRow(), 0) << "one at a time";
  order.carryTo({250, 50}, true);
  EXPECT_EQ(cornerOf(1), QPointF(0, 0)) << "the others make room";
  order.drop();
  order.drop();
  EXPECT_EQ(moves, QStringList("0 to 4"));

  order.lift(0, {50, 50});
  order.drop();
  order.lift(0, {50, 50});
  order.carryTo({250, 50}, true);
  // The place was already that of row 4, but the pointer has left the grid, which makes the drop
  // count for nothing.
  order.carryTo({250, 500}, false);
  order.drop();
  EXPECT_EQ(moves.size(), 1) << "neither at its own place nor outside the grid";
  EXPECT_EQ(cornerOf(0), QPointF(0, 0));
}

TEST_F(TileOrderTest, EndsWhenTheTilesChangeMeanwhile) {
  order.lift(4, {250, 50});
  order.carryTo({50, 50}, true);
  model.removeRow(4);
  // The carried row no longer exists, so the carry ends by itself and the drop after it finds
  // nothing to report.
  EXPECT_EQ(order.carriedRow(), -1);
  order.drop();
  EXPECT_TRUE(moves.isEmpty());
}

TEST_F(TileOrderTest, AWideTilePushesItsOwnLineUntilOneIsCarried) {
  order.setWideRow(1);
  // The wide tile has 152 instead of 104, which is 48 more. Row 3 beside it moves from 116 to 164,
  // while row 2 in the other line stays.
  EXPECT_EQ(order.boxOf(1), QRectF(0, 128, 152, 116));
  EXPECT_EQ(cornerOf(2), QPointF(116, 0));
  EXPECT_EQ(cornerOf(3), QPointF(164, 128));
  EXPECT_EQ(order.boxOfLast(0).topLeft(), QPointF(348, 0)) << "in a column of its own";
  EXPECT_EQ(order.boxOfLast(1).topLeft(), QPointF(396, 128));
  order.lift(0, {50, 50});
  // Lifting any tile makes the wide one normal again, so the grid is even while one is carried.
  EXPECT_EQ(order.boxOf(1), QRectF(0, 128, 104, 116));
}

}  // namespace
