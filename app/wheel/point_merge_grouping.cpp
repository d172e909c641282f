#include "point_merge_grouping.h"

#include <algorithm>
#include <limits>
#include <set>
#include <stdexcept>

namespace {

constexpr int kMostMembers = 3;

struct Cluster {
  QList<int> members;
  QList<QPointF> points;
};

double squaredDistance(const Cluster& a, const Cluster& b) {
  double nearest = std::numeric_limits<double>::infinity();
  for (const QPointF& p : a.points) {
    for (const QPointF& q : b.points) {
      nearest = std::min(nearest, QPointF::dotProduct(p - q, p - q));
    }
  }
  return nearest;
}

// The nearest two become one, again and again, until all are far enough apart.
void mergeClustersByDistance(QList<Cluster>& clusters, double squaredLimit) {
  while (clusters.size() > 1) {
    double nearest = std::numeric_limits<double>::infinity();
    qsizetype first = 0, second = 1;
    for (qsizetype i = 0; i < clusters.size(); ++i) {
      for (qsizetype j = i + 1; j < clusters.size(); ++j) {
        const double distance = squaredDistance(clusters[i], clusters[j]);
        if (distance < nearest) nearest = distance, first = i, second = j;
      }
    }
    if (!(nearest <= squaredLimit)) return;
    const Cluster merged = clusters.takeAt(second);
    clusters[first].members += merged.members;
    clusters[first].points += merged.points;
  }
}

PointMergeGroup groupOfMembers(QList<int> members) {
  std::sort(members.begin(), members.end());
  return {members.first(), members};
}

}  // namespace

PointMergeGrouping::PointMergeGrouping(QList<PointMergeGroup> groups) : groups_(std::move(groups)) {
  for (PointMergeGroup& group : groups_) std::sort(group.members.begin(), group.members.end());
  std::sort(groups_.begin(), groups_.end(),
            [](const PointMergeGroup& a, const PointMergeGroup& b) { return a.anchor < b.anchor; });
}

PointMergeGrouping PointMergeGrouping::singles(const QList<int>& slotIndices) {
  QList<PointMergeGroup> groups;
  for (const int slot : slotIndices) groups.append(PointMergeGroup{slot, {slot}});
  return PointMergeGrouping(groups);
}

QList<int> PointMergeGrouping::groupKeys() const {
  QList<int> keys;
  for (const PointMergeGroup& group : groups_) keys.append(group.anchor);
  return keys;
}

const PointMergeGroup* PointMergeGrouping::groupOf(int slot) const {
  const auto found = std::find_if(groups_.begin(), groups_.end(), [slot](const auto& group) {
    return group.members.contains(slot);
  });
  return found == groups_.end() ? nullptr : &*found;
}

int PointMergeGrouping::anchorOf(int slot) const {
  const PointMergeGroup* group = groupOf(slot);
  return group ? group->anchor : slot;
}

bool PointMergeGrouping::fits(const QList<int>& slotIndices) const {
  QList<int> grouped;
  for (const PointMergeGroup& group : groups_) {
    if (group.members.size() > kMostMembers || !group.members.contains(group.anchor)) return false;
    grouped += group.members;
  }
  QList<int> wanted = slotIndices;
  std::sort(grouped.begin(), grouped.end());
  std::sort(wanted.begin(), wanted.end());
  return grouped == wanted;
}

bool PointMergeGrouping::canMerge(int dragged, int target) const {
  const PointMergeGroup* from = groupOf(dragged);
  const PointMergeGroup* to = groupOf(target);
  return from && to && from != to && from->members.size() + to->members.size() <= kMostMembers;
}

PointMergeGrouping PointMergeGrouping::merge(int dragged, int target) const {
  if (!canMerge(dragged, target)) return *this;
  const PointMergeGroup* from = groupOf(dragged);
  const PointMergeGroup* to = groupOf(target);
  QList<PointMergeGroup> groups;
  for (const PointMergeGroup& group : groups_) {
    if (&group == from) continue;
    groups.append(&group == to ? PointMergeGroup{to->anchor, to->members + from->members} : group);
  }
  return PointMergeGrouping(groups);
}

PointMergeGrouping PointMergeGrouping::split(int slot) const {
  const PointMergeGroup* from = groupOf(slot);
  if (!from || from->members.size() < 2) return *this;
  QList<PointMergeGroup> groups{{slot, {slot}}};
  for (const PointMergeGroup& group : groups_) {
    if (&group != from) {
      groups.append(group);
      continue;
    }
    QList<int> rest = group.members;
    rest.removeOne(slot);
    groups.append({group.anchor == slot ? rest.first() : group.anchor, rest});
  }
  return PointMergeGrouping(groups);
}

PointMergeGrouping PointMergeGrouping::remapped(const QMap<int, int>& slotMap) const {
  QList<PointMergeGroup> groups = groups_;
  for (PointMergeGroup& group : groups) {
    group.anchor = slotMap.value(group.anchor, group.anchor);
    for (int& member : group.members) member = slotMap.value(member, member);
  }
  return PointMergeGrouping(groups);
}

PointMergeGrouping PointMergeGrouping::restrictedTo(const QList<int>& slotIndices) const {
  QList<PointMergeGroup> groups;
  for (const PointMergeGroup& group : groups_) {
    QList<int> rest;
    std::copy_if(group.members.begin(), group.members.end(), std::back_inserter(rest),
                 [&](int member) { return slotIndices.contains(member); });
    if (rest.isEmpty()) continue;
    groups.append({rest.contains(group.anchor) ? group.anchor : rest.first(), rest});
  }
  return PointMergeGrouping(groups);
}

PointMergeGrouping groupPointsByOverlap(const QList<int>& slotIndices,
                                        const QMap<int, QPointF>& points, double overlapThreshold) {
  if (overlapThreshold < 0) {
    throw std::invalid_argument("overlapThreshold must be non-negative");
  }
  QList<PointMergeGroup> groups;
  QList<Cluster> clusters;
  const std::set<int> distinct(slotIndices.begin(), slotIndices.end());
  for (const int slot : distinct) {
    const auto point = points.find(slot);
    if (point == points.end()) {
      groups.append(PointMergeGroup{slot, {slot}});
    } else {
      clusters.append({{slot}, {*point}});
    }
  }
  mergeClustersByDistance(clusters, overlapThreshold * overlapThreshold);
  for (const Cluster& cluster : clusters) groups.append(groupOfMembers(cluster.members));
  return PointMergeGrouping(groups);
}
