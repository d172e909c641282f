// No caller can make the library crash, hang or write beside its records. Run under sanitizers,
// this also finds what happens to go well.
#include <gtest/gtest.h>

#include <cstring>
#include <functional>
#include <limits>
#include <random>

#include "../fuzz.h"
#include "tintmill.h"

namespace {

// Draws arguments from short lists of awkward values, which random numbers would hardly ever hit.
// Everything comes from the generator of the trial, so its seed repeats the same records. The
// records are filled in braces, where values are evaluated from left to right; as arguments of a
// function their order could vary with the compiler.
class Hostile {
 public:
  explicit Hostile(std::mt19937& random) : random_(random) {}

  double Number() {
    // Besides zeros of both signs, NaN and the infinities, there are finite numbers that break
    // arithmetic: 1e300 squared is infinite and 1e-300 squared is 0. Ordinary values are included
    // so that some calls get past the first checks.
    static constexpr double kNumbers[] = {0,
                                          -0.0,
                                          1,
                                          -1,
                                          0.3,
                                          0.7,
                                          1e-300,
                                          1e300,
                                          -1e300,
                                          std::numeric_limits<double>::quiet_NaN(),
                                          std::numeric_limits<double>::infinity(),
                                          -std::numeric_limits<double>::infinity()};
    // The generator gives unsigned numbers, so the index cannot be negative. A standard
    // distribution could give other values with another library.
    return kNumbers[random_() % std::size(kNumbers)];
  }
  int32_t Count() {
    // Used for sizes, modes and flags alike. The smallest value is written as a subtraction
    // because 2147483648 does not fit an int before the minus is applied.
    static constexpr int32_t kCounts[] = {
        0, 1, 2, 5, 8, 9, 14, -1, 33, 60, 220, 2147483647, -2147483647 - 1};
    return kCounts[random_() % std::size(kCounts)];
  }
  const char* Token() {
    // Includes null and two names, so that a request can name another palette than the one just
    // offered, or no palette.
    static constexpr const char* kTokens[] = {nullptr, "", "hostile", "hostile too"};
    return kTokens[random_() % std::size(kTokens)];
  }

  void Fill(HuePoint& out) { out = {Number(), Number()}; }
  void Fill(HueWeightedRgb& out) { out = {Number(), Number(), Number(), Number()}; }
  template <typename T, size_t Size>
  void Fill(T (&out)[Size]) {
    // Fills the array to its real size, whatever count the same record claims.
    for (T& value : out) Fill(value);
  }

 private:
  // A reference, so that each draw advances the generator of the trial. It must outlive this
  // object.
  std::mt19937& random_;
};

// A result with a wall behind it.
template <typename T>
struct Walled {
  // Has to come before the wall. Bytes need no alignment, so the wall begins right where the
  // result ends and the first byte written too far hits it.
  T result;
  unsigned char wall[64];

