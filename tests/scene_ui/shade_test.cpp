#include "shade.h"

#include <gmock/gmock.h>

TEST(Shade, IsDarkestBelowAndOnDimCards) {
  const struct {
    const char* what;
    ShadeVariant variant;
    double level, position, alpha;
  } cases[] = {
      {"the top is free", ShadeVariant::Card, 0, 0, 0},
      {"the foot of a dark card", ShadeVariant::Card, 0, 1, 0.85},
      {"the foot of a bright card", ShadeVariant::Card, 1, 1, 0.35},
      {"the foot of a dark header", ShadeVariant::Header, 0, 1, 0.45},
      {"beyond all ends", ShadeVariant::Header, 7, 7, 0.35},
  };
  for (const auto& c : cases) {
    EXPECT_NEAR(shadeOverlayAlpha(c.variant, c.level, c.position), c.alpha, 1e-6) << c.what;
  }
}

TEST(Foreground, CanBeReadOnItsColors) {
  const QColor paleYellow(255, 250, 200);
  const QColor white = Qt::white;
  const QColor ink(10, 13, 16);
  EXPECT_EQ(foregroundColorOverColors({paleYellow}, true), ink);
  EXPECT_EQ(foregroundColorOverColors({paleYellow}, false), white) << "off";
  EXPECT_EQ(foregroundColorOverColors({QColor(0, 0, 255)}, true), white);
  EXPECT_EQ(foregroundColorOverColors({}, true), white);
}
