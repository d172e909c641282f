#pragma once

#include <QtQml/qqmlregistration.h>
#include <QAbstractItemModel>
#include <QPointF>
#include <QPointer>
#include <QRectF>
#include <memory>

#include "observable.h"

// Where the tiles of a ReorderableTileGrid stand, also while one of them is carried to another
// place. They fill the first column from its top, then the next; each row of the model is a tile.
// Tiles that always come last begin a new column.
class TileOrder : public QObject {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QAbstractItemModel* model READ model WRITE setModel NOTIFY modelChanged)
  ADJUSTABLE(TileOrder, int, lines, setLines, 2)
  ADJUSTABLE(TileOrder, double, tileWidth, setTileWidth, 104)
  ADJUSTABLE(TileOrder, double, tileHeight, setTileHeight, 116)
  ADJUSTABLE(TileOrder, double, gap, setGap, 12)
  ADJUSTABLE(TileOrder, int, lastCount, setLastCount, 0)  // Tiles that always come last.
  // One tile may be wider. While any is carried, all have one width.
  ADJUSTABLE(TileOrder, int, wideRow, setWideRow, -1)
  // From where to where the grid shows them.
  ADJUSTABLE(TileOrder, double, sightStart, setSightStart, 0)
  ADJUSTABLE(TileOrder, double, sightEnd, setSightEnd, 0)
  // Where the pointer is in the window while it carries a tile.
  ADJUSTABLE(TileOrder, QPointF, hand, setHand)
  // The row that is carried, or -1; its corner, as the pointer has it; and where that belongs when
  // the tile has been let go.
  OBSERVABLE(TileOrder, int, carriedRow, storeCarriedRow, -1)
  OBSERVABLE(TileOrder, QPointF, heldAt, storeHeldAt)
  // While all tiles take one width, or other lines, which they do at once. Other moves can be
  // followed by eye.
  OBSERVABLE(TileOrder, bool, lifting, storeLifting, false)
  OBSERVABLE(TileOrder, QPointF, home, storeHome)
  // Another one whenever a tile may have moved: what calls boxOf() reads it too.
  OBSERVABLE(TileOrder, int, version, storeVersion)
  Q_PROPERTY(double width READ width NOTIFY versionChanged)  // Of all of them.

 public:
  explicit TileOrder(QObject* parent = nullptr);
  QAbstractItemModel* model() const { return model_; }
  void setModel(QAbstractItemModel* model);

  Q_INVOKABLE QRectF boxOf(int row) const;
  // Of those that come last.
  Q_INVOKABLE QRectF boxOfLast(int number) const;
  double width() const;

  // One at a time.
  Q_INVOKABLE void lift(int row, const QPointF& pointer);
  Q_INVOKABLE void carryTo(const QPointF& pointer, bool isOverGrid);
  // The tile stays where it is, and `reordered` tells of a new place. Outside the grid nobody means
  // one.
  Q_INVOKABLE void drop();
  // By keyboard: a column to the left or right, or a line up or down. Either the tile goes there,
  // of which `reordered` tells, or only the keyboard.
  Q_INVOKABLE void step(int row, int columns, int lines, bool withTile);
  // All as before. Also when tiles come, go or move meanwhile.
  Q_INVOKABLE void putBack();

 signals:
  void modelChanged();
  // `to` is where the tile stands when it has been taken out at `from`.
  void reordered(int from, int to);
  void passed(int to);

 private:
  int currentWideRow() const { return carriedRow() < 0 ? wideRow() : -1; }
  QRectF boxAt(int place, int wide) const;
  int placeOf(int row) const;
  int placeUnder(const QPointF& pointer, int current) const;
  int rowCount() const { return model_ ? model_->rowCount() : 0; }
  void letGo(int place);
  void announce() { storeVersion(version() + 1); }

  QPointer<QAbstractItemModel> model_;
  QList<int> order_;  // The rows in the order of their places, while one is carried.
  QPointF grip_;      // Of the pointer, from the corner of the tile.
  bool isOverGrid_ = true;
  std::unique_ptr<QObject> modelWatch_;
};
