/*
 * Runs the facade and its write queue against a platform whose answers take time on a stepped
 * clock. Writes pass through the queue to the platform, which notes when each accepted one begins
 * and counts the searches for services. Connection updates go the other way, from a test to the
 * facade. Nothing moves until a test advances the clock, so results are read after that.
 */
#include "reactive_ble_facade.h"

#include <gmock/gmock.h>

using namespace std::chrono_literals;
using testing::ElementsAre;

namespace {

const BlePacket kOn(CommandType::PowerOnOff, "\1");

// A system with an interface of this kind.
struct FakePlatform : ReactiveBlePlatform {
  explicit FakePlatform(Clock& clock) : clock(clock) {}

  QFuture<Failure> initialize() override {
    // Captures nothing, because the closure is gone when this method returns while the coroutine
    // still waits. The clock comes in as a parameter, which the coroutine's frame keeps.
    const auto answer = [](Clock& clock) -> QCoro::Task<Failure> {
      co_await clock.wait(1ms);
      co_return Failure{};
    };
    return toFuture(answer(clock));
  }
  QFuture<QList<BleService>> getDiscoverServices(const QString&) override {
    ++discoveries;
    const auto answer = [](Clock& clock) -> QCoro::Task<QList<BleService>> {
      co_await clock.wait(100ms);
      co_return QList<BleService>{{light_gatt::kService, {{.uuid = light_gatt::kWrite}}}};
    };
    return toFuture(answer(clock));
  }
  QFuture<void> writeCharacteristic(const AdapterQualifiedCharacteristic&, const QByteArray& bytes,
                                    BleWriteMode) override {
    // Refused before its time is noted, so `times` holds accepted writes only.
    if (bytes == BlePacket(CommandType::Color).frame()) {
      Deferred<void> refused;
      refused.fail(std::make_exception_ptr(std::runtime_error("refused")));
      return refused.future();
    }
    times.push_back(clock.elapsed().count());
    return clock.wait(5ms);
  }
  Stream<AdapterConnectionStateUpdate> connectionUpdates() const override {
    return updates.stream();
  }

  Clock& clock;
  int discoveries = 0;
  std::vector<long> times;
  StreamSource<AdapterConnectionStateUpdate> updates;
};

class ReactiveBleFacadeTest : public testing::Test {
 protected:
  std::string outcomeOf(QFuture<Failure> work) {
    clock.advance(1s);
    // result() blocks on unfinished work, so the work must end within the second just advanced.
    const Failure failure = work.result();
    return failure ? failure.text().toStdString() : "done";
  }
  void disconnect() {
    platform->updates.send({"light", AdapterConnectionState::Disconnected});
    // Lets no time pass, so a search that takes 100 ms is still open afterwards.
    clock.advance(0ms);
  }

  SteppedClock clock;
  // The facade owns it; this pointer is for looking in. The clock is declared first because both
  // use it.
  FakePlatform* platform = new FakePlatform(clock);
  ReactiveBleFacade facade{std::unique_ptr<ReactiveBlePlatform>(platform), clock};
  BleWriteQueue& queue = facade.writeQueueFor("light");
};

TEST_F(ReactiveBleFacadeTest, WritesKeepTheirOrderAndTheirDistance) {
  const auto first = queue.enqueue(kOn, BleWriteMode::WithoutResponse);
  const auto refused = queue.enqueue(BlePacket(CommandType::Color), BleWriteMode::WithoutResponse);
  const auto last = queue.enqueue(kOn, BleWriteMode::WithResponse);
  EXPECT_EQ(outcomeOf(first), "done");
  EXPECT_EQ(outcomeOf(refused), "refused");
  EXPECT_EQ(outcomeOf(last), "done");
  ASSERT_EQ(platform->times.size(), 2u);
  // The refused write between the two adds no pause of its own.
  EXPECT_EQ(platform->times[1] - platform->times[0], 5 + 25) << "counted from the end of the write";
  EXPECT_EQ(platform->discoveries, 1);
}

TEST_F(ReactiveBleFacadeTest, ADisconnectMakesWhatWasFoundInvalid) {
  auto found = facade.serviceSnapshot("light");
  clock.advance(1s);
  ASSERT_EQ(found.result().size(), 1);
  disconnect();
  EXPECT_FALSE(found.result().first().isValid());

  found = facade.serviceSnapshot("light");
  disconnect();
  clock.advance(1s);
  EXPECT_TRUE(found.result().isEmpty()) << "an answer for a connection that is gone";
  EXPECT_EQ(outcomeOf(queue.enqueue(kOn, BleWriteMode::WithResponse)), "done");
  // Two snapshots, and one search that the write needed because the second answer was dropped.
  EXPECT_EQ(platform->discoveries, 3);
}

TEST_F(ReactiveBleFacadeTest, SaysSoWhereTheSystemHasNoSuchInterface) {
  ReactiveBleFacade none(std::make_unique<ReactiveBlePlatform>(), clock);
  EXPECT_EQ(outcomeOf(none.writeQueueFor("light").enqueue(kOn, BleWriteMode::WithResponse)),
            "initialize() has not been implemented.");
}

}  // namespace
