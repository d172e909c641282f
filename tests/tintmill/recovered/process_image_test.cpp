/*
 * Checks hue_recovered_process_image on painted photos whose palettes are known, and on requests
 * that it has to refuse. A TestPhoto owns the pixels and its Request only points into them, so
 * each test keeps the photo in a named variable until the call is done. Some tests read the text
 * from Explain instead of the result, to see decisions that the palette does not show. Environment
 * objects switch the strict mode off for the scope they live in, and code after that scope relies
 * on the mode being back.
 */
#include <gtest/gtest.h>

#include <cstring>

#include "../environment.h"
#include "color/rgb.h"
#include "explain_photo.h"
#include "test_photo.h"
#include "tintmill.h"

namespace {

// The widths add up to 560 columns, and each band is narrower than the one before, so the colours
// differ clearly in how often they occur.
TestPhoto FiveBands() {
  return TestPhoto::OfBands({{200, {220, 40, 30}},
                             {150, {240, 180, 40}},
                             {100, {60, 170, 80}},
                             {70, {40, 80, 210}},
                             {40, {150, 50, 200}}});
}

ProcessImageResult PaletteOf(const ProcessImageRequest& request) {
  ProcessImageResult result{};
  // EXPECT and not ASSERT, because ASSERT needs a function that returns void. After a failure the
  // caller gets the zeroed result, with a count of 0.
  EXPECT_EQ(hue_recovered_process_image(&request, &result), 0);
  return result;
}

void ExpectColor(const HueWeightedRgb& color, int red, int green, int blue) {
  EXPECT_NEAR(color.red * 255, red, 1);
  EXPECT_NEAR(color.green * 255, green, 1);
  EXPECT_NEAR(color.blue * 255, blue, 1);
}

}  // namespace

// The order is neither that of the bands nor that of their widths: violet, the narrowest band,
// comes before blue.
TEST(PhotoPalette, IsInTheOrderOfThePathThroughItsColors) {
  const TestPhoto photo = FiveBands();
  const ProcessImageResult palette = PaletteOf(photo.Request());
  ASSERT_EQ(palette.count, 5);
  ExpectColor(palette.colors[0], 255, 48, 37);
  ExpectColor(palette.colors[1], 255, 191, 43);
  ExpectColor(palette.colors[2], 94, 255, 123);
  ExpectColor(palette.colors[3], 192, 66, 255);
  ExpectColor(palette.colors[4], 51, 99, 255);
  EXPECT_NEAR(palette.whiteKelvin, 3654, 2);
  EXPECT_NEAR(palette.whiteMired, 1e6 / palette.whiteKelvin, 1e-9);
  EXPECT_EQ(palette.xyb[4].weight, palette.colors[4].weight);
}

TEST(PhotoPalette, OfOneColorIsThatColorAtFullBrightness) {
  const TestPhoto photo(60, 40, {200, 100, 50});
  const ProcessImageResult palette = PaletteOf(photo.Request());
  ASSERT_EQ(palette.count, 1);
  // Plain scaling by 255/200 would give 127.5 and 63.75, both outside the tolerance of 1, so these
  // numbers pin down more than the scaling.
  ExpectColor(palette.colors[0], 255, 129, 66);
  EXPECT_NEAR(palette.whiteKelvin, 2708, 2);
  // The metric is the largest channel of the painted colour, about 0.784, and not that of the
  // brightened one.
  EXPECT_NEAR(palette.extractorMetric, 200 / 255.0, 1e-9);
}

TEST(PhotoPalette, OfADarkPhotoHasColorsToo) {
  const auto night = TestPhoto::OfBands({{50, {60, 10, 5}}, {50, {5, 20, 70}}});
  const ProcessImageResult palette = PaletteOf(night.Request());
  ASSERT_EQ(palette.count, 2);
  // Blue comes first although red is painted on the left, and both reach full brightness in spite
  // of the dark pixels.
  EXPECT_NEAR(palette.colors[0].blue, 1, 1e-6);
  EXPECT_NEAR(palette.colors[1].red, 1, 1e-6);
  const TestPhoto blackness(50, 50);
  // A photo without any light still yields one colour, and that is white.
  const ProcessImageResult black = PaletteOf(blackness.Request());
  ASSERT_EQ(black.count, 1);
  ExpectColor(black.colors[0], 255, 255, 255);
}

TEST(PhotoPalette, ExplainsEveryHueWhateverIsSwitchedOn) {
  const std::string text = Explain(FiveBands());
  const size_t slots = text.find("\"splitPressureSlots\"");
  // The list ends at the first closing bracket after its name. If the name is missing, substr
  // throws and the test fails.
  const std::string list = text.substr(slots, text.find(']', slots) - slots);
  // Finding the first and the last slot, 0 and 17, shows that the list covers the range. The comma
  // ends the number, so 17 cannot match a longer one.
  for (const char* end : {"\"slotIndex\":0,", "\"slotIndex\":17,"}) {
    EXPECT_NE(list.find(end), std::string::npos) << list;
  }
}

