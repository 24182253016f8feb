/*
 * Checks where animations leave a node and what the theme's colour look-ups return. The animation
 * tests start a movement on the fixture's card, step its player through a stretch of game time,
 * and then compare position, turn or the active flag. The colour test needs no scene.
 */
#include "ui/theme_colors.h"
#include "ui_fixture.h"

namespace velmora {
namespace {

struct Animations : UiTest {
  Node& card = scene.add("Card");
};

TEST_F(Animations, ACardFliesInAndOutAndInAgain) {
  // The second round starts from the card as hidden, off to the side and turned by 10, so showing
  // it has to undo both.
  for (int i = 0; i < 2; ++i) {
    UiAnimations::ShowQuestion(card);
    player.step(0.6);
    EXPECT_EQ(card.position(), (Vec2{0, -465}));
    EXPECT_EQ(card.turn(), 0);
    UiAnimations::HideQuestion(card);
    player.step(0.6);
    EXPECT_EQ(card.position(), (Vec2{1385, -465}));
    EXPECT_EQ(card.turn(), 10);
    EXPECT_TRUE(card.active());
  }
}

TEST_F(Animations, AClosedPopupStaysClosedThoughItsEndOpensIt) {
  UiAnimations::OpenPopup(card);
  // Stops in the middle of the opening, so that closing has to take over from a scale that is
  // still moving.
  player.step(0.05);
  EXPECT_TRUE(UiAnimations::IsPopupScaling());
  UiAnimations::ClosePopup(card, {&card, [](Node& closed) { closed.setActive(true); }});
  player.step(0.2);
  EXPECT_FALSE(UiAnimations::IsPopupScaling());
  EXPECT_FALSE(card.active());
}

TEST_F(Animations, APreviewJumpsUpAndDropsOffTheScreen) {
  float highest = 0;
  UiAnimations::ClosePopupYoyoAnimation(card, -1);
  // Goes frame by frame, as one long step would miss the peak.
  for (int i = 0; i < 30; ++i) {
    player.step();
    highest = std::max(highest, card.position().y);
  }
  EXPECT_EQ(highest, 300);
  EXPECT_EQ(card.position().y, -2220);
}

TEST_F(Animations, AllCellsSlideAsideFromTheSamePlace) {
  card.setPosition({-30, 5});
  UiAnimations::SelectPlayerCell(card);
  player.step(0.6);
  EXPECT_EQ(card.position(), (Vec2{60, 5}));
  Node& other = scene.add("Other");
  UiAnimations::SelectPlayerCell(other);
  UiAnimations::UnselectPlayerCell(card);
  // The card began at x -30 and the other at 0, yet both stop at 60: the target is a fixed place,
  // not a distance. Unselecting brings back each cell's own start.
  player.step(0.6);
  EXPECT_EQ(other.position(), (Vec2{60, 0}));
  EXPECT_EQ(card.position(), (Vec2{-30, 5}));
}

TEST(ThemeColors, UnknownShadesFallBack) {
  for (int shade : {-1, 0, 11}) {
    EXPECT_EQ(ThemeColors::GetOrange(shade), Color::fromBytes(1, 0, 1));
    EXPECT_EQ(ThemeColors::GetBlue(shade), Color::fromBytes(0, 0, 255));
    EXPECT_EQ(ThemeColors::GetGreen(shade), Color::fromBytes(0, 170, 255));
  }
  EXPECT_EQ(ThemeColors::GetOrange(9).a.byte(), 190);
  EXPECT_EQ(ThemeColors::GetBlue(10), Color::fromBytes(140, 190, 218));
  EXPECT_EQ(ThemeColors::CategoryPalettes[12][2], Color::fromBytes(0, 153, 51, 0));
}

}  // namespace
}  // namespace velmora
