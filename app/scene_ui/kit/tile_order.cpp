/*
 * Works out where tiles stand from their places, which count down the columns, and rearranges the
 * places while one is carried. lift() fills order_ with all rows, carryTo() moves the carried one
 * within it, and drop() or putBack() empties it through letGo(). The model is not touched here:
 * `reordered` leaves that to whoever listens. Changes of places end in announce(), whose new
 * version makes the boxes be read again.
 */
#include "tile_order.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace {
// Pixels that a tile has to be carried past a border, so that it doesn't waver there.
constexpr double kColumnMargin = 16;
constexpr double kLineMargin = 10;
constexpr double kExtraWidth = 48;  // Of the wide one.
}  // namespace

TileOrder::TileOrder(QObject* parent) : QObject(parent) {
  for (const auto changed :
       {&TileOrder::tileWidthChanged, &TileOrder::tileHeightChanged, &TileOrder::gapChanged,
        &TileOrder::lastCountChanged, &TileOrder::wideRowChanged}) {
    connect(this, changed, this, &TileOrder::announce);
  }
  // The flag has to stand while the new version is announced, since those who read the boxes then
  // look at it.
  connect(this, &TileOrder::linesChanged, this, [this] {
    storeLifting(true);
    announce();
    storeLifting(false);
  });
}

void TileOrder::setModel(QAbstractItemModel* model) {
  if (model == model_) return;
  model_ = model;
  // Deletes the former watch, and with it the connections to the former model.
  modelWatch_ = std::make_unique<QObject>();
  // order_ holds row numbers, which no longer fit once rows have changed, so a carried tile is put
  // back first.
  const auto change = [this] {
    putBack();
    announce();
  };
  if (model) {
    QObject* const watch = modelWatch_.get();
    connect(model, &QAbstractItemModel::rowsInserted, watch, change);
    connect(model, &QAbstractItemModel::rowsRemoved, watch, change);
    connect(model, &QAbstractItemModel::rowsMoved, watch, change);
    connect(model, &QAbstractItemModel::modelReset, watch, change);
  }
  change();
  emit modelChanged();
}

// ---- Where they stand

QRectF TileOrder::boxOf(int row) const { return boxAt(placeOf(row), currentWideRow()); }

// Rounded up to full columns: 7 tiles in 2 lines take 4 of them, so number 0 gets place 8 and
// place 7 stays empty.
QRectF TileOrder::boxOfLast(int number) const {
  const int columns = (rowCount() + lines() - 1) / lines();
  return boxAt(columns * lines() + number, currentWideRow());
}

double TileOrder::width() const {
  double width = 0;
  const int rows = rowCount();
  // Each line has its last tile among these places, so nothing else can reach further right.
  for (int place = std::max(0, rows - lines()); place < rows; ++place) {
    width = std::max(width, boxAt(place, currentWideRow()).right());
  }
  for (int i = 0; i < lastCount(); ++i) width = std::max(width, boxOfLast(i).right());
  return width;
}

// The wide tile shifts only those behind it in its own line: with 2 lines and the wide one at 2,
// places 4 and 6 move, but 3 and 5 don't. A negative `wide` means there is none.
QRectF TileOrder::boxAt(int place, int wide) const {
  const bool followsWide = wide >= 0 && wide < place && (place - wide) % lines() == 0;
  return {(place / lines()) * (tileWidth() + gap()) + (followsWide ? kExtraWidth : 0),
          (place % lines()) * (tileHeight() + gap()),
          tileWidth() + (wide >= 0 && wide == place ? kExtraWidth : 0), tileHeight()};
}

// order_ is empty while nothing is carried; then each row stands at its own number.
int TileOrder::placeOf(int row) const {
  const auto place = order_.indexOf(row);
  return place < 0 ? row : int(place);
}

// ---- Carrying one

void TileOrder::lift(int row, const QPointF& pointer) {
  if (carriedRow() >= 0 || row < 0 || row >= rowCount()) return;
  grip_ = pointer - boxOf(row).topLeft();
  // A wide tile becomes narrow when lifted, and the pointer must not end up beside it.
  grip_.setX(std::min(grip_.x(), tileWidth()));
  order_.resize(rowCount());
  std::iota(order_.begin(), order_.end(), 0);
  // All this is set before carriedRow, so that whoever reacts to that finds the rest ready.
  isOverGrid_ = true;
  storeHeldAt(pointer - grip_);
  storeLifting(true);
  storeCarriedRow(row);
  announce();
  storeLifting(false);
}

void TileOrder::carryTo(const QPointF& pointer, bool isOverGrid) {
  if (carriedRow() < 0) return;
  storeHeldAt(pointer - grip_);
  isOverGrid_ = isOverGrid;
  // Outside the grid the tile still follows the pointer, but the others stay as they were last.
  if (!isOverGrid) return;
  const int before = placeOf(carriedRow());
  const int place = placeUnder(pointer, before);
  if (place == before) return;
  order_.move(before, place);
  announce();
}

int TileOrder::placeUnder(const QPointF& pointer, int current) const {
  const double step = tileWidth() + gap();
  int column = current / lines();
  const int wanted = std::max(0, int(std::floor(pointer.x() / step)));
  const double inside = pointer.x() - wanted * step;
  // With tiles 104 wide and a gap of 12, column 0 is left for column 1 at x = 132, but column 1
  // for column 0 only at x = 88. In between, the current column stays.
  if (wanted > column ? inside >= kColumnMargin : inside <= tileWidth() - kColumnMargin) {
    column = wanted;
  }
  int line = current % lines();
  // With tiles 116 high and a gap of 12 the border is at 130, and between 120 and 140 the line
  // stays as it is.
  const double border = tileHeight() + gap() + 2;
  if (lines() > 1 && std::abs(pointer.y() - border) >= kLineMargin) line = pointer.y() > border;
  return std::clamp(column * lines() + line, 0, int(order_.size()) - 1);
}

void TileOrder::drop() {
  const int from = carriedRow();
  if (from < 0) return;
  // Has to be read before letGo(), which empties order_.
  const int to = isOverGrid_ ? placeOf(from) : from;
  letGo(to);
  // Sent last, when nothing is carried any more: if the listener then moves the row in the model,
  // putBack() has nothing to undo.
  if (to != from) emit reordered(from, to);
}

// With 2 lines, a step to the right takes row 3 to 5, or to the last tile if there are fewer. A
// line above the first or below the last is refused, since the sum would land in another column.
void TileOrder::step(int row, int columns, int lines, bool withTile) {
  const int line = row % this->lines() + lines;
  const int to = std::min(row + columns * this->lines() + lines, rowCount() - 1);
  if (carriedRow() < 0 && line >= 0 && line < this->lines() && to >= 0 && to != row) {
    withTile ? emit reordered(row, to) : emit passed(to);
  }
}

void TileOrder::putBack() {
  if (carriedRow() >= 0) letGo(carriedRow());
}

// Asks for wideRow() itself, because the tile still counts as carried here and currentWideRow()
// would be -1; `home` has to be where it stands afterwards.
void TileOrder::letGo(int place) {
  order_.clear();
  storeHome(boxAt(place, wideRow()).topLeft());
  storeCarriedRow(-1);
  announce();
}

#include "moc_tile_order.cpp"
