/*
 * Runs the X11 grabber and source list against an X screen, showing windows filled with one colour
 * and waiting until a matching picture arrives. The grabber reports to a Receiver, which keeps the
 * latest picture; Sees() compares its size and its nine mean colours, so a test need not know when
 * the picture comes. Other tests cover what ends a capture and what Start() refuses. Some change
 * environment variables, which they must put back for those that follow.
 */
#include <gmock/gmock.h>

#include <atomic>
#include <condition_variable>
#include <cstdlib>
#include <mutex>
#include <thread>

#include "capture_error.h"
#include "filled_window.h"
#include "frame_geometry.h"
#include "hidden_screen.h"
#include "source_maps.h"
#include "x_connection.h"
#include "x_frame_grabber.h"
#include "x_picture.h"
#include "x_source_list.h"

namespace desktop_capture {
namespace {

constexpr uint32_t kOrange = 0xFFFF8000, kBlue = 0xFF0000FF;

// The grabber calls this while the test waits on its own thread. The picture and the end are
// guarded by mutex_; the counters are atomic, so PicturesIn() can read them without it. rests_ has
// no guard, as only WantsFrame() and TimeToNextFrame() touch it.
class Receiver final : public FrameGrabber::Receiver {
 public:
  // Waits for a picture that is as told.
  bool Sees(int32_t width, int32_t height, ColorField colors) {
    return Soon([=, this] {
      // The size is checked before ColorFieldOf() runs, so that it never gets fewer pixels than it
      // was told.
      return frame_.width == width && frame_.height == height &&
             frame_.pixels.size() == size_t(width) * height * 4 &&
             ColorFieldOf(frame_.pixels, width, height) == colors;
    });
  }
  bool SeesOnly(int32_t width, int32_t height, uint32_t color) {
    ColorField colors;
    colors.fill(color);
    return Sees(width, height, colors);
  }
  // How many pictures come while the grabber looks so often.
  int PicturesIn(int looks) {
    looks_ = 0;
    const int before = pictures_;
    while (looks_ < looks) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return pictures_ - before;
  }
  bool SeesTheEnd() {
    return Soon([this] { return is_lost_; });
  }

 private:
  template <typename Condition>
  bool Soon(Condition condition) {
    std::unique_lock lock(mutex_);
    return changed_.wait_for(lock, std::chrono::seconds(30), condition);
  }

  bool WantsFrame() override {
    ++looks_;
    return rests_ = true;
  }
  std::chrono::nanoseconds TimeToNextFrame() override {
    // Asks for a rest of 10 ms once after each look, then for none, so a grabber that keeps to it
    // looks at most about a hundred times a second.
    return std::chrono::milliseconds(std::exchange(rests_, false) ? 10 : 0);
  }
  void OnFrame(Frame frame) override {
    const std::lock_guard lock(mutex_);
    ++pictures_;
    frame_ = std::move(frame);
    changed_.notify_all();
  }
  void OnSourceLost() override {
    const std::lock_guard lock(mutex_);
    is_lost_ = true;
    changed_.notify_all();
  }

