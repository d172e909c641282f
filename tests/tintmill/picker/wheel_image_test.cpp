/*
 * Checks how pictures of colour wheels are written to files in the background, and what their
 * pixels look like. The file tests pass a path and a request to generate_async and then poll
 * is_file_ready until the state is no longer 0: 1 means done, -1 failed, -2 never requested and -3
 * refused. The tests of the pixels skip the files and call the renderer or the mask directly.
 */
#include "picker/wheel_image.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <string>
#include <thread>
#include <vector>

#include "../temporary_folder.h"

namespace fs = std::filesystem;

namespace {

// The test framework builds a new fixture for each test, so each has its own folder object and
// names such as wheel.png can be used again.
class WheelFiles : public testing::Test {
 protected:
  std::string Path(const std::string& name) const { return Utf8(folder_ / name); }

 private:
  const TemporaryFolder folder_;
};

WheelImageRequest Wheel(int32_t size, bool temperature = false) {
  WheelImageRequest request = {};
  request.size = size;
  // Integer division rounds down: a size of 65 gives a radius of 32. All fields not set here stay
  // zero, so there are no anchors.
  request.wheel_radius = size / 2;
  request.temperature = temperature;
  return request;
}

// The state that a picture ends in.
int32_t Outcome(const std::string& path) {
  // A job that hangs ends the wait after a minute. The result is then still 0, which no test
  // expects, so the test fails instead of running forever.
  const auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(60);
  int32_t state = is_file_ready(path.c_str());
  while (state == 0 && std::chrono::steady_clock::now() < patience) {
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
    state = is_file_ready(path.c_str());
  }
  return state;
}

// Of a picture of up to 127 pixels, whose rows are one stored block.
std::array<uint8_t, 4> PixelOf(const std::vector<uint8_t>& png, int size, int x, int y) {
  // These are 8 bytes of PNG signature, 25 of the header chunk, 8 for the length and type of the
  // data chunk, 2 of zlib header and 5 that open the stored block. A stored block holds at most
  // 65535 bytes: 127 rows of 509 fit, but 128 rows of 513 would need a second block header among
  // the pixels.
  constexpr int kPixelsStart = 48;
  std::array<uint8_t, 4> pixel;
  // Each row starts with a filter byte, hence the two additions of 1. In a picture of 64 pixels,
  // the pixel at x 1, y 2 starts at 48 + 2 * 257 + 1 + 4 = 567.
  std::copy_n(png.begin() + kPixelsStart + y * (size * 4 + 1) + 1 + x * 4, 4, pixel.begin());
  return pixel;
}

}  // namespace

TEST_F(WheelFiles, AreMadeInTheBackgroundAndAgain) {
  // None of these folders has been made by the test, so the job has to create them.
  const std::string path = Path("made/on/the/way/wheel.png");
  EXPECT_EQ(is_file_ready(path.c_str()), -2) << "nobody asked for it";
  const WheelImageRequest wheel = Wheel(256);
  for (const char* time : {"first", "again"}) {
    ASSERT_EQ(generate_async(path.c_str(), &wheel), 0) << time;
    EXPECT_EQ(Outcome(path), 1) << time;
    // 256 rows of 1025 bytes are 262400. They need five stored blocks of 5 extra bytes each, and
    // the rest of the PNG takes 63.
    EXPECT_EQ(fs::file_size(path), 262488u) << time;
  }
}

TEST_F(WheelFiles, KeepTheirFirstRequestUntilTheyAreDone) {
  const WheelImageRequest slow = Wheel(1024, true), first = Wheel(16), second = Wheel(32);
  // The large picture goes first to keep the generator busy, so that the second request for
  // wheel.png arrives while the first is still open.
  ASSERT_EQ(generate_async(Path("slow.png").c_str(), &slow), 0);
  ASSERT_EQ(generate_async(Path("wheel.png").c_str(), &first), 0);
  // The second request is accepted with 0 but has no effect; the file size at the end shows that
  // the picture of 16 pixels was written.
  ASSERT_EQ(generate_async(Path("wheel.png").c_str(), &second), 0);
  ASSERT_EQ(Outcome(Path("wheel.png")), 1);
  std::vector<uint8_t> png;
  ASSERT_TRUE(hue_reverse::RenderWheelImagePng(first, &png));
  EXPECT_EQ(fs::file_size(Path("wheel.png")), png.size());
}

