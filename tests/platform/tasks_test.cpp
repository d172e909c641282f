#include "tasks.h"

#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QStringList>

using namespace std::chrono_literals;

namespace {

void settle() {
  for (int i = 0; i < 5; ++i) QCoreApplication::processEvents();
}

TEST(Deferred, ResumesEveryWaiterButNotInsideTheCallThatCompletesIt) {
  Deferred<int> answer;
  QList<int> heard;
  const auto wait = [](Deferred<int> answer, QList<int>* heard) -> QCoro::Task<void> {
    heard->append(co_await answer.future());
  };
  spawn(wait(answer, &heard), "[Test]");
  spawn(wait(answer, &heard), "[Test]");
  answer.complete(5);
  answer.complete(6);
  EXPECT_TRUE(heard.isEmpty());
  settle();
  EXPECT_EQ(heard, QList<int>({5, 5}));
}

TEST(Deferred, AResultThatNobodyOwesAnyMoreIsAnError) {
  auto answer = std::make_unique<Deferred<QList<int>>>();
  QString outcome;
  const auto wait = [](QFuture<QList<int>> answer, QString* outcome) -> QCoro::Task<void> {
    try {
      *outcome = QString::number((co_await answer).size());
    } catch (const GivenUpError& error) {
      *outcome = error.what();
    }
  };
  spawn(wait(answer->future(), &outcome), "[Test]");
  answer.reset();
  settle();
  EXPECT_EQ(outcome, "Given up");
}

TEST(Spawn, LogsWhatFailsUnawaitedWithAResultOrWithout) {
  static QStringList log;
  const auto before = qInstallMessageHandler(
      [](QtMsgType, const QMessageLogContext&, const QString& line) { log << line; });
  const auto switchOn = []() -> QCoro::Task<void> {
    throw std::runtime_error("burnt out");
    co_return;
  };
  const auto measure = []() -> QCoro::Task<int> {
    throw std::runtime_error("out of reach");
    co_return 1;
  };
  spawn(switchOn(), "[Lamp]");
  spawn(measure(), "[Strip]");
  qInstallMessageHandler(before);
  EXPECT_EQ(log, QStringList({"[Lamp] unhandled error: burnt out",
                              "[Strip] unhandled error: out of reach"}));
}

TEST(WithTimeout, EndsTheWaitAndLeavesTheWork) {
  SteppedClock clock;
  Deferred<int> slow;
  QString outcome;
  const auto wait = [](Clock& clock, Deferred<int> slow, QString* outcome) -> QCoro::Task<void> {
    try {
      *outcome = QString::number(co_await withTimeout(clock, 2s, slow.future(), "too slow"));
    } catch (const TimeoutError& error) {
      *outcome = error.what();
    }
  };
  spawn(wait(clock, slow, &outcome), "[Test]");
  clock.advance(1999ms);
  EXPECT_EQ(outcome, "");
  clock.advance(1ms);
  EXPECT_EQ(outcome, "too slow");

  spawn(wait(clock, slow, &outcome), "[Test]");
  slow.complete(3);
  settle();
  EXPECT_EQ(outcome, "3");
  EXPECT_EQ(clock.pending(), 0) << "no timer is left behind";
}

TEST(WithTimeout, PassesOnWhatTheWorkThrew) {
  SteppedClock clock;
  Deferred<int> broken;
  QString outcome;
  const auto wait = [](Clock& clock, Deferred<int> work, QString* outcome) -> QCoro::Task<void> {
    try {
      co_await withTimeout(clock, 2s, work.future());
    } catch (const std::runtime_error& error) {
      *outcome = error.what();
    }
  };
  spawn(wait(clock, broken, &outcome), "[Test]");
  broken.fail(std::make_exception_ptr(std::runtime_error("burnt out")));
  settle();
  EXPECT_EQ(outcome, "burnt out");
}

TEST(SerialQueue, GoesOnAfterAFailureAndKeepsTheOrder) {
  SteppedClock clock;
  SerialQueue queue;
  QStringList events;
  const auto job = [&](const char* name, bool fails) {
    return [&events, &clock, name, fails]() -> QCoro::Task<void> {
      events << QString("%1 begins").arg(name);
      co_await clock.wait(10ms);
      events << QString("%1 ends").arg(name);
      if (fails) throw std::runtime_error("no");
    };
  };
  spawn(queue.run(std::function<QCoro::Task<void>()>(job("a", true))), "[Test]");
  spawn(queue.run(std::function<QCoro::Task<void>()>(job("b", false))), "[Test]");
  clock.advance(100ms);
  EXPECT_EQ(events, QStringList({"a begins", "a ends", "b begins", "b ends"}));
}

TEST(Shared, RunsOnceForManyAndAgainAfterAFailure) {
  SteppedClock clock;
  int runs = 0;
  Shared<int> load([&]() -> QCoro::Task<int> {
    const int run = ++runs;
    co_await clock.wait(10ms);
    if (run == 1) throw std::runtime_error("first fails");
    co_return run;
  });
  const QFuture<int> a = load.get();
  const QFuture<int> b = load.get();
  clock.advance(10ms);
  EXPECT_EQ(runs, 1);
  QFuture<int> again = load.get();
  clock.advance(10ms);
  EXPECT_EQ(again.result(), 2);
  EXPECT_EQ(load.get().result(), 2) << "a success is kept";
}

TEST(Agenda, AnActionTakesOthersWithIt) {
  SteppedClock clock;
  const auto schedulePair = [&clock] {
    const auto owned = std::make_shared<Timer>(clock);
    const uint64_t owner = clock.schedule(5ms, [owned] {});
    owned->start(10ms, [] { FAIL() << "Its owner is gone"; });
    return owner;
  };
  clock.cancel(schedulePair());
  EXPECT_EQ(clock.pending(), 0);
  clock.advance(1s);
  schedulePair();  // Goes with the clock.
}

TEST(SteppedClock, RunsRepeatingTimersAtTheirOwnMoments) {
  SteppedClock clock;
  Timer timer(clock);
  QList<int> at;
  timer.startRepeating(2s, [&] {
    at << int(clock.elapsed().count());
    if (at.size() == 3) timer.stop();
  });
  clock.advance(1h);
  EXPECT_EQ(at, QList<int>({2000, 4000, 6000}));
}

}  // namespace