  std::atomic<int> looks_ = 0, pictures_ = 0;
  bool rests_ = false;
  std::mutex mutex_;
  std::condition_variable changed_;
  Frame frame_;
  bool is_lost_ = false;
};

class XCapture : public testing::Test {
 protected:
  Receiver receiver;  // Outlives the grabber.
  XFrameGrabber grabber;
};

}  // namespace

TEST_F(XCapture, SeesTheWholeScreen) {
  const XConnection x;
  const uint16_t width = x.screen().width_in_pixels, height = x.screen().height_in_pixels;
  const FilledWindow window(kOrange, 0, 0, width, height);
  XSourceList sources;
  const std::string size = std::to_string(width) + "x" + std::to_string(height);
  EXPECT_EQ(*SourceMaps(sources).front().Find("title"),
            channel::Value("Primary Display (" + size + ")"));
  grabber.Start({.type = TargetType::kDisplay, .id = 0}, receiver);
  const FittedSize fitted = FitFrame(width, height);
  EXPECT_TRUE(receiver.SeesOnly(int32_t(fitted.width), int32_t(fitted.height), kOrange));
}

TEST_F(XCapture, TellsOnlyWhatChanges) {
  FilledWindow window(kOrange, 0, 0, 300, 200);
  grabber.Start({.type = TargetType::kWindow, .id = window.id()}, receiver);
  EXPECT_TRUE(receiver.SeesOnly(300, 200, kOrange));
  // The first picture has come by now, so ten more looks at the same content must bring none.
  EXPECT_EQ(receiver.PicturesIn(10), 0);
  window.Fill(kBlue);
  EXPECT_TRUE(receiver.SeesOnly(300, 200, kBlue));
}

TEST_F(XCapture, SeesACoveredWindowWhateverItsSize) {
  FilledWindow window(kOrange, 20, 20, 300, 200);
  const FilledWindow cover(kBlue, 0, 0, 900, 900);
  grabber.Start({.type = TargetType::kWindow, .id = window.id()}, receiver);
  EXPECT_TRUE(receiver.SeesOnly(300, 200, kOrange));
  window.Resize(1280, 600);
  EXPECT_TRUE(receiver.SeesOnly(640, 300, kOrange));
  window.Resize(1, 1);
  // One pixel falls into the last cell and leaves the other eight black.
  ColorField one_pixel = kBlackField;
  one_pixel[8] = kOrange;
  EXPECT_TRUE(receiver.Sees(1, 1, one_pixel));
  window.Close();
  EXPECT_TRUE(receiver.SeesTheEnd());
}

TEST_F(XCapture, EndsWithItsWindowThoughTheNextOneHasItsNumber) {
  FilledWindow window(kOrange, 0, 0, 300, 200);
  grabber.Start({.type = TargetType::kWindow, .id = window.id()}, receiver);
  EXPECT_TRUE(receiver.SeesOnly(300, 200, kOrange));
  window.GiveWay();
  EXPECT_TRUE(receiver.SeesTheEnd());
}

TEST_F(XCapture, GetsTheSamePictureByEveryRoute) {
  const XConnection x;
  FilledWindow window(kOrange, 0, 0, 900, 300);
  for (const PixelRoute route : {PixelRoute::kDrawnIntoSharedMemory,
                                 PixelRoute::kCopiedIntoSharedMemory, PixelRoute::kSent}) {
    XPicture picture(x, window.id(), x.screen().root_visual, {0, 0, 900, 300}, route);
    // Each route starts from orange again because the round before left the window blue.
    window.Fill(kOrange);
    const auto orange = picture.Fetch();
    window.Fill(kBlue);
    const auto blue = picture.Fetch();
    ASSERT_TRUE(orange && blue) << int(route);
    EXPECT_EQ(ColorFieldOf(blue->pixels, blue->width, blue->height)[4], kBlue) << int(route);
    // Looked at after the second Fetch(), which must not write into the pixels the first one
    // handed out.
    EXPECT_EQ(ColorFieldOf(orange->pixels, orange->width, orange->height)[4], kOrange)
        << "A picture stays as it was: " << int(route);
  }
}

// As some containers run them.
TEST_F(XCapture, SeesAScreenThatSharesNoMemory) {
  // Needs DISPLAY to be set, as a std::string can't be made from null. The hidden screen changes
  // the variable, so it is put back below.
  const std::string usual = getenv("DISPLAY");
  {
    // Switches off the X extension for shared memory, which leaves pictures to be sent over the
    // connection.
    const HiddenScreen screen("-extension MIT-SHM");
    const FilledWindow window(kOrange, 0, 0, 1920, 1080);
    grabber.Start({.type = TargetType::kDisplay, .id = 0}, receiver);
    EXPECT_TRUE(receiver.SeesOnly(640, 360, kOrange));
    // The grabber belongs to the fixture and outlives this block, so it must stop before its
    // screen goes.
    grabber.Stop();
  }
  setenv("DISPLAY", usual.c_str(), true);
}

TEST_F(XCapture, ListsWindowsOfOthers) {
  const FilledWindow window(kOrange, 5, 6, 70, 80), tiny(kOrange, 0, 0, 63, 80);
  XSourceList sources;
  const auto maps = SourceMaps(sources);
  // Answers a null Value when no map has the id, which is how a window left out shows.
  const auto with_id = [&](uint32_t id) {
    const auto found = std::find_if(maps.begin(), maps.end(), [id](const channel::Value& map) {
      return IntegerIn(map, "id") == id;
    });
    return found == maps.end() ? channel::Value() : *found;
  };
  EXPECT_EQ(with_id(tiny.id()), channel::Value());
  const channel::Value listed = with_id(window.id());
  EXPECT_EQ(IntegerIn(listed, "targetType"), 1);
  EXPECT_EQ(TextIn(listed, "title"), "Orchard");
  EXPECT_EQ(TextIn(listed, "appName"), "Orchard Viewer") << "its file can't be read";
  EXPECT_EQ(NumberIn(listed, "top"), 6);
}

TEST_F(XCapture, RefusesWhatItCannotSee) {
  uint32_t gone = 0;
  {
    const FilledWindow window(kOrange, 0, 0, 100, 100);
    gone = window.id();
  }
  EXPECT_THROW(grabber.Start({.type = TargetType::kWindow, .id = gone}, receiver), CaptureError);
  EXPECT_THROW(grabber.Start({.type = TargetType::kDisplay, .id = 1}, receiver), CaptureError);
  // An X program sees nothing of a Wayland desktop but black.
  setenv("WAYLAND_DISPLAY", "wayland-0", true);
  EXPECT_THROW(grabber.Start({.type = TargetType::kDisplay}, receiver), CaptureError);
  // Under Wayland the lists are empty, while Start() throws.
  EXPECT_TRUE(XSourceList().Displays().empty());
  EXPECT_TRUE(XSourceList().Windows().empty());
  unsetenv("WAYLAND_DISPLAY");
}

}  // namespace desktop_capture
