/*
 * Draws into windows in memory and compares single pixels or whole captures with values worked out
 * by hand. The tests cover slicing, partial fills, clips, alpha, transforms, rounding at odd
 * window sizes and pictures that can't be read. Those built on DrawingTest share its window and
 * painter; the others open windows of their own scale. A new beginFrame() starts from black, which
 * is why loops call it before each case.
 */
#include "engine/drawing/painter.h"

#include <cmath>
#include <random>

#include "drawing_fixture.h"
#include "engine/resources.h"

namespace velmora {
namespace {

// kWhite relies on a default Color being opaque white.
const Color kWhite, kRed{1, 0, 0, 1};

}  // namespace

TEST_F(DrawingTest, NineSliceKeepsItsBordersAndStretchesTheRest) {
  const TextureRef frame = pictureOf({"rgr", "gbg", "rgr"});
  // The borders are one pixel each, so the corners stay single pixels while the edges stretch to
  // 298 or 198 and the blue middle to 298 by 198. The rectangle covers 100 to 399 across and 100
  // to 299 down; 99 and 400 lie just outside.
  painter.picture(frame, {100, 100, 300, 200}, {}, {1, 1, 1, 1});
  for (const auto& [x, y, color] : std::vector<std::tuple<int, int, std::string>>{{99, 100, "#000000"},
                                                                                  {100, 100, "#ff0000"},
                                                                                  {101, 100, "#00ff00"},
                                                                                  {398, 299, "#00ff00"},
                                                                                  {399, 299, "#ff0000"},
                                                                                  {100, 101, "#00ff00"},
                                                                                  {101, 101, "#0000ff"},
                                                                                  {398, 298, "#0000ff"},
                                                                                  {400, 299, "#000000"}})
    EXPECT_EQ(at(x, y), color) << x << " " << y;
}

TEST_F(DrawingTest, FillShowsThePartItShould) {
  struct Case {
    Fill fill;
    std::vector<Vec2> seen, hidden;  // as shares of the picture
  };
  using Kind = Fill::Kind;
  using Side = Fill::Side;
  // The linear cases look just before and just behind the edge, such as 0.28 and 0.32 for a fill
  // of 0.3. An amount of 7 counts as full. Radial fills start at the middle of their side and run
  // clockwise unless told false: a quarter from the top is the upper right, and three quarters
  // from the left leave out the lower left.
  const Case cases[] = {
      {{Kind::Linear, Side::Left, 0.3f}, {{0.28f, 0.5f}}, {{0.32f, 0.5f}}},
      {{Kind::Linear, Side::Right, 0.3f}, {{0.72f, 0.5f}}, {{0.68f, 0.5f}}},
      {{Kind::Linear, Side::Top, 0.3f}, {{0.5f, 0.28f}}, {{0.5f, 0.32f}}},
      {{Kind::Linear, Side::Bottom, 0.3f}, {{0.5f, 0.72f}}, {{0.5f, 0.68f}}},
      {{Kind::Linear, Side::Left, 0}, {}, {{0, 0}}},
      {{Kind::Linear, Side::Left, 7}, {{0, 0}, {0.99f, 0.99f}}, {}},
      {{Kind::Radial, Side::Top, 0.25f}, {{0.75f, 0.25f}}, {{0.25f, 0.25f}, {0.75f, 0.75f}, {0.25f, 0.75f}}},
      {{Kind::Radial, Side::Top, 0.25f, false}, {{0.25f, 0.25f}}, {{0.75f, 0.25f}, {0.25f, 0.75f}}},
      {{Kind::Radial, Side::Left, 0.75f}, {{0.25f, 0.25f}, {0.75f, 0.25f}, {0.75f, 0.75f}}, {{0.25f, 0.75f}}},
      {{Kind::Radial, Side::Bottom, 1}, {{0.1f, 0.1f}, {0.9f, 0.9f}}, {}},
  };
  const TextureRef white = pictureOf({"ww", "ww"});
  for (const Case& one : cases) {
    window->beginFrame().picture(white, {200, 200, 100, 100}, kRed, {}, one.fill);
    // A share of 0.75 becomes pixel 200 + 75 = 275.
    const auto look = [&](Vec2 share) {
      return at(200 + static_cast<int>(share.x * 100), 200 + static_cast<int>(share.y * 100));
    };
    const auto number = &one - cases;
    for (const Vec2& share : one.seen)
      EXPECT_EQ(look(share), "#ff0000") << number << ": " << share.x << " " << share.y;
    for (const Vec2& share : one.hidden)
      EXPECT_EQ(look(share), "#000000") << number << ": " << share.x << " " << share.y;
  }
}

TEST_F(DrawingTest, AnAlmostEmptyPictureKeepsItsPlace) {
  using Kind = Fill::Kind;
  using Side = Fill::Side;
  // The only visible dot is in column 6 of row 1, counted from 0, so it is drawn at 106, 101. The
  // empty pixels around it still count for its place and for the fill: the right half holds the
  // dot, the left half doesn't.
  const TextureRef dots = Textures::decode(
      "/* XPM */ static char* dots[] = {\"8 8 2 1\", \". c None\", \"w c "
      "#FFFFFF\",\n\"........\",\n\"......w.\",\n"
      "\"........\",\n\"........\",\n\"........\",\n\"........\",\n\"........\",\n\"........\"};\n");
  ASSERT_TRUE(dots);
  const auto seen = [&](const Fill& fill) {
    window->beginFrame().picture(dots, {100, 100, 8, 8}, kRed, {}, fill);
    EXPECT_EQ(at(101, 106), "#000000");
    return at(106, 101) == "#ff0000";
  };
  EXPECT_TRUE(seen({}));
  EXPECT_TRUE(seen({Kind::Linear, Side::Right, 0.5f}));
  EXPECT_FALSE(seen({Kind::Linear, Side::Left, 0.5f}));
  EXPECT_TRUE(seen({Kind::Radial, Side::Top, 0.25f}));
  EXPECT_FALSE(seen({Kind::Radial, Side::Left, 0.25f}));

  Painter& turned = window->beginFrame();
  // Half a turn about the corner at 108, 108 takes the dot from column 6, row 1 to column 1, row
  // 6.
  turned.setTransform(Transform2D::translation(108, 108) * Transform2D::rotation(180));
  turned.picture(dots, {0, 0, 8, 8}, kRed);
  EXPECT_EQ(at(101, 106), "#ff0000");
}

TEST_F(DrawingTest, ClipsNarrowEachOtherAndAlphasMultiply) {
  painter.pushClip({0, 0, 100, 100});
  painter.pushClip({50, 50, 100, 100});
  EXPECT_TRUE(painter.visible({90, 90, 50, 50}));
  // This rectangle ends at 50, where the common clip of 50 to 100 begins. Touching edges are not
  // an overlap.
  EXPECT_FALSE(painter.visible({0, 0, 50, 50}));
  painter.rectangle({0, 0, 1080, 1920}, kWhite);
  painter.popClip();
  painter.popClip();
  painter.pushAlpha(0.5f);
  painter.pushAlpha(0.5f);
  painter.rectangle({200, 0, 100, 100}, kWhite);
  painter.popAlpha();
  painter.rectangle({300, 0, 100, 100}, kWhite);
  painter.popAlpha();
  EXPECT_EQ(at(49, 50), "#000000");
  EXPECT_EQ(at(50, 50), "#ffffff");
  EXPECT_EQ(at(99, 99), "#ffffff");
  EXPECT_EQ(at(100, 99), "#000000");
  // Two alphas of 0.5 leave 0.25 of white, 63.75 or 40 in hex after rounding. After one pop it is
  // 127.5, rounded to 80 in hex.
  EXPECT_EQ(at(250, 50), "#404040");
  EXPECT_EQ(at(350, 50), "#808080");
}

TEST_F(DrawingTest, ScaledAndTurnedPicturesLieWhereTheTransformPutsThem) {
  const TextureRef halves = pictureOf({"rb"});
  const Transform2D middle = Transform2D::translation(500, 500);
  for (const int scale : {1, 2}) {
    Painter& again = window->beginFrame();
    const auto factor = static_cast<float>(scale);
    again.setTransform(middle * Transform2D::rotation(90) * Transform2D::scaling(factor, factor));
    again.picture(halves, {-50, -50, 100, 100});
    // The turn brings the picture's left half to the top. Its half height is 50 times the scale,
    // so 45 lies inside and 55 outside at both sizes.
    EXPECT_EQ(at(500, 500 - 45 * scale), "#ff0000");
    EXPECT_EQ(at(500, 500 + 45 * scale), "#0000ff");
    EXPECT_EQ(at(500, 500 - 55 * scale), "#000000");
  }
  Painter& flat = window->beginFrame();
  // A width of zero squeezes the picture to a line and leaves a transform that can't be inverted;
  // nothing is to be drawn.
  flat.setTransform(middle * Transform2D::scaling(0, 1));
  flat.picture(halves, {-50, -50, 100, 100});
  EXPECT_EQ(at(500, 500), "#000000");
}

// Tweens pass through sizes next to nothing and places far outside: nothing may be read or written beyond a
// picture.
TEST(Painter, DrawsSafelyWhateverTheTransform) {
  const auto window = Window::offScreen(0.2f);
  Painter& painter = window->beginFrame();
  const TextureRef card = Textures::find("ui/card");
  const TextLayout words("مرحبا", {60}, {300, 100});
  // The fixed seed makes a failing run repeat with the same build.
  std::mt19937 random(7);
  const auto any = [&](float low, float high) { return std::uniform_real_distribution(low, high)(random); };
  for (int i = 0; i < 3000; ++i) {
    // The exponent spreads the scales evenly over the magnitudes, from about 0.0025 to 20. The
    // sizes below may be negative or too small for the slice borders.
    const float scale = std::exp(any(-6, 3));
    painter.setTransform(Transform2D::translation(any(-3000, 3000), any(-3000, 4000)) *
                         Transform2D::rotation(i % 2 ? any(0, 360) : 45.0f * i) *
                         Transform2D::scaling(scale, scale));
    painter.picture(card, {any(-900, 900), any(-900, 900), any(-20, 300), any(-20, 300)}, {},
                    {50, 44, 50, 56});
    painter.text(words, {any(-900, 900), any(-900, 900)}, {});
  }
  painter.setTransform({});
  painter.rectangle({0, 0, 1080, 1920}, kRed);
  // The last rectangle must still cover the window, so the painter has to work as usual after all
  // those frames' worth of odd calls.
  EXPECT_EQ(window->capture().rgb[0], 255);
}

// At odd window sizes too: a gap would show as a dark line, an overlap as a light one.
TEST(Painter, NeighboursTouchWithoutGapOrOverlap) {
  for (const float scale : {1.0f, 0.5f, 0.527f}) {
    const auto window = Window::offScreen(scale);
    Painter& painter = window->beginFrame();
    // 40 rows of 48 fill the height of 1920. Half-transparent white shows faults both ways: one
    // layer gives 128, two would give about 191 and a gap less than 128. At 0.527 a row is 25.296
    // pixels high, so its edges fall inside pixels.
    for (int row = 0; row < 40; ++row) painter.rectangle({0, row * 48.0f, 1080, 48}, Color{1, 1, 1, 0.5f});
    const Window::Capture screen = window->capture();
    for (int y = 0; y < screen.height; ++y)
      ASSERT_EQ(screen.rgb[static_cast<size_t>(y) * screen.width * 3], 128) << "row " << y << " at " << scale;
  }
}

TEST(Painter, ThinLinesAreSeenWhereverTheyLie) {
  const auto window = Window::offScreen(0.445f);
  Painter& painter = window->beginFrame();
  // A line is 1.5 * 0.445 = 0.67 pixels high and must light exactly one row in full. The lines lie
  // about 21 pixels apart, so no two share a row and 40 means none is lost or doubled.
  for (int row = 0; row < 40; ++row) painter.rectangle({0, row * 47.3f, 1080, 1.5f}, kWhite);
  const Window::Capture screen = window->capture();
  int lit = 0;
  for (int y = 0; y < screen.height; ++y) lit += screen.rgb[static_cast<size_t>(y) * screen.width * 3] == 255;
  EXPECT_EQ(lit, 40);
}

TEST(Painter, WhatScrollsKeepsItsShape) {
  const auto window = Window::offScreen(0.375f);
  for (int step = 0; step < 30; ++step) {
    Painter& painter = window->beginFrame();
    // Each step moves 7.3 * 0.375 = 2.74 pixels. Without onPixel() the 4.5 pixels could cover now
    // four rows, now five. The count is three channels times 1080 * 0.375 = 405 columns times five
    // rows.
    painter.setTransform(painter.onPixel(Transform2D::translation(0, 500 + step * 7.3f), {}));
    painter.rectangle({0, 0, 1080, 12}, kWhite);  // 4.5 pixels high
    EXPECT_EQ(std::ranges::count(window->capture().rgb, 255), 3 * 405 * 5) << step;
  }
}

TEST_F(DrawingTest, ADamagedPictureIsALineInTheLogAndAGap) {
  const TextureRef whole = Textures::find("IMAGES/Currency/bankcoin.png");
  ASSERT_TRUE(whole);
  EXPECT_TRUE(log.empty());
  const std::string file = *Resources::read(Resources::Kind::Picture, "Images/currency/bankCoin");
  for (const std::string& damaged :
       {std::string(), std::string("no picture"), file.substr(0, file.size() / 2)}) {
    EXPECT_FALSE(Textures::decode(damaged));
    EXPECT_EQ(log.size(), 1u);
    log.clear();
  }
  for (const char* missing : {"Images/nothing", "../README", "/etc/hostname", ""})
    EXPECT_FALSE(Textures::find(missing));
  painter.picture(nullptr, {0, 0, 100, 100});
  // Its pixels are read when it is first drawn.
  const auto half = std::make_shared<Texture>(file.substr(0, file.size() / 2), 64, 64);
  for (int frames = 0; frames < 3; ++frames) painter.picture(half, {0, 0, 100, 100});
  EXPECT_EQ(at(50, 50), "#000000");
  // The one line comes from the half picture, though it was drawn three times. The names not found
  // and the null picture add none.
  EXPECT_EQ(log.size(), 1u);
}

}  // namespace velmora