  // Fills the result as well as the wall, so a member that was never written holds a recognisable
  // pattern and not a plausible zero. This works for plain C records and arrays; a type with a
  // constructor of its own would be overwritten.
  Walled() { std::memset(this, 0xA5, sizeof *this); }
  // Runs when the asking function returns, after the last call that used the record and before
  // Fuzz looks for failures. The seed is therefore still named in the message.
  ~Walled() {
    for (const unsigned char brick : wall) EXPECT_EQ(brick, 0xA5) << "written beside the record";
  }
};

// The return values are ignored on purpose: refusing is as good as answering, as long as nothing
// crashes and the walls stay whole.
void AskTheStandardWheel(Hostile& hostile) {
  HuePickerPointRequest point{hostile.Number(),
                              hostile.Number(),
                              hostile.Count(),
                              hostile.Count(),
                              hostile.Count(),
                              {},
                              {}};
  hostile.Fill(point.anchor_points);
  hostile.Fill(point.anchor_colors);
  Walled<HueRgb> rgb;
  hue_recovered_picker_display_point_to_rgb(&point, &rgb.result);
  Walled<HueXy> xy;
  hue_recovered_picker_display_point_to_xy(&point, &xy.result);
  const HuePickerRgbRequest color{hostile.Number(), hostile.Number(), hostile.Number(),
                                  hostile.Count(), hostile.Count()};
  Walled<HuePoint> place;
  hue_recovered_picker_display_rgb_to_point(&color, &place.result);
  const HuePickerXyRequest chromaticity{hostile.Number(), hostile.Number(), hostile.Count(),
                                        hostile.Count()};
  hue_recovered_picker_xy_to_display_point(&chromaticity, &place.result);
}

void AskForPlaces(Hostile& hostile) {
  // The remainder limits two members without losing their sign: 2147483647 becomes 247 and the
  // smallest value becomes -248.
  const HueSceneInverseRequest scene{
      hostile.Number(), hostile.Number(),      hostile.Number(), hostile.Number(), hostile.Number(),
      hostile.Count(),  hostile.Count() % 300, hostile.Count(),  hostile.Number(), hostile.Number(),
      hostile.Number(), hostile.Count() % 300, hostile.Count()};
  Walled<HueSceneInverseResult> candidates;
  hue_recovered_picker_standard_scene_inverse(&scene, &candidates.result);
  HueDiscreteColorsRequest colors{hostile.Count(), {}, hostile.Number(), hostile.Count()};
  for (HueDiscreteColor& color : colors.colors) {
    color = {hostile.Number(), hostile.Number(), hostile.Number(),
             hostile.Number(), hostile.Number(), hostile.Count()};
  }
  Walled<HueDiscreteColorsResult> points;
  // This call has to succeed with any numbers in the request. The loop below relies on it, since
  // the count would otherwise still be the fill pattern.
  ASSERT_EQ(hue_recovered_picker_discrete_colors_to_points(&colors, &points.result), 0);
  for (int32_t i = 0; i < points.result.count; ++i) {
    // A coordinate that is NaN fails this comparison too.
    EXPECT_LE(std::hypot(points.result.points[i].x, points.result.points[i].y), 0.961);
  }
}

void AskASession(Hostile& hostile) {
  HueSpecialSessionDescriptor palette{};
  palette.token = hostile.Token();
  // The counts are drawn apart from the arrays, so they may claim far more entries than there are,
  // or a negative number.
  palette.anchor_count = hostile.Count();
  palette.rim_count = hostile.Count();
  hostile.Fill(palette.anchor_points);
  hostile.Fill(palette.anchor_colors);
  hostile.Fill(palette.rim_points);
  hostile.Fill(palette.rim_colors);
  hue_recovered_special_session_upsert(&palette);
  Walled<HueSpecialSessionDescriptor> descriptor;
  // Asked for whether or not the palette above was accepted under this name, so both a found and
  // an unknown token can occur.
  hue_recovered_special_session_get_descriptor("hostile", &descriptor.result);
  const HueSpecialPointRequest point{hostile.Token(), hostile.Number(), hostile.Number(),
                                     hostile.Count()};
  Walled<HueRgb> rgb;
  hue_recovered_special_session_display_point_to_rgb(&point, &rgb.result);
  Walled<HueXy> xy;
  hue_recovered_special_session_display_point_to_xy(&point, &xy.result);
  Walled<HuePoint> place;
  const HueSpecialRgbRequest color{hostile.Number(), hostile.Number(), hostile.Number(),
                                   hostile.Count()};
  hue_recovered_special_session_display_rgb_to_point(hostile.Token(), &color, &place.result);
  const HueSpecialXyRequest chromaticity{hostile.Token(), hostile.Number(), hostile.Number(),
                                         hostile.Count()};
  hue_recovered_special_session_xy_to_display_point(&chromaticity, &place.result);
}

void AskForAPath(Hostile& hostile) {
  HuePickerFrameRequest request{};
  // The remainders make small values more frequent, as 14 % 4 gives 2, so more requests get beyond
  // the range checks. -1 stays -1 and still tries a refusal.
  request.path = {hostile.Count(),     hostile.Count(),      hostile.Count() % 4,
                  hostile.Count() % 9, hostile.Number(),     hostile.Number(),
                  hostile.Count(),     hostile.Count() % 10, {}};
  hostile.Fill(request.path.points);
  request.special = hostile.Count();
  request.token = hostile.Token();
  Walled<HuePickerPathResult> path;
  hue_recovered_build_picker_path(&request.path, &path.result);
  // Gets the same path again, now together with the special flag and a token, which the call
  // before does not see.
  Walled<HuePickerFrameResult> frame;
  hue_recovered_build_picker_frame(&request, &frame.result);
}

void AskForPictures(Hostile& hostile) {
  PickerRenderRequest request{hostile.Count(),
                              hostile.Count(),
                              hostile.Count(),
                              hostile.Count(),
                              hostile.Count(),
                              hostile.Count(),
                              {},
                              {}};
  hostile.Fill(request.anchor_points);
  hostile.Fill(request.anchor_colors);
  // Holds exactly 60 by 60 pixels of 4 bytes, 14400 in all. A side of 220 would need 193600, and
  // the product of the largest counts does not even fit a signed 64-bit number, so the size must
  // be checked before anything is written.
  Walled<uint8_t[60 * 60 * 4]> picture;
  hue_recovered_render_picker_rgba(&request, picture.result, sizeof picture.result);
  const TemperatureRenderRequest temperature{hostile.Count(), hostile.Count()};
  hue_recovered_render_temperature_rgba(&temperature, picture.result, sizeof picture.result);
}

void AskForTemperatures(Hostile& hostile) {
  Walled<HueRgb> rgb;
  const HuePoint point{hostile.Number(), hostile.Number()};
  hue_recovered_temperature_kelvin_to_rgb(hostile.Number(), &rgb.result);
  hue_recovered_temperature_normalized_to_rgb(hostile.Number(), &rgb.result);
  hue_recovered_temperature_point_to_rgb(&point, hostile.Count(), &rgb.result);
  hue_recovered_temperature_kelvin_to_light_rgb(hostile.Number(), &rgb.result);
  hue_recovered_temperature_normalized_to_light_rgb(hostile.Number(), &rgb.result);
  // NaN fails both comparisons. A record that no call has written fails as well, because the fill
  // pattern read as a double is negative.
  EXPECT_GE(rgb.result.red, 0);
  EXPECT_LE(rgb.result.red, 1);
}

TEST(HostileInput, DoesNoHarm) {
  // The numbers of trials apply without VANTREL_FUZZ_SECONDS. With it, each of these cases gets
  // the full time anew, since Fuzz sets its end when it is called.
  const struct {
    const char* what;
    void (*ask)(Hostile&);
    unsigned times;
  } cases[] = {{"the standard wheel", AskTheStandardWheel, 5000},
               {"places for colours", AskForPlaces, 60},
               {"palettes", AskASession, 500},
               {"paths", AskForAPath, 5000},
               {"pictures", AskForPictures, 300},
               {"temperatures", AskForTemperatures, 2000}};
  // Has to be paired with GetCapturedStderr. A failed ASSERT in an asking function leaves just
  // that function, so the end of the test is still reached.
  testing::internal::CaptureStderr();  // Every palette tells what became of it.
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    Fuzz(c.times, [&](std::mt19937& random) {
      // Made anew for each trial, so nothing of an earlier one is needed to repeat it.
      Hostile hostile(random);
      c.ask(hostile);
    });
  }
  testing::internal::GetCapturedStderr();
}

