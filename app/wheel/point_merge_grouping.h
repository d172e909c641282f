#pragma once

#include <QList>
#include <QMap>
#include <QPointF>

// Points of one light that lie on each other, and are shown and dragged as one.
struct PointMergeGroup {
  int anchor = 0;      // The slot that stands for all of them.
  QList<int> members;  // In ascending order, the anchor among them.

  bool operator==(const PointMergeGroup&) const = default;
};

// Which points of one light belong together. Every point that is shown is in exactly one group, and
// most are alone in theirs. A value: each change makes a new one.
class PointMergeGrouping {
 public:
  PointMergeGrouping() = default;
  explicit PointMergeGrouping(QList<PointMergeGroup> groups);
  // Every slot by itself.
  static PointMergeGrouping singles(const QList<int>& slotIndices);

  const QList<PointMergeGroup>& groups() const { return groups_; }
  QList<int> groupKeys() const;
  const PointMergeGroup* groupOf(int slot) const;
  // The slot that stands for this one: itself, unless it is merged.
  int anchorOf(int slot) const;

  // Whether these are the groups of these slots, each with up to three members.
  bool fits(const QList<int>& slotIndices) const;

  // Up to three points merge. The target's anchor stays.
  bool canMerge(int dragged, int target) const;
  PointMergeGrouping merge(int dragged, int target) const;
  PointMergeGrouping split(int slot) const;
  // With other slots in the place of some.
  PointMergeGrouping remapped(const QMap<int, int>& slotMap) const;
  // What remains of the groups when only these slots do.
  PointMergeGrouping restrictedTo(const QList<int>& slotIndices) const;

  bool operator==(const PointMergeGrouping&) const = default;

 private:
  QList<PointMergeGroup> groups_;  // By anchor.
};

// Points nearer to each other than the threshold come together, also in a chain. Slots without a
// point stay alone. Throws std::invalid_argument for a negative threshold.
PointMergeGrouping groupPointsByOverlap(const QList<int>& slotIndices,
                                        const QMap<int, QPointF>& points, double overlapThreshold);
