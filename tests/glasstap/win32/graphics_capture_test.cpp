/*
 * Runs GraphicsCapture against a FakeScreen and checks what reaches its receiver: pictures and
 * their sizes, the loss of the source, and the errors of Start. Show calls the capture's handler
 * on the thread that shows, while the picture may reach the receiver later and from another
 * thread. Tests therefore wait for pictures with Receiver::Next.
 */
#include "graphics_capture.h"

#include <gtest/gtest.h>

#include <condition_variable>
#include <mutex>
#include <thread>

#include "fake_graphics_capture.h"
#include "frame_reader.h"

namespace desktop_capture {
namespace {

using namespace std::chrono_literals;

class Receiver final : public FrameGrabber::Receiver {
 public:
  std::atomic<int> refusals = 0;  // To come.

  // Waits for a picture.
  Frame Next() {
    std::unique_lock lock(mutex_);
    // The condition also holds for a picture that came before the wait began. After 60 seconds the
    // test fails instead of hanging.
    EXPECT_TRUE(changed_.wait_for(lock, 60s, [this] { return frame_.width > 0; }));
    // Leaves an empty frame behind, so the next call waits for a new picture. If several arrive in
    // between, only the latest is kept.
    return std::exchange(frame_, {});
  }
  bool is_lost() const { return is_lost_; }

 private:
  // With 3 refusals the counter reads 3, 2 and 1 for the first three questions, which are refused,
  // and 0 for the fourth, which is granted. Below 0 it goes on granting.
  bool WantsFrame() override { return refusals-- <= 0; }
  std::chrono::nanoseconds TimeToNextFrame() override { return {}; }
  void OnFrame(Frame frame) override {
    const std::lock_guard lock(mutex_);
    frame_ = std::move(frame);
    changed_.notify_all();
  }
  void OnSourceLost() override { is_lost_ = true; }

  std::mutex mutex_;
  std::condition_variable changed_;
  Frame frame_;
  std::atomic<bool> is_lost_ = false;
};

uint32_t ColorOf(const Frame& frame) {
  // Looks at the last pixel, in the lower right corner, where a picture that was read too small or
  // beyond its content would show. The alpha byte is widened before its shift, which could
  // otherwise run into the sign of an int.
  const uint8_t* const last = frame.pixels.end() - 4;
  return uint32_t(last[0] | last[1] << 8 | last[2] << 16) | uint32_t(last[3]) << 24;
}

class GraphicsCaptureTest : public testing::Test {
 protected:
  void Start() { capture_.Start({TargetType::kDisplay, 0}, receiver_); }

  FakeScreen screen_;
  Receiver receiver_;
  // Declared last and so destroyed first, while the screen and the receiver that it refers to
  // still exist.
  GraphicsCapture capture_{screen_.Api()};
};

TEST_F(GraphicsCaptureTest, HandsOverSmallPictures) {
  Start();
  EXPECT_TRUE(screen_.has_started);
  EXPECT_FALSE(screen_.has_border);
  screen_.Show(0xFF102030, {800, 300});
  const Frame frame = receiver_.Next();
  // The width decides: 640 / 800 = 0.8, and 300 * 0.8 = 240.
  EXPECT_EQ(frame.width, 640);
  EXPECT_EQ(frame.height, 240);
  EXPECT_EQ(ColorOf(frame), 0xFF102030);

  capture_.Stop();
  // One for the session and one for the pool.
  EXPECT_EQ(screen_.closed, 2);
  EXPECT_EQ(screen_.handlers, 0);
  EXPECT_EQ(living_fakes, 0);
  screen_.Close();
  EXPECT_FALSE(receiver_.is_lost()) << "it has stopped";
}

TEST_F(GraphicsCaptureTest, FollowsTheSizeOfItsWindow) {
  Start();
  // The pool still has 800 x 300, so of a content of 400 x 2000 only 400 x 300 can be read. The
  // capture then recreates the pool, and the next picture is whole: 360 / 2000 = 0.18 makes it 72
  // x 360.
  screen_.Show(0xFF000001, {400, 2000});
  Frame frame = receiver_.Next();
  EXPECT_EQ(frame.width, 400) << "as much as there is";
  EXPECT_EQ(frame.height, 300);
  EXPECT_EQ(screen_.pool_size.height, 2000);
  screen_.Show(0xFF000002, {400, 2000});
  frame = receiver_.Next();
  EXPECT_EQ(frame.width, 72);
  EXPECT_EQ(frame.height, 360);

  screen_.Show(0xFF000003, {1, 1});
  EXPECT_EQ(receiver_.Next().height, 1);
  EXPECT_EQ(screen_.pool_size.height, 1);
}

// Windows sends nothing more while the picture stands still.
TEST_F(GraphicsCaptureTest, KeepsAPictureThatComesTooEarly) {
  Start();
  // There is only one Show, so after the refusals the capture has to keep the picture and ask
  // again by itself.
  receiver_.refusals = 3;
  screen_.Show(0xFF000001, {800, 300});
  EXPECT_EQ(ColorOf(receiver_.Next()), 0xFF000001);
}

TEST_F(GraphicsCaptureTest, TellsWhenItsSourceIsGone) {
  Start();
  screen_.Close();
  EXPECT_TRUE(receiver_.is_lost());

  Receiver second;
  capture_.Stop();
  capture_.Start({TargetType::kDisplay, 0}, second);
  screen_.is_broken = true;
  screen_.Show(0, {800, 300});
  // Nothing waits here, so the failure to fetch a frame must be reported before Show returns.
  EXPECT_TRUE(second.is_lost());
}

TEST_F(GraphicsCaptureTest, SaysWhyItCannotStart) {
  const auto reason = [&](CaptureTarget target) -> std::string {
    try {
      capture_.Start(target, receiver_);
    } catch (const CaptureError& error) {
      return error.what();
    }
    return "";
  };
  // Expects a number that belongs to no window to be turned down.
  EXPECT_EQ(reason({TargetType::kWindow, 0x7FFFFFF0}),
            "the selected capture source is no longer valid");
  screen_.size = {0, 10};
  EXPECT_EQ(reason({}), "the selected source has an empty capture size");
  // The size is still empty at this point, so this also shows that support is checked before the
  // size.
  screen_.is_supported = false;
  EXPECT_EQ(reason({}), "Windows Graphics Capture is unavailable");
}

TEST_F(GraphicsCaptureTest, StopsWhilePicturesCome) {
  Start();
  std::thread system([this] {
    for (int i = 0; i < 100; ++i) screen_.Show(0xFF000000 + i, {800, 300});
  });
  // Makes sure that at least one picture has come through before Stop. The other thread may go on
  // showing during and after Stop, and the fake still calls the handler then.
  receiver_.Next();
  capture_.Stop();
  // The thread uses screen_, so it must end before the fixture does.
  system.join();
}

}  // namespace
}  // namespace desktop_capture