TEST(HostileInput, NothingIsAnAnswerToo) {
  // A valid point, so that the missing output is the reason for the refusal.
  HuePoint point{};
  // One of the lambdas captures the point and cannot become a plain function pointer, hence
  // std::function. Where a call takes a number or a name, a usable one is given, so the null
  // pointers alone account for the result.
  const std::function<int32_t()> calls[] = {
      [] { return hue_recovered_picker_display_point_to_rgb(nullptr, nullptr); },
      [] { return hue_recovered_picker_display_point_to_xy(nullptr, nullptr); },
      [] { return hue_recovered_picker_display_rgb_to_point(nullptr, nullptr); },
      [] { return hue_recovered_picker_xy_to_display_point(nullptr, nullptr); },
      [] { return hue_recovered_standard_wheel_get_descriptor(nullptr); },
      [] { return hue_recovered_picker_standard_scene_inverse(nullptr, nullptr); },
      [] { return hue_recovered_picker_discrete_colors_to_points(nullptr, nullptr); },
      [] { return hue_recovered_special_session_upsert(nullptr); },
      [] { return hue_recovered_special_session_get_descriptor(nullptr, nullptr); },
      [] { return hue_recovered_special_session_display_point_to_rgb(nullptr, nullptr); },
      [] { return hue_recovered_special_session_display_point_to_xy(nullptr, nullptr); },
      [] { return hue_recovered_special_session_display_rgb_to_point("a", nullptr, nullptr); },
      [] { return hue_recovered_special_session_xy_to_display_point(nullptr, nullptr); },
      [] { return hue_recovered_build_picker_path(nullptr, nullptr); },
      [] { return hue_recovered_build_picker_frame(nullptr, nullptr); },
      [] { return hue_recovered_render_picker_rgba(nullptr, nullptr, 0); },
      [] { return hue_recovered_render_temperature_rgba(nullptr, nullptr, 0); },
      [] { return hue_recovered_generate_palette_png_file(nullptr, "a", nullptr, 9); },
      [] {
        // The last null pointer comes with a length of 9, which must not lead to a write through
        // it.
        return hue_recovered_generate_special_session_palette_png_file(4, 0, nullptr, "a", nullptr,
                                                                       9);
      },
      [] { return hue_recovered_temperature_kelvin_to_rgb(4000, nullptr); },
      [] { return hue_recovered_temperature_normalized_to_rgb(0, nullptr); },
      [&] { return hue_recovered_temperature_point_to_rgb(&point, 0, nullptr); },
      [] { return hue_recovered_temperature_kelvin_to_light_rgb(4000, nullptr); },
      [] { return hue_recovered_temperature_normalized_to_light_rgb(0, nullptr); },
  };
  // Every refusal has to be exactly 1, not just something other than 0. The index is printed
  // because a lambda has no name to show.
  for (size_t i = 0; i < std::size(calls); ++i) EXPECT_EQ(calls[i](), 1) << "call " << i;
}

}  // namespace
