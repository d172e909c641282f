#include "turns.h"

#include <gtest/gtest.h>

#include <QCoreApplication>

namespace {

void turn() { QCoreApplication::processEvents(); }

TEST(Coalesced, RunsOnceForManyRequestsAndAgainWhenAskedFromWithin) {
  int runs = 0;
  Coalesced* self = nullptr;
  Coalesced work([&] {
    if (++runs == 1) self->request();
  });
  self = &work;
  work.request();
  work.request();
  EXPECT_EQ(runs, 0) << "the current event ends first";
  turn();
  turn();
  EXPECT_EQ(runs, 2);
}

TEST(Coalesced, IsForgottenWithItsOwner) {
  int runs = 0;
  {
    Coalesced work([&] { ++runs; });
    work.request();
  }
  turn();
  EXPECT_EQ(runs, 0);
}

TEST(Broadcast, LetsAListenerEndAnyoneWhileItIsTold) {
  Broadcast<int> numbers;
  QList<QString> heard;
  Subscription second;
  Subscription first = numbers.subscribe([&](int n) {
    heard << QString("first %1").arg(n);
    second.end();
    first.end();
  });
  second = numbers.subscribe([&](int n) { heard << QString("second %1").arg(n); });
  const Subscription third = numbers.subscribe([&](int n) { heard << QString("third %1").arg(n); });
  numbers.send(1);
  numbers.send(2);
  EXPECT_EQ(heard, QList<QString>({"first 1", "third 1", "third 2"}));
}

}  // namespace