TEST(PhotoPalette, TwoShadesOfOneColorAreOneColor) {
  for (uint8_t s = 4; s <= 120; s += 4) {
    // As s is a multiple of 4, the divisions are exact: 120 gives {240, 120, 60} and {120, 60,
    // 30}. Both shades keep the ratio 4:2:1 and differ only in brightness. With s at most 120,
    // twice fits into a byte.
    const uint8_t half = s / 2, quarter = s / 4, twice = 2 * s;
    const auto photo = TestPhoto::OfBands({{50, {twice, s, half}}, {50, {s, half, quarter}}});
    EXPECT_EQ(PaletteOf(photo.Request()).count, 1) << "red " << 2 * s;
  }
}

TEST(PhotoPalette, HasRoomForSixteenColors) {
  std::vector<TestPhoto::Band> bands;
  for (int i = 0; i < 24; ++i) {
    const hue_recovered::Rgb color = hue_recovered::HsvToRgb({i / 24.0, 1, 1});
    const auto byte = [](double channel) { return static_cast<uint8_t>(channel * 255); };
    bands.push_back({20, {byte(color.red), byte(color.green), byte(color.blue)}});
  }
  const TestPhoto photo = TestPhoto::OfBands(bands);
  // Asks for 24 colours, one for each hue 15 degrees apart, which is more than a result can hold.
  const ProcessImageRequest request = photo.Request(24);
  struct {
    ProcessImageResult result;
    // Lies behind the result in memory, so a seventeenth colour written past the end would be
    // likely to change it.
    double behind = 42;
  } out;
  ASSERT_EQ(hue_recovered_process_image(&request, &out.result), 0);
  EXPECT_EQ(out.result.count, 16);
  EXPECT_EQ(out.behind, 42);
}

TEST(PhotoPalette, RefusesWhatItCannotRead) {
  const TestPhoto photo(64, 8, {200, 100, 50});
  const ProcessImageRequest good = photo.Request();
  const auto with = [&](auto change) {
    ProcessImageRequest request = good;
    change(request);
    return request;
  };
  // Status 2 is for a format that is not accepted, 3 for pixels or measures that make no image,
  // and 1 for a null argument. Relaxing the mode only helps formats 0 and 3. The good request has
  // 64 pixels of three bytes, a stride of 192, hence the 191; four bytes a pixel need the width
  // cut to 48 to fit the same rows.
  const struct {
    const char* what;
    ProcessImageRequest request;
    int32_t status, relaxed;  // In the usual way, and with all formats allowed.
  } cases[] = {
      {"three bytes, red first", with([](auto& r) { r.pixelFormat = 0; }), 2, 0},
      {"four bytes, blue first", with([](auto& r) { r.pixelFormat = 3, r.width = 48; }), 2, 0},
      {"an unknown format", with([](auto& r) { r.pixelFormat = 4; }), 2, 2},
      {"rows too short", with([](auto& r) { r.stride = 191; }), 3, 3},
      {"a width that overflows", with([](auto& r) { r.width = 0x60000000; }), 3, 3},
      {"no pixels", with([](auto& r) { r.pixels = nullptr; }), 3, 3},
      {"no rows", with([](auto& r) { r.height = 0; }), 3, 3},
      {"upside down", with([](auto& r) { r.stride = -192; }), 3, 3},
  };
  ProcessImageResult untouched;
  // A pattern other than zero shows a refusal that clears the result as well as one that fills it.
  std::memset(&untouched, 7, sizeof untouched);
  for (const auto& c : cases) {
    ProcessImageResult result = untouched;
    EXPECT_EQ(hue_recovered_process_image(&c.request, &result), c.status) << c.what;
    EXPECT_EQ(std::memcmp(&result, &untouched, sizeof result), 0) << c.what;
    // Lives until the end of the loop body, so the next case starts in strict mode again. The
    // result is not compared after this call, which may succeed and fill it.
    const Environment relaxed{{"HUE_RECOVERED_STRICT_EXTRACTOR", "0"}};
    EXPECT_EQ(hue_recovered_process_image(&c.request, &result), c.relaxed) << c.what;
  }
  EXPECT_EQ(hue_recovered_process_image(nullptr, &untouched), 1);
  EXPECT_EQ(hue_recovered_process_image(&good, nullptr), 1);
}

TEST(PhotoPalette, FiveColorsPickedAsAWholeHaveRoles) {
  const TestPhoto photo = FiveBands();
  EXPECT_NE(Explain(photo).find(R"("structuredSelection":{"used":false)"), std::string::npos);

  const Environment relaxed{{"HUE_RECOVERED_STRICT_EXTRACTOR", "0"}};
  const std::string explanation = Explain(photo);
  EXPECT_NE(explanation.find(R"("structuredSelection":{"used":true)"), std::string::npos);
  // The searched text is 17 characters long, so this is where the first role starts. Five roles of
  // one digit with four commas between them make the 9 characters taken below.
  const size_t roles = explanation.find(R"("selectedRoles":[)") + 17;
  std::string sorted = explanation.substr(roles, 9);
  std::erase(sorted, ',');
  std::sort(sorted.begin(), sorted.end());
  // Sorting drops the order of the colours. What has to hold is that roles 1, 2, 3 and 6 occur
  // once each, together with either 4 or 5.
  EXPECT_TRUE(sorted == "12346" || sorted == "12356") << sorted;
}
