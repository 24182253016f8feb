/*
 * Follows single record games question by question, from the first zone to the result and what can
 * be pressed there. The first test spends every hint and the second chance and keeps an exact
 * count of points, rockets, coins and hearts; the second loses without a point. Steps build on
 * each other: a score expected late is the sum of all answers before it, so adding or removing a
 * question shifts the numbers that follow.
 */
#include "features/questions/report_reasons.h"
#include "support/record_fixture.h"

using namespace velmora;

namespace {

struct RecordStory : RecordPlayer, testing::WithParamInterface<const char*> {
  RecordStory() : RecordPlayer(GetParam()) {}
  void look(const std::string& name) { picture(std::string("record/") + GetParam() + "_" + name); }
};

}  // namespace

TEST_P(RecordStory, AGameLeadsThroughThreeZonesWithAllHintsAndASecondChance) {
  const int hearts = me().hearts.amount;
  look("main");
  start();
  player.step(0.5);
  look("question");
  EXPECT_EQ(rockets(), 3);
  EXPECT_FALSE(player.sees("NavBarCanvas") || player.sees("Home"));
  answer(true);
  player.see("Go On");
  look("right");
  EXPECT_EQ(score(), 1);
  goOn();

  seeQuestion();
  // Taken anew before each paid hint, so that a lower amount can only come from that hint.
  int paid = coins();
  help("Remove Two Hint");
  look("two_removed");
  EXPECT_LT(coins(), paid);
  // right() counts from 1 and the panel from 0: answer 3 is choices.at(2). It must survive the
  // removal of two others.
  EXPECT_TRUE(game().choicePanel->choices.at(static_cast<size_t>(right() - 1))->button->interactable());
  answer(true);
  player.see("Go On");
  player.step(0.3);
  look("phrase");
  goOn();

  seeQuestion();
  help("Popular Answers Hint");
  look("popular");
  answerRight(1);

  seeQuestion();
  help("Answer Twice Hint");
  choose(wrong());
  // The timer starting again is the sign that the wrong answer has been taken and another is
  // accepted; choosing sooner could come too early.
  player.stepUntil([this] { return game().choicePanel->timer->isTimerBegan(); }, "the second try");
  look("second_try");
  EXPECT_EQ(rockets(), 3);
  choose(right());
  player.see("Go On");
  player.tap("Go On");
  seeQuestion();
  // The removed and wrong answers of earlier questions must not leave gaps in a new one.
  for (const auto& choice : game().choicePanel->choices) EXPECT_TRUE(choice->text->node().shown());
  // One point each for the plain question, the one with two removed, the popular answers and the
  // second try.
  EXPECT_EQ(score(), 4);

  seeQuestion();
  paid = coins();
  help("Freeze Hint");
  EXPECT_LT(coins(), paid);
  EXPECT_EQ(score(), 4) << "a question that is skipped neither scores nor costs a rocket";
  EXPECT_EQ(rockets(), 3);
  paid = coins();
  player.tap("Freeze Hint");
  player.step(0.5);
  EXPECT_EQ(coins(), paid) << "never two in a row";

  // Sixteen more make 20, since the skipped question gave nothing.
  answerRight(20 - 4);
  seeQuestion();
  player.step(0.5);
  look("fourth_zone");
  EXPECT_EQ(score(), 20);
  fall();
  player.see("Survive");
  player.step(0.6);
  look("offer");
  player.tap("Survive");
  goOn();
  // One more point shows that the game went on from 20 after the second chance, and did not begin
  // anew.
  answerRight(1);
  EXPECT_EQ(score(), 21);
  fall();
  player.step(0.3);
  look("last_answer");
  goOn();
  player.settle();
  look("result");
  EXPECT_TRUE(player.sees("New Record"));
  // The second chance is part of the same game and takes no further heart.
  EXPECT_EQ(me().hearts.amount, hearts - 1);
  press("Back");
  EXPECT_TRUE(player.sees("Start Record") && player.sees("Home") && player.sees("NavBarCanvas"));
  EXPECT_EQ(me().allTimeRecord, 21);
  // Coins were spent during the game; the restart loads them afresh and must find the same amount.
  const int coinsLeft = coins();
  restart();
  EXPECT_EQ(coins(), coinsLeft);
  EXPECT_EQ(me().allTimeRecord, 21) << "the server counts the same";
}

TEST_P(RecordStory, AGameWithoutAPointEndsAtOnceAndIsNoRecord) {
  server.setPlayer(me().id, "hearts", 1);
  start();
  // Three mistakes use up the three rockets, yet a fourth question still comes. That one is left
  // unanswered, and its time running out ends the game.
  for (int i = 0; i < 3; ++i) {
    answer(false);
    goOn();
  }
  seeQuestion();
  player.step(16.5);
  look("time_presses");
  player.see("Go On");
  EXPECT_EQ(score(), 0);
  player.see("Report");
  player.step(0.5);
  look("after_answer");
  press("Like");
  press("Share");
  player.see("ShareSheet");
  press("Close");
  press("Report");
  player.tap(Stage::get().find<ReasonPopupCell>()->node());
  press("Confirm");
  press("No");
  EXPECT_TRUE(player.sees("Thanks_For_Rating"));
  // Leads straight to the result: with no points there is no offer to survive.
  player.tap("Question Card");
  player.see("Try Again");
  player.settle();
  look("no_points");
  player.tap("Share");
  // Only a moment, to catch the page as it is being shared, with the bar and the buttons hidden,
  // before the sheet appears.
  player.step(0.05);
  look("shared");
  EXPECT_FALSE(player.sees("NavBarCanvas") || player.sees("Try Again"));
  player.see("ShareSheet");
  press("Close");
  EXPECT_FALSE(player.sees("New Record"));

  // The only heart went into the game just lost.
  press("Try Again");
  look("no_hearts");
  EXPECT_TRUE(player.sees("Heart_Required_Error"));
  press("OK");
  EXPECT_TRUE(player.sees("Start Record") && player.sees("Home"));
  press("Start Record");
  press("Go_To_Shop");
  EXPECT_TRUE(player.sees("ShopController"));
  press("Home");
  EXPECT_TRUE(player.sees("New Game"));
}

INSTANTIATE_TEST_SUITE_P(Languages, RecordStory, testing::Values("ar", "fa", "en"),
                         [](auto& info) { return std::string(info.param); });
