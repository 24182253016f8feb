/*
 * Runs the UI's movements on a bare card and checks where it ends, how long that takes and whether
 * the callback at the end is called. Time passes only through player.step, so a test can stop in
 * the middle of a movement, start another or kill what is running. The last tests leave movement
 * aside and check the theme's colours.
 */
#include "support/ui_fixture.h"
#include "ui/animation_lib.h"
#include "ui/theme_colors.h"

namespace velmora {
namespace {

struct Animations : UiTest {
  Node& card = scene.add("Card");
};

TEST_F(Animations, ACardFliesInAndOutAndInAgain) {
  // The second round starts where the first has left the card, off to the right and turned by 10,
  // and has to end exactly as the first did.
  for (int i = 0; i < 2; ++i) {
    UiAnimations::ShowQuestion(card);
    player.step(0.6);
    EXPECT_EQ(card.position(), (Vec2{0, -465}));
    EXPECT_EQ(card.turn(), 0);
    UiAnimations::HideQuestion(card);
    player.step(0.6);
    EXPECT_EQ(card.position(), (Vec2{1385, -465}));
    EXPECT_EQ(card.turn(), 10);
    // Hiding moves the card away but does not switch it off.
    EXPECT_TRUE(card.active());
  }
}

TEST_F(Animations, TheNextQuestionComesThoughAnotherPageStopsAllElse) {
  UiAnimations::HideQuestion(card, {&card, [](Node& gone) { UiAnimations::ShowQuestion(gone); }});
  player.step(0.1);
  // Stops everything while the card is still leaving. The callback must not be lost with it, or
  // the next question would never appear.
  UiAnimations::KillAllTweens();
  player.step(0.6);
  EXPECT_EQ(card.position(), (Vec2{0, -465}));
}

TEST_F(Animations, AClosedPopupStaysClosedThoughItsEndOpensIt) {
  UiAnimations::OpenPopup(card);
  // Too short for the opening to finish, so closing has to take over from a movement that is still
  // running.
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
  // The height is read after every step, so an exact 300 also means that one of the steps falls on
  // the top of the jump.
  for (int i = 0; i < 30; ++i) {
    player.step();
    highest = std::max(highest, card.position().y);
  }
  EXPECT_EQ(highest, 300);
  EXPECT_EQ(card.position().y, -2220);
}

// Each takes its time, ends at its place and says so once.
TEST_F(Animations, ArriveInTime) {
  auto& image = card.add<Image>();
  auto& group = card.add<FadeGroup>();
  // Each row has the movement's length, a way to start it and a test of where it should end. The
  // rows share one card, so each begins in the state that the one before has left.
  const struct {
    const char* name;
    float seconds;
    std::function<void(Action)> play;
    std::function<bool()> there;
  } movements[] = {
      {"BeatUI", 1.2f, [&](Action done) { UiAnimations::BeatUI(card, done); },
       [&] {
         return card.scale() == Vec2{1, 1};
       }},
      {"FadeIn", 0.3f, [&](Action done) { UiAnimations::FadeIn(image, done); },
       [&] { return image.alpha() == 1; }},
      {"FadeOut", 0.3f, [&](Action done) { UiAnimations::FadeOut(image, done); },
       [&] { return image.alpha() == 0; }},
      {"ScaleUpAndFadeAway", 0.8f,
       [&](Action done) { UiAnimations::ScaleUpAndFadeAway(card, group, done, 0.5f, 2.5f); },
       [&] {
         return card.scale() == Vec2{2.5f, 2.5f} && group.alpha() == 0;
       }},
      {"AnimatePopupClosing", 0.1f, [&](Action done) { AnimationLib::AnimatePopupClosing(card, done); },
       [&] { return card.position().y == -2100; }},
      {"AnimatePopupOpening", 0.4f, [&](Action done) { AnimationLib::AnimatePopupOpening(card, done, 0.4f); },
       [&] {
         return card.scale() == Vec2{1, 1};
       }},
      {"AnimatePopupScalingDown", 0.1f,
       [&](Action done) { AnimationLib::AnimatePopupScalingDown(card, done); },
       [&] {
         return card.scale() == Vec2{0.1f, 0.1f};
       }},
      {"AnimateYPosition", 0.5f,
       [&](Action done) { AnimationLib::AnimateYPosition(card, 40, 0.5f, done, true); },
       [&] { return card.position().y == 40 && !card.active(); }},
  };
  for (const auto& each : movements) {
    // Shared with the callback, so that a call coming late would still find the counter alive.
    auto ends = std::make_shared<int>(0);
    each.play([ends] { ++*ends; });
    // Looks 0.06 seconds before and after the end. BeatUI with its 1.2 seconds must be silent at
    // 1.14 and have called back exactly once at 1.26.
    player.step(each.seconds - 0.06f);
    EXPECT_EQ(*ends, 0) << each.name;
    player.step(0.12f);
    EXPECT_TRUE(each.there()) << each.name;
    EXPECT_EQ(*ends, 1) << each.name;
  }
  image.setFill(0);
  UiAnimations::AnimateFillAmount(image, 0.7f);
  player.step(0.5f);
  EXPECT_EQ(image.fill(), 0.7f);
}

TEST_F(Animations, AllCellsSlideAsideFromTheSamePlace) {
  // Selected cells end at x 60 wherever they started, this one from -30 and the other from 0; y is
  // left alone.
  card.setPosition({-30, 5});
  UiAnimations::SelectPlayerCell(card);
  player.step(0.6);
  EXPECT_EQ(card.position(), (Vec2{60, 5}));
  Node& other = scene.add("Other");
  UiAnimations::SelectPlayerCell(other);
  UiAnimations::UnselectPlayerCell(card);
  player.step(0.6);
  EXPECT_EQ(other.position(), (Vec2{60, 0}));
  EXPECT_EQ(card.position(), (Vec2{-30, 5}));
}

TEST(ThemeColors, UnknownShadesFallBack) {
  // A negative shade and the nearest ones outside the range: 0 and 11 fall back, while 10 is still
  // a colour of its own. The three colours have different fallbacks.
  for (int shade : {-1, 0, 11}) {
    EXPECT_EQ(ThemeColors::GetOrange(shade), Color::fromBytes(1, 0, 1));
    EXPECT_EQ(ThemeColors::GetBlue(shade), Color::fromBytes(0, 0, 255));
    EXPECT_EQ(ThemeColors::GetGreen(shade), Color::fromBytes(0, 170, 255));
  }
  EXPECT_EQ(ThemeColors::GetOrange(9).a.byte(), 190);
  EXPECT_EQ(ThemeColors::GetBlue(10), Color::fromBytes(140, 190, 218));
  EXPECT_EQ(ThemeColors::CategoryPalettes[12][2], Color::fromBytes(0, 153, 51, 0));
}

// The contrast that large letters need.
TEST(ThemeColors, NamesOnCategoryColoursCanBeRead) {
  const auto light = [](Color color) {
    // Undoes the sRGB curve, since brightness can be added up only in linear light. The weights
    // are those of red, green and blue in relative luminance, and the 0.05 belongs to the contrast
    // formula: white on black gives 1.05 / 0.05 = 21.
    const auto linear = [](float c) {
      return c <= 0.04045f ? c / 12.92f : std::pow((c + 0.055f) / 1.055f, 2.4f);
    };
    return 0.05f + 0.2126f * linear(color.r) + 0.7152f * linear(color.g) + 0.0722f * linear(color.b);
  };
  for (const auto& palette : ThemeColors::CategoryPalettes)
    for (Color ground : palette) {
      const float one = light(ground), other = light(ThemeColors::TextOn(ground));
      // Dividing the lighter by the darker makes the order of text and ground irrelevant. The plus
      // signs turn bytes into numbers for the message.
      EXPECT_GE(std::max(one, other) / std::min(one, other), 3)
          << +ground.r.byte() << " " << +ground.g.byte();
    }
  EXPECT_EQ(ThemeColors::TextOn(ThemeColors::GetBlue(9)), Color());
}

}  // namespace
}  // namespace velmora
