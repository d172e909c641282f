/*
 * Checks the colours and movement behind the cards by plain numbers, without drawing: the order of
 * a style's colours, the contrast of text, the paths of blobs and orbs, the levels of the aurora,
 * the tints of the atmosphere and the clock for previews. Times are passed in as values, so no
 * test has to wait but the clock's, which runs an event loop. colorsOf makes the test colours from
 * letters.
 */
#include "card_colors.h"

#include <gmock/gmock.h>

#include <QTest>

#include "aurora.h"
#include "backdrops.h"
#include "color_maths.h"
#include "preview_clock.h"

using testing::DoubleNear;
using testing::ElementsAre;
using testing::SizeIs;

namespace {

const QRectF card(0, 0, 100, 160);

// A letter for each colour, f for the one that stands in.
QList<QColor> colorsOf(const char* letters) {
  QList<QColor> colors;
  // The letter's code becomes the red part, so a is red 97 and lists differ when their order does.
  for (const char* letter = letters; *letter; ++letter) colors.append(QColor(*letter, 0, 0));
  return colors;
}

double distance(QPointF one, QPointF other) {
  return std::hypot(one.x() - other.x(), one.y() - other.y());
}

}  // namespace

TEST(CardColors, ComeInTheOrderThatTheirStyleNeeds) {
  using enum CardAnimationStyle;
  // Scrolling repeats the first colour at the end, so that the loop closes without a seam.
  // Dynamics takes four or more in the order first, fourth, third, second, then the fifth, and
  // drops the sixth. A single colour is doubled.
  const struct {
    CardAnimationStyle style;
    const char *colors, *shown;
  } cases[] = {{Linear, "", "ff"},
               {Linear, "a", "aa"},
               {Linear, "abc", "abc"},
               {Scrolling, "a", "aa"},
               {Scrolling, "abc", "abca"},
               {Dynamics, "", "ff"},
               {Dynamics, "abc", "abc"},
               {Dynamics, "abcd", "adcb"},
               {Dynamics, "abcdeg", "adcbe"},
               {ScatteredWithOrbs, "a", "aa"}};
  for (const auto& c : cases) {
    EXPECT_EQ(cardColorsForStyle(colorsOf(c.colors), colorsOf("f")[0], c.style), colorsOf(c.shown))
        << c.colors << " in style " << int(c.style);
  }
}

TEST(CardColors, LetNamesBeRead) {
  // Relative luminance plus 0.05, so dividing two of them gives the contrast ratio.
  const auto light = [](const Tone& tone) {
    return 0.2126 * srgbToLinear(tone.x()) + 0.7152 * srgbToLinear(tone.y()) +
           0.0722 * srgbToLinear(tone.z()) + 0.05;
  };
  constexpr double enough = 4.5;
  const Tone ink = toneOf(QColor(10, 13, 16));
  for (int j = 0; j < 9 * 9 * 9; ++j) {
    // Counts through nine steps for each channel: j = 100 gives 1/8, 2/8 and 1/8. readable is
    // asked for 4.7, a little above the limit checked.
    const Tone color(float(j % 9) / 8, float(j / 9 % 9) / 8, float(j / 81) / 8, 1);
    const Tone deep = readable(color, 0, 4.7, false), pale = readable(color, 0, 4.7, true);
    EXPECT_GT(light(toneOf(Qt::white)) / light(deep), enough) << j;
    EXPECT_GT(light(pale) / light(over(ink, pale)), enough) << j;
  }
}

TEST(AmbientBlobs, CircleInHalfAMinuteAndBreatheInNineSeconds) {
  using Time = AmbientBlobs::Milliseconds;
  const auto at = [](double seconds) {
    return AmbientBlobs(colorsOf("abc"), card, Time(1000 * seconds), Time(12000));
  };
  EXPECT_DOUBLE_EQ(at(0).first().radius, 200);
  EXPECT_DOUBLE_EQ(at(4.5).first().radius, 300);
  EXPECT_DOUBLE_EQ(at(9).first().radius, 200);
  // The card's middle is (50, 80) and y grows downwards, so the first blob moves clockwise at a
  // distance of 50.
  EXPECT_NEAR(distance(at(0).first().centre, {100, 80}), 0, 1e-9) << "to the right";
  EXPECT_NEAR(distance(at(9).first().centre, {50, 130}), 0, 1e-9) << "a quarter of the way, below";
  EXPECT_NEAR(distance(at(9).second().centre, {50, 30}), 0, 1e-9) << "on the other side";
}

