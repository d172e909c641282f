/*
 * Feeds painted frames to the detector and checks the picture area it reports, as fractions of the
 * frame. The detector remembers earlier frames, so the first test takes a new one for each case
 * and the second relies on that memory.
 */
#include "video/black_bar_detector.h"

#include <gtest/gtest.h>

#include "test_frame.h"

using hue_recovered::video::BlackBarDetector;
using hue_recovered::video::NormalizedRoi;

namespace {

// The border lies between 9 and 10: three channels at 9 still count as black, while a single one
// at 10 is picture.
constexpr TestFrame::Color kWhite{255, 255, 255}, kAlmostBlack{9, 9, 9}, kJustVisible{0, 0, 10};

// Odd, so that a row does not end where a pair of pixels does.
constexpr int kWidth = 201, kHeight = 101;

NormalizedRoi Observe(BlackBarDetector& detector, const TestFrame& frame) {
  const BgraFrame view = frame.View();
  return detector.Observe(view.pixels, view.width, view.height, view.stride);
}

}  // namespace

TEST(BlackBars, AreFoundOnEverySide) {
  const struct {
    const char* what;
    // Right and bottom are exclusive: rows 10 to 90 are given as 10 and 91.
    int left, top, right, bottom;  // Of the picture in a black frame, in pixels.
    TestFrame::Color color;
    // In the last case 51 of 101 rows are dark below the picture, but only 101 - 78 = 23 of them
    // are taken off.
    NormalizedRoi found;
  } cases[] = {
      {"no bars", 0, 0, kWidth, kHeight, kWhite, {0, 0, 1, 1}},
      {"above and below", 0, 10, kWidth, 91, kWhite, {0, 10 / 101.f, 1, 91 / 101.f}},
      {"left and right", 21, 0, 180, kHeight, kWhite, {21 / 201.f, 0, 180 / 201.f, 1}},
      {"all around", 4, 3, 200, 100, kWhite, {4 / 201.f, 3 / 101.f, 200 / 201.f, 100 / 101.f}},
      {"a black frame is a dark scene", 0, 0, 0, 0, kWhite, {0, 0, 1, 1}},
      {"compression noise is no picture", 0, 0, kWidth, kHeight, kAlmostBlack, {0, 0, 1, 1}},
      {"the faintest picture", 0, 10, kWidth, 91, kJustVisible, {0, 10 / 101.f, 1, 91 / 101.f}},
      {"a dark half is no bar", 0, 5, kWidth, 50, kWhite, {0, 5 / 101.f, 1, 78 / 101.f}},
  };
  for (const auto& c : cases) {
    TestFrame frame(kWidth, kHeight);
    frame.Fill(c.left, c.top, c.right, c.bottom, c.color);
    BlackBarDetector detector;
    const NormalizedRoi found = Observe(detector, frame);
    EXPECT_FLOAT_EQ(found.left, c.found.left) << c.what;
    EXPECT_FLOAT_EQ(found.top, c.found.top) << c.what;
    EXPECT_FLOAT_EQ(found.right, c.found.right) << c.what;
    EXPECT_FLOAT_EQ(found.bottom, c.found.bottom) << c.what;
  }
}

TEST(BlackBars, HoldStillUntilMostOfTheLastFramesAgree) {
  TestFrame wide(kWidth, kHeight);
  wide.Fill(0, 10, kWidth, 91, kWhite);
  const TestFrame full(kWidth, kHeight, kWhite);
  BlackBarDetector detector;
  for (int i = 0; i < 200; ++i) Observe(detector, wide);
  for (int i = 0; i < 99; ++i) Observe(detector, full);
  // The hundredth full frame makes it 100 against 100, and a tie keeps the old bars. The next one
  // makes it 101 against 99.
  EXPECT_FLOAT_EQ(Observe(detector, full).top, 10 / 101.f);
  EXPECT_FLOAT_EQ(Observe(detector, full).top, 0) << "only the last 200 frames count";

  const TestFrame otherSize(100, 50);
  Observe(detector, otherSize);
  // With the old frames still counted, the full picture would keep its majority here.
  EXPECT_FLOAT_EQ(Observe(detector, wide).top, 10 / 101.f) << "another size begins anew";
}