TEST_F(WheelFiles, FailWithoutLosingTheOldOne) {
  // A plain file stands where the path needs a folder. The request itself is valid, so the failure
  // shows up only in the state, not in what generate_async returns.
  std::ofstream(Path("file")) << "no folder";
  const WheelImageRequest wheel = Wheel(16);
  const std::string path = Path("file") + "/wheel.png";
  ASSERT_EQ(generate_async(path.c_str(), &wheel), 0);
  EXPECT_EQ(Outcome(path), -1);
  EXPECT_EQ(fs::file_size(Path("file")), 9u);
}

TEST_F(WheelFiles, RefuseWhatCannotBeDrawn) {
  // Each case spoils one field of a valid request, so a refusal can have only that cause.
  const struct {
    const char* what;
    void (*spoil)(WheelImageRequest&);
  } cases[] = {
      {"no size", [](auto& wheel) { wheel.size = 0; }},
      {"too large", [](auto& wheel) { wheel.size = 4097; }},
      {"too many anchors", [](auto& wheel) { wheel.anchor_count = 9; }},
      {"a radius below zero", [](auto& wheel) { wheel.wheel_radius = -1; }},
  };
  const std::string path = Path("wheel.png");
  for (const auto& c : cases) {
    WheelImageRequest wheel = Wheel(16);
    c.spoil(wheel);
    EXPECT_EQ(generate_async(path.c_str(), &wheel), -3) << c.what;
  }
  // A refused request leaves no trace: the path still counts as never requested.
  EXPECT_EQ(is_file_ready(path.c_str()), -2);
  const WheelImageRequest wheel = Wheel(16);
  EXPECT_EQ(generate_async("", &wheel), -3);
  EXPECT_EQ(generate_async(nullptr, &wheel), -3);
  EXPECT_EQ(generate_async(path.c_str(), nullptr), -3);
  EXPECT_EQ(is_file_ready(""), -3);
  EXPECT_EQ(is_file_ready(nullptr), -3);
}

TEST_F(WheelFiles, CanBeAskedForByManyThreads) {
  std::vector<std::thread> threads;
  for (int i = 0; i < 8; ++i) {
    threads.emplace_back([this, i] {
      const WheelImageRequest wheel = Wheel(16 + i);
      // The four even threads share one file but ask for sizes 16, 18, 20 and 22; the odd ones
      // have a file each. Whichever request wins, every thread must see its path end in 1.
      const std::string path = Path(i % 2 == 0 ? "shared.png" : std::to_string(i));
      for (int time = 0; time < 20; ++time) {
        EXPECT_EQ(generate_async(path.c_str(), &wheel), 0);
        EXPECT_EQ(Outcome(path), 1);
      }
    });
  }
  for (std::thread& thread : threads) thread.join();
}

TEST(WheelImage, HasNoDarkRim) {
  constexpr int kSize = 64;
  std::vector<uint8_t> png;
  ASSERT_TRUE(hue_reverse::RenderWheelImagePng(Wheel(kSize, true), &png));
  int soft = 0;
  for (int y = 0; y < kSize; ++y) {
    for (int x = 0; x < kSize; ++x) {
      const auto [red, green, blue, alpha] = PixelOf(png, kSize, x, y);
      if (alpha == 0) continue;
      soft += alpha < 255 ? 1 : 0;
      // All whites of the temperature wheel are that bright.
      EXPECT_GE(std::max({red, green, blue}), 225) << x << ", " << y;
    }
  }
  EXPECT_GT(soft, 100) << "its edge is soft";
}

TEST(WheelImage, IsCutToADisc) {
  // In a picture of 65 pixels the middle is pixel 32, so x 52 is exactly 20 away, and a pixel
  // exactly on the radius keeps half its alpha, 128. A radius of 100 is cut to what the picture
  // holds, here 32, which puts x 0 exactly on the edge.
  const struct {
    const char* what;
    int size, radius, x, y;
    int alpha;
  } cases[] = {
      {"the middle stays", 64, 20, 32, 32, 255},
      {"the edge is soft", 65, 20, 52, 32, 128},
      {"beyond it is nothing", 64, 20, 54, 32, 0},
      {"the radius ends at the picture's edge", 64, 100, 0, 0, 0},
      {"where half of it remains", 65, 100, 0, 32, 128},
      {"a disc of radius 0", 5, 0, 2, 2, 128},
      {"and its neighbour", 5, 0, 3, 2, 0},
  };
  for (const auto& c : cases) {
    std::vector<uint8_t> pixels(size_t(c.size) * c.size * 4, 255);
    hue_reverse::ApplyCircularAlphaMask(c.size, c.radius, pixels);
    EXPECT_EQ(pixels[(size_t(c.y) * c.size + c.x) * 4 + 3], c.alpha) << c.what;
  }
}
