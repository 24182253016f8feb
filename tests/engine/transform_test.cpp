/*
 * Checks by small worked numbers how maps combine and invert, and which values and texts a colour
 * accepts.
 */
#include "engine/drawing/transform.h"

#include <gtest/gtest.h>

#include "engine/drawing/color.h"

namespace velmora {

TEST(Transform2D, AppliesTheInnerMapFirstAndFindsItsWayBack) {
  const Transform2D card =
      Transform2D::translation(100, 50) * Transform2D::rotation(90) * Transform2D::scaling(2, 1);
  // (10, 0) is scaled to (20, 0), turned to (0, 20) and moved to (100, 70).
  const Vec2 there = card.apply({10, 0});
  EXPECT_NEAR(there.x, 100, 1e-4);
  EXPECT_NEAR(there.y, 70, 1e-4);
  const Vec2 back = card.inverse().apply(there);
  EXPECT_NEAR(back.x, 10, 1e-4);
  EXPECT_NEAR(back.y, 0, 1e-4);
  // Scaling by 0 can't be undone, so the identity comes back instead.
  EXPECT_EQ(Transform2D::scaling(0, 1).inverse(), Transform2D());
}

TEST(Color, SaturatesWhatIsWrittenAndReadsOnlyWholeHexTexts) {
  Color color = Color::fromBytes(255, 128, 0);
  color.a = 255;
  color.r = -3;
  EXPECT_EQ(color.a, 1.0f);
  EXPECT_EQ(color.r, 0.0f);
  EXPECT_EQ(color.g.byte(), 128);
  EXPECT_EQ(Color::parse("#ff8000"), Color::fromBytes(255, 128, 0));
  EXPECT_EQ(Color::parse("#FF800080"), Color::fromBytes(255, 128, 0, 128));
  // Needs '#' and exactly six or eight hex digits; nine are refused too.
  for (const char* wrong : {"", "#", "ff8000", "#ff80", "#ff800g", "#ff8000800"})
    EXPECT_FALSE(Color::parse(wrong)) << wrong;
}

}  // namespace velmora