TEST(ScatteredOrbs, LieAboveAndBelowTheMiddle) {
  const QRectF wide(0, 0, 300, 100);
  EXPECT_THAT(ScatteredOrbs(colorsOf("a"), Qt::black, wide).orbs(), SizeIs(0));
  EXPECT_THAT(ScatteredOrbs(colorsOf("ab"), Qt::black, wide).orbs(), SizeIs(1));
  const ScatteredOrbs orbs(colorsOf("abcde"), Qt::black, wide);
  ASSERT_THAT(orbs.orbs(), SizeIs(2));
  EXPECT_NEAR(distance(orbs.orbs()[0].centre, wide.center()), 50, 1e-9);
  EXPECT_GT(orbs.orbs()[0].centre.x(), 150);
  EXPECT_LT(orbs.orbs()[0].centre.y(), 50);
  EXPECT_DOUBLE_EQ(orbs.orbs()[0].radius, 300 / 1.3);
}

TEST(Aurora, RisesFasterThanItFalls) {
  AuroraDrive drive;
  // 0.3 s counts as 0.05 s. Within that a level nears 1 at a rate of 32 a second, since 32 * 0.05
  // = 1.6, and the beat at 48. Falling uses 14.
  drive.advance(0.3, {1, 1, 1, 1, 1, 1}, colorsOf("ab"));
  EXPECT_DOUBLE_EQ(drive.seconds, 0.05) << "a long frame makes no jump";
  EXPECT_NEAR(drive.levels[0], 1 - std::exp(-1.6), 1e-9);
  EXPECT_NEAR(drive.levels[4], 1 - std::exp(-2.4), 1e-9) << "the beat";
  const double before = drive.levels[0];
  // Empty levels are zeros, so the level falls from about 0.80 to 0.40.
  drive.advance(0.05, {}, colorsOf("ab"));
  EXPECT_NEAR(drive.levels[0], before * std::exp(-0.7), 1e-9);
  EXPECT_THAT(drive.colors, SizeIs(4));
}

TEST(Atmosphere, IsTintedByItsColors) {
  const auto opacities = [](const QList<QColor>& colors, double intensity) {
    std::vector<double> result;
    for (const QColor& color : atmosphereTintColors(colors, intensity)) {
      result.push_back(color.alphaF());
    }
    return result;
  };
  const auto near = [](double value) { return DoubleNear(value, 1e-3); };
  EXPECT_THAT(opacities(colorsOf("a"), 0.5),
              ElementsAre(near(0.5), near(0.315), near(0.18), near(0.5)));
  // Without colours the usual opacity, 59 / 255, belongs to the intensity 0.22; half of that
  // intensity halves each opacity.
  const double usual = 0x3B / 255.0;
  EXPECT_THAT(opacities({}, 0.22), ElementsAre(near(usual), near(0.2), near(usual), near(usual)));
  EXPECT_THAT(opacities({}, 0.11),
              ElementsAre(near(usual / 2), near(0.1), near(usual / 2), near(usual / 2)));
}

TEST(PreviewClock, GoesOnFromWhereItStopped) {
  PreviewClock clock;
  int ticks = 0;
  EXPECT_FALSE(clock.isTicking()) << "nobody listens";
  Subscription listening = clock.listen([&] { ++ticks; });
  ASSERT_TRUE(QTest::qWaitFor([&] { return ticks > 2; }));
  clock.setEnabled(false);
  EXPECT_FALSE(clock.isTicking()) << "out of sight";
  clock.setEnabled(true);
  EXPECT_TRUE(clock.isTicking());
  listening.end();
  EXPECT_FALSE(clock.isTicking());

  const auto reached = clock.elapsed();
  EXPECT_GT(reached.count(), 0);
  // If the pause counted, the time would be at least 1000 ms past reached after this wait.
  QTest::qWait(1000);
  EXPECT_EQ(clock.elapsed(), reached);
  listening = clock.listen([&] { ++ticks; });
  EXPECT_TRUE(QTest::qWaitFor([&] { return clock.elapsed() > reached; }));
  EXPECT_LT(clock.elapsed().count(), reached.count() + 1000) << "the pause does not count";
}
