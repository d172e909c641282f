#pragma once

#include <QAbstractListModel>
#include <algorithm>
#include <functional>

// A list whose rows stay the same ones while others come, go and move: whoever shows them keeps
// their cards, and what is under way on these.
class SteadyListModel : public QAbstractListModel {
  Q_OBJECT

 protected:
  using QAbstractListModel::QAbstractListModel;

  // Makes the model's `rows` the `wanted` ones, and announces only what differs. Two with the same
  // key are the same row, which no list has twice.
  template <typename Row, typename Key>
  void bringInLine(QList<Row>& rows, const QList<Row>& wanted, Key key) {
    if (!std::ranges::equal(rows, wanted, {}, key, key)) {
      removeOthers(rows, wanted, key);
      QList<Row> kept = wanted;
      kept.removeIf([&](const Row& row) { return placeIn(rows, row, key) < 0; });
      putInOrder(rows, kept, key);
      insertNew(rows, wanted, key);
    }
    for (int row = 0; row < rows.size(); ++row) {
      if (rows[row] == wanted[row]) continue;
      rows[row] = wanted[row];
      emit dataChanged(index(row), index(row));
    }
  }

 private:
  template <typename Row, typename Key>
  static int placeIn(const QList<Row>& list, const Row& row, Key key) {
    const auto place = std::ranges::find(list, std::invoke(key, row), key);
    return place == list.end() ? -1 : int(place - list.begin());
  }

  template <typename Row, typename Key>
  void removeOthers(QList<Row>& rows, const QList<Row>& wanted, Key key) {
    for (int first = int(rows.size()), end = first; end > 0; end = --first) {
      while (first > 0 && placeIn(wanted, rows[first - 1], key) < 0) --first;
      if (first == end) continue;
      beginRemoveRows({}, first, end - 1);
      rows.remove(first, end - first);
      endRemoveRows();
    }
  }

  // From both ends: one that was carried to the end would make all others move up otherwise.
  template <typename Row, typename Key>
  void putInOrder(QList<Row>& rows, const QList<Row>& wanted, Key key) {
    const auto belongs = [&](int row, int place) {
      return std::invoke(key, rows[row]) == std::invoke(key, wanted[place]);
    };
    for (int first = 0, last = int(rows.size()) - 1; first < last;) {
      if (belongs(first, first)) {
        ++first;
      } else if (belongs(last, last)) {
        --last;
      } else if (belongs(first, last)) {
        move(rows, first, last);
      } else {
        move(rows, placeIn(rows, wanted[first], key), first);
      }
    }
  }

  template <typename Row>
  void move(QList<Row>& rows, int from, int to) {
    beginMoveRows({}, from, from, {}, from < to ? to + 1 : to);
    rows.move(from, to);
    endMoveRows();
  }

  template <typename Row, typename Key>
  void insertNew(QList<Row>& rows, const QList<Row>& wanted, Key key) {
    for (int row = 0; row < wanted.size(); ++row) {
      const int end = row < rows.size() ? placeIn(wanted, rows[row], key) : int(wanted.size());
      if (row == end) continue;
      beginInsertRows({}, row, end - 1);
      rows = rows.first(row) + wanted.sliced(row, end - row) + rows.sliced(row);
      endInsertRows();
    }
  }
};
