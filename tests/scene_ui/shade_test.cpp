/*
 * Checks shadeOverlayAlpha() at its ends: it darkens towards the foot, less so on bright cards,
 * and 7 counts as 1.
 */
#include "shade.h"

#include <gmock/gmock.h>

TEST(Shade, IsDarkestBelowAndOnDimCards) {
  const struct {
    const char* what;
    double level, position, alpha;
  } cases[] = {
      {"the top is free", 0, 0, 0},
      {"the foot of a dark card", 0, 1, 0.85},
      {"the foot of a bright card", 1, 1, 0.35},
      {"beyond all ends", 7, 7, 0.35},
  };
  for (const auto& c : cases) {
    EXPECT_NEAR(shadeOverlayAlpha(c.level, c.position), c.alpha, 1e-6) << c.what;
  }
}
