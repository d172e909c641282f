/*
 * Checks the renderer that fills a caller's buffer with RGBA pixels, and the functions that save
 * such pictures as PNG files. The tests of the pixels go through Draw, which insists on success,
 * and compare the result with the point conversion, with mirrored pictures or with fixed values.
 * The file tests go through a fixture that keeps the message buffer between calls, so they can
 * check the status and the text together.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <cstring>
#include <filesystem>
#include <string>
#include <vector>

#include "../temporary_folder.h"
#include "tintmill.h"

namespace {

struct Pixel {
  uint8_t red, green, blue, alpha;
  // This lets EXPECT_EQ compare whole pixels. The test framework finds PrintTo by its name and
  // uses it to show them when they differ.
  bool operator==(const Pixel&) const = default;
};
void PrintTo(const Pixel& p, std::ostream* out) {
  *out << int{p.red} << "," << int{p.green} << "," << int{p.blue} << "," << int{p.alpha};
}

struct Picture {
  int size;
  std::vector<uint8_t> bytes;

  Pixel At(int x, int y) const {
    // Rows follow each other without padding, four bytes a pixel.
    const uint8_t* p = &bytes[static_cast<size_t>(y * size + x) * 4];
    return {p[0], p[1], p[2], p[3]};
  }
};

Picture Draw(PickerRenderRequest request) {
  // The buffer starts out filled with 99, so a pixel that the renderer skips does not pass for a
  // transparent one.
  Picture picture{request.size, std::vector<uint8_t>(request.size * request.size * 4, 99)};
  EXPECT_EQ(hue_recovered_render_picker_rgba(&request, picture.bytes.data(),
                                             static_cast<int32_t>(picture.bytes.size())),
            0);
  return picture;
}

TEST(WheelPicture, ShowsWhatThePointsSay) {
  const Picture wheel = Draw({.mode = 0, .size = 101});
  for (int y = 10; y < 101; y += 20) {
    for (int x = 10; x < 101; x += 20) {
      HuePickerPointRequest request{};
      // With 101 pixels the middle is pixel 50 and half the width is 50.5, so x 10 becomes -40 /
      // 50.5, about -0.79.
      request.x = (x - 50) / 50.5;
      request.y = (y - 50) / 50.5;
      // This leaves out the corners and the rim, where alpha fades and could not be 255. The point
      // at 10, 10 is 1.12 from the middle and is skipped.
      if (std::hypot(request.x, request.y) > 0.95) continue;
      HueRgb color{};
      hue_recovered_picker_display_point_to_rgb(&request, &color);
      const Pixel pixel = wheel.At(x, y);
      // Rounding to a whole byte costs up to 0.5; the rest is slack for floating point.
      EXPECT_NEAR(pixel.red, color.red * 255, 0.51) << x << "," << y;
      EXPECT_NEAR(pixel.green, color.green * 255, 0.51) << x << "," << y;
      EXPECT_NEAR(pixel.blue, color.blue * 255, 0.51) << x << "," << y;
      EXPECT_EQ(pixel.alpha, 255) << x << "," << y;
    }
  }
  EXPECT_EQ(wheel.At(0, 0), (Pixel{0, 0, 0, 0})) << "outside there is nothing";
}

TEST(WheelPicture, FadesAtTheRim) {
  EXPECT_EQ(Draw({.size = 1}).At(0, 0), (Pixel{255, 255, 255, 255}));
  const Picture tiny = Draw({.size = 2});
  // The centres of these pixels are 0.707 from the middle of a disc of radius 1. The value agrees
  // with a coverage of 1 - 0.707 + 0.5 = 0.793, times 255.
  for (const int i : {0, 1}) EXPECT_EQ(tiny.At(i, i).alpha, 202);
}

TEST(WheelPicture, KnowsItsAxes) {
  const PickerRenderRequest temperature{.mode = 2, .size = 51},
      turned{.mode = 2, .size = 51, .invert_y = 1};
  EXPECT_GT(Draw(temperature).At(25, 45).blue, Draw(temperature).At(25, 5).blue + 100);
  // In 51 rows, row y mirrors to 50 - y, so 45 and 5 change places when the axis is turned.
  EXPECT_EQ(Draw(temperature).At(25, 45), Draw(turned).At(25, 5));
  const PickerRenderRequest standard{.mode = 0, .size = 51},
      unknown{.mode = 7, .size = 51, .invert_y = 1};
  // One comparison shows two rules: an unknown mode draws the standard wheel, and that wheel
  // ignores invert_y.
  EXPECT_EQ(Draw(standard).bytes, Draw(unknown).bytes) << "the standard wheel is always the same";
  PickerRenderRequest special{.mode = 1, .size = 51, .anchor_count = 2};
  special.anchor_colors[0] = {1, 0, 0, 0};
  special.anchor_colors[1] = {0, 0.5, 1, 0};
  const Picture upright = Draw(special);
  special.invert_y = 1;
  // Column 20 is off the middle, so a picture that was also mirrored from left to right would be
  // noticed.
  EXPECT_EQ(upright.At(20, 8), Draw(special).At(20, 42));
}

TEST(WheelPicture, RefusesWhatDoesNotFit) {
  std::vector<uint8_t> buffer(400, 99);
  // Ten by ten pixels take exactly 400 bytes. The largest size would need about 1.8e19 bytes, more
  // than a signed 64-bit number holds, and must still be reported as a buffer that is too small.
  const struct {
    const char* what;
    int32_t size, length, status;
  } cases[] = {{"exactly", 10, 400, 0},
               {"one byte short", 10, 399, 3},
               {"no size", 0, 400, 2},
               {"a negative size", -5, 400, 2},
               {"a size whose pixels no number holds", 2147483647, 400, 3}};
  for (const auto& c : cases) {
    for (const int32_t mode : {0, 1, 2}) {
      std::fill(buffer.begin(), buffer.end(), 99);
      const PickerRenderRequest request{.mode = mode, .size = c.size};
      EXPECT_EQ(hue_recovered_render_picker_rgba(&request, buffer.data(), c.length), c.status)
          << c.what << ", mode " << mode;
      if (c.status != 0) {
        // A refused call must leave the buffer as it was.
        EXPECT_EQ(buffer[0], 99) << c.what << ", mode " << mode;
      }
    }
  }
}

class WheelFile : public testing::Test {
 protected:
  int32_t Save(int32_t size, const std::string& path) {
    const PickerRenderRequest request{.size = size};
    return hue_recovered_generate_palette_png_file(&request, path.c_str(), message_,
                                                   sizeof message_);
  }
  int32_t SaveSession(int32_t size, const char* token, const std::string& path) {
    return hue_recovered_generate_special_session_palette_png_file(size, 0, token, path.c_str(),
                                                                   message_, sizeof message_);
  }

  // The folder has to be declared before file_, whose initial value is built from it.
  const TemporaryFolder folder_;
  const std::string file_ = Utf8(folder_ / "wheel.png");
  // The first text shows whether a successful call leaves the buffer alone.
  char message_[400] = "untouched";
};

TEST_F(WheelFile, IsAsLongAsItsPixels) {
  ASSERT_EQ(Save(512, file_), 0);
  // 512 rows of 2049 bytes are 1,049,088. Seventeen stored blocks add 85 bytes and the rest of the
  // PNG 63.
  EXPECT_EQ(std::filesystem::file_size(file_), 1049236u);
  EXPECT_STREQ(message_, "untouched");
}

TEST_F(WheelFile, SaysWhatWentWrong) {
  std::filesystem::create_directories(file_);  // A folder cannot be replaced by a picture.
  const std::string below_a_file = Utf8(folder_ / "file" / "wheel.png");
  // This makes a plain file, which below_a_file then treats as a folder.
  ASSERT_EQ(Save(4, Utf8(folder_ / "file")), 0);
  // Items in braces are evaluated from left to right, so each message is copied right after its
  // own call and before the next one overwrites the buffer. A size of 30000 would take 3.6 billion
  // bytes, more than an int32_t length can express.
  const struct {
    int32_t status, expected;
    std::string message;
  } cases[] = {
      {Save(0, file_), 1, message_},
      {Save(-1, file_), 2, message_},
      {Save(30000, file_), 3, message_},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(c.status, c.expected);
    EXPECT_EQ(c.message, "Render failed.");
  }
  // Status 3 also stood for a failed render above, so only the message tells the two apart.
  EXPECT_EQ(Save(4, file_), 3);
  EXPECT_EQ(message_, "File write failed: Failed to write all bytes to: " + file_);
  for (const std::string& path : {below_a_file, Utf8(folder_ / "missing" / "wheel.png")}) {
    EXPECT_EQ(Save(4, path), 3);
    EXPECT_EQ(message_, "File write failed: Cannot open file for writing: " + path);
  }
  EXPECT_FALSE(std::filesystem::exists(folder_ / "missing")) << "no folder is made";
  EXPECT_EQ(SaveSession(4, "nobody", file_), 2);
  EXPECT_STREQ(message_, "Session render failed: Session render failed at (0,0)");
  // The token is unknown here too, but the size is checked first and decides the message.
  EXPECT_EQ(SaveSession(0, "nobody", file_), 2);
  EXPECT_STREQ(message_, "Session render failed: Size must be positive.");
  EXPECT_EQ(SaveSession(4, nullptr, file_), 1);
  EXPECT_STREQ(message_, "Token or path is null.");
}

TEST(WheelFileMessage, FitsIntoItsBuffer) {
  char message[8] = "1234567";
  EXPECT_EQ(hue_recovered_generate_palette_png_file(nullptr, nullptr, message, 5), 1);
  // With room for 5, four letters and the closing zero are written and the bytes behind them stay.
  // The literal is split because \067 would be read as a single character, and the length is given
  // because a zero would otherwise end the string.
  EXPECT_EQ(std::string(message, 8), std::string("Requ\0"
                                                 "67\0",
                                                 8));
  // With no room at all nothing may be written, not even a closing zero; the R is left from the
  // call before.
  EXPECT_EQ(hue_recovered_generate_palette_png_file(nullptr, nullptr, message, 0), 1);
  EXPECT_EQ(message[0], 'R');
}

}  // namespace
