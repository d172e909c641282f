/*
 * Tests the exported C functions from the outside: extracting a palette, logging extractions to a
 * debug file, extending a palette and converting colours. The extraction tests paint a Picture and
 * read the filled HuePaletteResult, while the extension tests pass colours in directly. The debug
 * path and the environment are shared by the whole process, so tests that set them also undo it,
 * and a forgotten reset would reach later tests. Refused calls are checked for their status and
 * for what they leave in the output.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <string>
#include <thread>
#include <vector>

#include "../environment.h"
#include "../temporary_folder.h"
#include "test_picture.h"
#include "tintmill.h"

namespace {

const std::vector<Band> kFiveColors = {{200, {220, 40, 30}},
                                       {150, {240, 180, 40}},
                                       {100, {60, 170, 80}},
                                       {70, {40, 80, 210}},
                                       {40, {150, 50, 200}}};

std::vector<std::array<int, 3>> BytesOf(const HuePaletteResult& result) {
  std::vector<std::array<int, 3>> colors;
  const auto byte = [](double channel) { return static_cast<int>(std::lround(channel * 255)); };
  for (int i = 0; i < result.count; ++i) {
    const HueWeightedRgb& color = result.entries[i];
    colors.push_back({byte(color.red), byte(color.green), byte(color.blue)});
  }
  return colors;
}

}  // namespace

TEST(ExtractPalette, FindsTheColorsOfAPicture) {
  const HuePaletteResult result = Extract(Bands(kFiveColors).Request(5));
  EXPECT_EQ(BytesOf(result),
            (std::vector<std::array<int, 3>>{
                {94, 255, 123}, {255, 191, 43}, {255, 48, 37}, {192, 66, 255}, {51, 99, 255}}));
  // Weights are relative to the most frequent colour. As a share of the picture, red would have
  // only 200/560, about 0.36.
  EXPECT_EQ(result.entries[2].weight, 1) << "there is more red than anything else";
  EXPECT_NEAR(result.kelvin * result.mired, 1e6, 1e-3);
}

TEST(ExtractPalette, ModesShowTheColorsAsTheyAreOrLifted) {
  const Picture picture = Bands({{60, {20, 60, 120}}, {40, {130, 40, 20}}, {30, {40, 110, 90}}});
  const auto brightest = [&](const char* mode) {
    // Lives for this one call of the lambda, so each mode is tried without the one before.
    const Environment set{{"HUE_NATIVE_WRAPPER_MODE", mode}};
    const HuePaletteResult result = Extract(picture.Request(3));
    double largest = 0;
    for (const auto& color : BytesOf(result)) {
      largest = std::max<double>(largest, *std::max_element(color.begin(), color.end()));
    }
    return largest;
  };
  EXPECT_EQ(brightest("extract_palette_and_white"), 255);
  // 130 is the largest channel in the painted picture, so this mode returns the colours without
  // brightening them.
  EXPECT_EQ(brightest("process_image_for_hue_app"), 130);
  EXPECT_GT(brightest("full_local"), 200);
}

TEST(ExtractPalette, FillsUpWhenThePictureHasFewColors) {
  const struct {
    const char* what;
    Pixel color;
  } cases[] = {{"orange", {200, 100, 50}},
               {"dark", {20, 10, 5}},
               {"grey", {90, 90, 90}},
               {"black", {0, 0, 0}}};
  for (const auto& c : cases) {
    const HuePaletteResult result = Extract(Bands({{50, c.color}}).Request(5));
    // One colour was painted and five were asked for, so the rest must be made up, even from grey
    // or black.
    EXPECT_EQ(result.count, 5) << c.what;
    EXPECT_NEAR(result.brightness, 1, 1e-9) << c.what;
  }
}

TEST(ExtractPalette, NamesTheWhiteThatGoesWithItsColors) {
  const struct {
    const char* what;
    Pixel color;
    double kelvin;
  } cases[] = {{"orange", {255, 140, 40}, 2315},
               {"pale orange", {255, 180, 120}, 2606},
               {"grey", {128, 128, 128}, 6500},
               {"green", {30, 230, 80}, 5846},
               {"a green that hardly differs", {10, 230, 80}, 5845}};
  for (const auto& c : cases) {
    // One band and one requested colour, so no other colour has a say in the white.
    EXPECT_NEAR(Extract(Bands({{50, c.color}}).Request(1)).kelvin, c.kelvin, 10) << c.what;
  }
}

TEST(ExtractPalette, OverlooksSpecks) {
  // The green is 1 of 901 columns. Three colours are asked for, so one seat stays open after red
  // and blue, and it must not go to the speck.
  const Picture picture = Bands({{600, {200, 40, 30}}, {300, {40, 40, 210}}, {1, {0, 255, 0}}});
  const HuePaletteResult result = Extract(picture.Request(3));
  for (int i = 0; i < result.count; ++i) {
    const HueWeightedRgb& color = result.entries[i];
    EXPECT_LT(color.green, std::max(color.red, color.blue)) << "colour " << i;
  }
}

TEST(ExtractPalette, RefusesWhatItCannotRead) {
  const Picture picture = Bands(kFiveColors);
  const HueExtractPaletteRequest good = picture.Request(5);
  const struct {
    const char* what;
    void (*spoil)(HueExtractPaletteRequest&);
    int32_t status;
  } cases[] = {
      {"no pixels", [](auto& request) { request.pixels = nullptr; }, -1},
      {"no width", [](auto& request) { request.width = 0; }, -1},
      {"rows that overlap", [](auto& request) { request.stride = request.width * 3 - 1; }, -1},
      {"a width whose bytes do not fit into 32 bits",
       [](auto& request) { request.width = 0x40000001, request.pixelFormat = 2; }, -1},
      {"no colours asked for", [](auto& request) { request.paletteSize = 0; }, -1},
      {"too many", [](auto& request) { request.paletteSize = 17; }, -1},
      {"an unknown format", [](auto& request) { request.pixelFormat = 4; }, -2},
  };
  for (const auto& c : cases) {
    HueExtractPaletteRequest request = good;
    c.spoil(request);
    HuePaletteResult result;
    // Bytes of 0x7f make a huge but finite double. With 0xff it would be a NaN, which equals
    // nothing, not even itself, and the comparison of kelvin below would fail.
    std::memset(&result, 0x7f, sizeof(result));
    const HuePaletteResult before = result;
    EXPECT_EQ(hue_extract_palette(&request, &result), c.status) << c.what;
    EXPECT_EQ(std::memcmp(result.entries, before.entries, sizeof(before.entries)), 0) << c.what;
    // The two refusals differ: -1 leaves the result as it was, while -2 sets the count and the
    // white to 0. Neither touches the entries.
    EXPECT_EQ(result.count, c.status == -1 ? before.count : 0) << c.what;
    EXPECT_EQ(result.kelvin, c.status == -1 ? before.kelvin : 0) << c.what;
  }
  EXPECT_EQ(hue_extract_palette(&good, nullptr), -1);
}

namespace {

// A whole document of JSON from `text`, or npos. Strict enough to catch a comma or a quote too
// many.
size_t EndOfJson(const std::string& text, size_t at) {
  const auto skipList = [&](char close, auto item) {
    if (text[++at] == close) return at + 1;
    while (true) {
      at = item(at);
      // The check for npos has to come first, since text[npos] would read outside the string.
      if (at == std::string::npos || (text[at] != ',' && text[at] != close))
        return std::string::npos;
      // Steps over the comma or the closing sign. After a comma the loop wants another item, so in
      // [1,] the item starts at the bracket, matches nothing and gives npos.
      if (text[at++] == close) return at;
    }
  };
  const auto skipText = [&](size_t from) {
    if (text[from] != '"') return std::string::npos;
    do ++from;
    while (text[from] != '"' || text[from - 1] == '\\');
    return from + 1;
  };
  switch (text[at]) {
    case '{':
      return skipList('}', [&](size_t from) {
        const size_t colon = skipText(from);
        return colon != std::string::npos && text[colon] == ':' ? EndOfJson(text, colon + 1)
                                                                : std::string::npos;
      });
    case '[':
      return skipList(']', [&](size_t from) { return EndOfJson(text, from); });
    case '"':
      return skipText(at);
    default: {
      // Accepts any run of the characters that numbers, true, false and null are made of, without
      // checking its order. An empty run means that there is no value here.
      const size_t end = text.find_first_not_of("-0123456789.truefalsn", at);
      return end == at ? std::string::npos : end;
    }
  }
}

std::vector<std::string> LinesOf(const std::filesystem::path& path) {
  std::ifstream file(path);
  std::vector<std::string> lines;
  for (std::string line; std::getline(file, line);) lines.push_back(line);
  return lines;
}

}  // namespace

TEST(DebugFile, GetsALineOfJsonForEachExtraction) {
  const TemporaryFolder folder;
  // The name has a letter outside ASCII, to show that the path is taken as UTF-8.
  const auto path = folder / u8"tést.jsonl";
  const Picture picture = Bands(kFiveColors);
  ASSERT_EQ(hue_set_debug_jsonl_path(Utf8(path).c_str()), 0);
  Extract(picture.Request(5));
  {
    const Environment set{{"HUE_NATIVE_WRAPPER_MODE", "full_local"}};
    Extract(picture.Request(1));
  }
  ASSERT_EQ(hue_set_debug_jsonl_path(nullptr), 0);
  Extract(picture.Request(5));

  const std::vector<std::string> lines = LinesOf(path);
  ASSERT_EQ(lines.size(), 2u);
  for (const std::string& line : lines) EXPECT_EQ(EndOfJson(line, 0), line.size());
  EXPECT_EQ(lines[0].find(R"({"version":"reverse-v3 extract2-cluster-calcbin-pick-sort )"
                          R"(pure-hsv-greedy","image":{"width":560,"height":100,"stride":1680,)"
                          R"("pixelFormat":0},"paletteSize":5,"darkThreshold":0.300000,)"),
            0u);
  // The hue of the red band: (40 - 30) / (220 - 30) / 6 is 0.008772.
  EXPECT_NE(lines[0].find(R"("meanH":0.008772)"), std::string::npos)
      << "the file shows what the strict road does not need";
  EXPECT_NE(lines[1].find(R"("mode":"product_local","strictSo":false)"), std::string::npos);
}

TEST(DebugFile, KeepsTheLinesOfManyThreadsApart) {
  const TemporaryFolder folder;
  const auto path = folder / "threads.jsonl";
  hue_set_debug_jsonl_path(Utf8(path).c_str());
  const Picture picture = Bands(kFiveColors);
  std::vector<std::thread> threads;
  for (int i = 0; i < 8; ++i) {
    threads.emplace_back([&] { EXPECT_EQ(Extract(picture.Request(5)).count, 5); });
  }
  // All threads must be done before the path is taken away and the file is read, or lines could be
  // missing. They also use the picture by reference.
  for (std::thread& thread : threads) thread.join();
  hue_set_debug_jsonl_path(nullptr);

  const std::vector<std::string> lines = LinesOf(path);
  EXPECT_EQ(lines.size(), 8u);
  // Lines written into each other would leave text that does not parse to its end, even if the
  // number of lines were right.
  for (const std::string& line : lines) EXPECT_EQ(EndOfJson(line, 0), line.size());
}

TEST(DebugFile, DisturbsNobodyWhenItCannotBeWritten) {
  const TemporaryFolder folder;
  // The folder does not exist, yet setting the path succeeds. The extraction after it must not
  // fail either, so a bad path shows up only as a missing file.
  ASSERT_EQ(hue_set_debug_jsonl_path(Utf8(folder / "missing" / "file.jsonl").c_str()), 0);
  EXPECT_EQ(Extract(Bands(kFiveColors).Request(5)).count, 5);
  hue_set_debug_jsonl_path(nullptr);
}

namespace {

HuePaletteResult Extend(const std::vector<HueWeightedRgb>& colors, int32_t count) {
  HuePaletteResult result = {};
  EXPECT_EQ(hue_extend_palette(colors.data(), static_cast<int32_t>(colors.size()), count, &result),
            0);
  return result;
}

constexpr HueWeightedRgb kRed = {0.9, 0.1, 0.1, 0.5};
constexpr HueWeightedRgb kBlue = {0.1, 0.2, 0.9, 0.3};

HueWeightedRgb White(const HueXy& xy, double weight) {
  HueWeightedRgb color = {};
  EXPECT_EQ(hue_xyb_to_rgb_2021(&xy, 1, &color), 0);
  // Set after the conversion, which writes the weight as well.
  color.weight = weight;
  return color;
}

}  // namespace

TEST(ExtendPalette, GrowsBetweenAndBesideTheColors) {
  const HueWeightedRgb warm = White({0.4599, 0.4106}, 0.2);  // 2700 K
  const HueWeightedRgb cool = White({0.3135, 0.3237}, 0.8);  // 6500 K
  const struct {
    const char* what;
    std::vector<HueWeightedRgb> colors;
    // New colours take a weight between those of their neighbours, so the weights show where each
    // came from: three colours between 0.5 and 0.3 get 0.45, 0.4 and 0.35. In the third case the
    // whites weigh 0.2 and 0.8, and four times 0.5 shows that only red was used.
    std::vector<double> weights;  // Tell which colour a new one was made of.
  } cases[] = {
      {"one colour gets neighbours", {kRed}, {0.5, 0.5, 0.5}},
      {"a gap is filled", {kRed, kBlue}, {0.5, 0.45, 0.4, 0.35, 0.3}},
      {"whites beside a colour are dropped", {warm, kRed, cool}, {0.5, 0.5, 0.5, 0.5}},
      {"whites alone are sorted and filled", {warm, cool}, {0.8, 0.6, 0.4, 0.2}},
      {"too many are cut", {kBlue, kRed}, {0.3}},
  };
  for (const auto& c : cases) {
    const HuePaletteResult result = Extend(c.colors, static_cast<int32_t>(c.weights.size()));
    ASSERT_EQ(result.count, static_cast<int32_t>(c.weights.size())) << c.what;
    for (int i = 0; i < result.count; ++i) {
      EXPECT_NEAR(result.entries[i].weight, c.weights[i], 1e-9) << c.what << ", colour " << i;
    }
  }
}

TEST(ExtendPalette, MixesVividColorsRoundTheCircleAndPaleOnesThroughGrey) {
  const HueWeightedRgb green = {0.1, 0.9, 0.1, 1}, paleCyan = {0.62, 0.75, 0.75, 1};
  const HueWeightedRgb yellow = Extend({kRed, green}, 3).entries[1];
  // Averaging the channels of red and green would give 0.5, 0.5 and 0.1 and fail here. Going round
  // the circle keeps the colour in the middle vivid.
  EXPECT_GT(std::min(yellow.red, yellow.green), 0.6);
  EXPECT_LT(yellow.blue, 0.1);
  const HueWeightedRgb rose = Extend({kRed, paleCyan}, 3).entries[1];
  // Here the way round the circle would lead through another strong hue. The plain mean, about
  // 0.76, 0.43 and 0.43, meets both limits.
  EXPECT_GT(rose.red, 1.3 * std::max(rose.green, rose.blue));
  EXPECT_GT(rose.blue, 0.3);
}

TEST(ExtendPalette, GivesAllColorsTheMeanBrightness) {
  HueWeightedRgb dim = kBlue;
  dim.blue = 0.5;
  const HuePaletteResult result = Extend({kRed, dim}, 6);
  for (int i = 0; i < result.count; ++i) {
    const HueWeightedRgb& color = result.entries[i];
    // The mean of the largest channels, 0.9 and 0.5. Given and new colours alike are brought to
    // it.
    EXPECT_NEAR(std::max({color.red, color.green, color.blue}), 0.7, 1e-9);
  }
}

TEST(ExtendPalette, GrowsOutwards) {
  // More than fit between two oranges: one side grows over red to pink, the other over yellow.
  const HuePaletteResult hues = Extend({{1, 0.35, 0, 1}, {1, 0.65, 0, 1}}, 16);
  EXPECT_GT(hues.entries[0].blue, 0.5);
  EXPECT_LT(hues.entries[15].red, hues.entries[15].green);

  // From 4000 K, first to the cool side and then to the warm one.
  const HuePaletteResult whites = Extend({White({0.3804, 0.3767}, 1)}, 8);
  // Blue falls from entry to entry, so the whites run from cool to warm without a repeat.
  for (int i = 1; i < whites.count; ++i) {
    EXPECT_GT(whites.entries[i - 1].blue, whites.entries[i].blue) << i;
  }
  EXPECT_GT(whites.entries[0].blue, 0.95);
}

TEST(ExtendPalette, MergesWhatLooksAlike) {
  const std::vector<HueWeightedRgb> reds(5, kRed);
  const HuePaletteResult result = Extend(reds, 3);
  EXPECT_EQ(result.count, 3);
  // The five equal reds become one colour with the sum of their weights, 2.5. It sits in the
  // middle because a new neighbour grew on each side.
  EXPECT_DOUBLE_EQ(result.entries[1].weight, 5 * kRed.weight);

  HuePaletteResult untouched = {};
  untouched.count = 7;
  // The vector holds 5 colours and not 17, so the count has to be refused before any colour is
  // read.
  EXPECT_EQ(hue_extend_palette(reds.data(), 17, 3, &untouched), -1);
  EXPECT_EQ(hue_extend_palette(reds.data(), 5, 0, &untouched), -1);
  EXPECT_EQ(hue_extend_palette(nullptr, 5, 3, &untouched), -1);
  EXPECT_EQ(untouched.count, 7);
}

TEST(Conversions, ComeBackToTheSameColor) {
  double worst = 0;
  for (int i = 0; i < 11 * 11 * 11; ++i) {
    // Counts through all 1331 mixtures in steps of 0.1, with i as a number of three digits in base
    // 11. For example, 500 gives red 0.5, green 0.1 and blue 0.4. The divisions by 11 and 121 must
    // stay whole-number divisions.
    const HueWeightedRgb color = {i % 11 / 10.0, i / 11 % 11 / 10.0, i / 121 / 10.0, 0};
    HueXy xy;
    double brightness;
    HueWeightedRgb back;
    ASSERT_EQ(hue_rgb_to_xyb_2021(&color, &xy, &brightness), 0);
    ASSERT_EQ(hue_xyb_to_rgb_2021(&xy, brightness, &back), 0);
    worst = std::max({worst, std::abs(back.red - color.red), std::abs(back.green - color.green),
                      std::abs(back.blue - color.blue)});
  }
  EXPECT_LT(worst, 0.03);
}

TEST(Conversions, KeepTheirPromisesAtTheEdges) {
  const HueWeightedRgb tooRed = {1.2, 0, 0, 0.5}, black = {0, 0, 0, 0};
  HueXy xy;
  double brightness = 0;
  ASSERT_EQ(hue_rgb_to_xyb_2021(&tooRed, &xy, &brightness), 0);
  EXPECT_EQ(brightness, 1.2) << "as it was given";
  EXPECT_NEAR(xy.x, 0.6915, 1e-4);
  // Leaves the chromaticity of white in xy, and the two conversions back below start from it.
  ASSERT_EQ(hue_rgb_to_xyb_legacy(&black, &xy, &brightness), 0);
  EXPECT_NEAR(xy.x, 0.3127, 1e-4) << "black has the chromaticity of white";

  HueWeightedRgb color = {0.5, 0.5, 0.5, 0.5};
  // A negative brightness is refused and the colour stays as it was. Brightness 0 is valid and
  // clears all four fields, the weight included.
  EXPECT_EQ(hue_xyb_to_rgb_2021(&xy, -0.01, &color), -1);
  EXPECT_EQ(color.red, 0.5);
  EXPECT_EQ(hue_xyb_to_rgb_2021(&xy, 0, &color), 0);
  EXPECT_EQ(color.red + color.green + color.blue + color.weight, 0);
  EXPECT_EQ(hue_rgb_to_xyb_2021(nullptr, &xy, &brightness), -1);
  EXPECT_EQ(hue_rgb_to_xyb_legacy(&black, nullptr, &brightness), -1);
}
