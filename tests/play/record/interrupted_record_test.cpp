/*
 * Interrupts games in the record mode by lost or refused messages, absences, links, the back key
 * and hasty second taps. Each test brings a game to a certain moment, lets something come in
 * between, and then counts points, rockets, hearts, coins or time, so that nothing is paid or
 * counted twice and nothing of an old game reaches the next. The helpers move the clock in small
 * steps while a question or an offer is open, because waiting longer would use up the player's
 * time.
 */
#include "features/ranking/record_rank_view.h"
#include "support/record_fixture.h"
#include "ui/deep_link_manager.h"

using namespace velmora;

namespace {

// A game in which something comes in between.
struct InterruptedRecord : RecordPlayer {
  static constexpr auto kSubmit = "/record/game/submit", kSurvive = "/record/game/survive";

  void SetUp() override {
    RecordPlayer::SetUp();
    server.setPlayer(me().id, "hearts", 5);
  }
  void close(const char* button) {  // a popup, over a clock that may run
    player.see(button);
    player.step(0.15);
    player.tap(button);
    player.step(0.15);
  }
  void closeByBackKey(const char* button) {
    player.see(button);
    player.step(0.15);
    player.back();
    player.step(0.15);
  }
  // A game starts with three rockets and each wrong answer takes one, so none is left after this.
  void beginToFall() {  // the next wrong answer ends it
    for (int i = 0; i < 3; ++i) {
      answer(false);
      goOn();
    }
  }
  // The offer ignores taps at first, as a test below shows with a tap after 0.2 seconds. After 0.6
  // it can be answered.
  void offer() {
    answer(false);
    player.see("Survive");
    player.step(0.6);
  }
  void seeResult(int points) {
    goOn();
    player.see("Try Again");
    player.settle();
    EXPECT_TRUE(player.sees(std::to_string(points)));
  }
};

}  // namespace

TEST_F(InterruptedRecord, AStartCostsOneHeartHoweverOftenItIsSent) {
  refuse(kSubmit, [&] { press("Start Record"); });
  // Together with the refused start above and the one below, the start is sent three times. Of the
  // 5 hearts, just one may be gone.
  server.loseReply(kSubmit);
  player.tap("Start Record");
  close("OK");
  EXPECT_TRUE(player.sees("Start Record") && player.sees("Home"));
  start();
  answerRight(1);
  EXPECT_EQ(score(), 1);
  EXPECT_EQ(me().hearts.amount, 4);
}

TEST_F(InterruptedRecord, HintsThatFailAreChargedOnceAndTheQuestionGoesOn) {
  start();
  const int before = coins();
  // The button of another hint is watched here, because while one hint is under way the others are
  // locked.
  const auto& skip = game().choicePanel->hints[0];
  EXPECT_TRUE(skip->button->interactable());
  server.refuse("/record/hint/delete_wrong", "ليس الآن");
  player.tap("Remove Two Hint");
  EXPECT_FALSE(skip->button->interactable()) << "one at a time";
  player.see("ليس الآن");
  const float left = timeLeft();
  player.step(1);
  EXPECT_EQ(timeLeft(), left) << "the clock stands behind it";
  close("OK");
  player.step(1);
  EXPECT_LT(timeLeft(), left);
  EXPECT_TRUE(skip->button->interactable());
  server.refuse("");
  EXPECT_EQ(coins(), before);

  server.loseReply("/record/hint/delete_wrong");
  player.tap("Remove Two Hint");
  // The back key on this message has the same effect as its button: the hint is sent again.
  closeByBackKey("Retry");
  player.stepUntil([&] { return coins() < before; }, "the hint");
  EXPECT_EQ(coins(), before - 20);
  answerRight(1);

  seeQuestion();
  const auto question = game().questionCard->questionText->text();
  server.loseReply("/record/hint/answer_skip");
  // This button sends the request to skip, and the change of the question's text is the sign that
  // it has worked.
  player.tap("Freeze Hint");
  close("Retry");
  player.stepUntil([&] { return game().questionCard->questionText->text() != question; },
                   "the next question");
  // The two hints cost 20 and 40, each charged once although each was sent twice: 500 coins would
  // become 480 and then 440.
  EXPECT_EQ(coins(), before - 20 - 40);

  seeQuestion();
  server.refuse("/record/hint/delete_wrong", "ليس الآن");
  player.tap("Remove Two Hint");
  close("OK");
  server.refuse("");
  EXPECT_FALSE(skip->button->interactable()) << "no two questions in a row are skipped";
  answerRight(1);
  // One point for each of the two questions answered. The skipped one gives none.
  EXPECT_EQ(score(), 2);
}

TEST_F(InterruptedRecord, AnAnswerCountsOnceHoweverOftenItIsSent) {
  start();
  for (int lost = 0; lost < 2; ++lost) {
    seeQuestion();
    const int choice = right();
    // In the first round the reply is lost, in the second the request. The player can't tell the
    // difference, and in both cases the repeated answer has to count once.
    lost ? server.loseRequest(kSubmit) : server.loseReply(kSubmit);
    choose(choice);
    lost ? close("Retry") : closeByBackKey("Retry");
    goOn();
  }
  EXPECT_EQ(score(), 2);
  EXPECT_EQ(rockets(), 3);

  // A refused answer ends the game, unlike a lost one. The two points won before must still be in
  // the result.
  server.refuse(kSubmit, "انتهت");
  seeQuestion();
  choose(1);
  close("OK");
  player.see("Try Again");
  player.settle();
  server.refuse("");
  EXPECT_TRUE(player.sees("2"));
  press("Back");
  EXPECT_TRUE(player.sees("Start Record") && player.sees("Home"));
}

TEST_F(InterruptedRecord, NobodyGainsTimeByLeaving) {
  start();
  player.back();
  leaveFor(5);
  EXPECT_NEAR(timeLeft(), 14.5, 0.6);
  DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!settings");
  player.step(3);
  player.back();
  player.step(1);
  // About 14.5 seconds were left, and the steps here take 4, which gives 10.5. The clock has
  // therefore run on behind the other page.
  EXPECT_NEAR(timeLeft(), 10, 1.5) << "a link leads elsewhere, and the time goes on";
  player.tap("Remove Two Hint");
  // Three long absences follow, during a hint, with an open question and behind a message. Each
  // costs one rocket, from 3 down to 0.
  leaveFor(100);  // while the hint is on its way; a stay so long restarts the game elsewhere
  player.see("Go On");
  EXPECT_EQ(rockets(), 2);
  goOn();

  seeQuestion();
  leaveFor(100);
  player.see("Go On");
  EXPECT_EQ(rockets(), 1);
  goOn();

  seeQuestion();
  server.refuse("/record/hint/delete_wrong", "ليس الآن");
  player.tap("Remove Two Hint");
  player.see("ليس الآن");
  leaveFor(100);
  close("OK");
  player.see("Go On");
  EXPECT_EQ(rockets(), 0);
}

TEST_F(InterruptedRecord, AStartThatIsOvertakenByALinkCanBeRepeated) {
  press("Categories");
  // Late enough for the link to come first: the reply then finds another page, and must not open a
  // game over it.
  server.answerAfter(0.05);
  player.tap("Play Category");
  DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!record");
  player.step(0.5);
  player.settle();
  EXPECT_FALSE(game().node().shown());
  start();
}

TEST_F(InterruptedRecord, ALateOrLostReplyIsNotForTheNextGame) {
  start();
  // First the reply to the old game's answer comes late, then it is lost. In both rounds the new
  // game must begin without points and with a running clock.
  for (const bool lost : {false, true}) {
    const int choice = right();
    server.answerAfter(lost ? 0 : 0.05);
    if (lost) server.loseReply(kSubmit);
    choose(choice);
    DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!record");
    player.step(0.5);
    player.settle();
    start();
    EXPECT_EQ(score(), 0);
    const float left = timeLeft();
    player.step(1);
    EXPECT_LT(timeLeft(), left);
  }
}

TEST_F(InterruptedRecord, ALinkLeavesNothingOfTheOldGameBehind) {
  const auto link = [this](const char* page) {
    DeepLinkManager::onDeepLinkActivated(std::string("xeldp://go?ui!") + page);
    player.step(0.5);
    player.settle();
  };
  start();
  fall();
  goOn();
  link("record");
  EXPECT_FALSE(player.sees("Try Again")) << "without a point";

  start();
  // Stops 0.1 seconds before the end, so that the time runs out during the half second in which
  // the link changes the page.
  player.step(timeLeft() - 0.1);
  link("record");  // while it slides, the time runs out

  start();
  answerRight(1);
  beginToFall();
  offer();
  link("record");
  // The old game was left with its offer still open. Going to the settings and back in the new
  // game must not bring it up again.
  start();
  link("settings");
  player.back();
  player.step(0.5);
  EXPECT_FALSE(player.sees("Survive")) << "which was for the game before";
}

TEST_F(InterruptedRecord, TheOfferOfASecondChanceIsPaidOnceAndCanAlwaysBeDeclined) {
  start();
  answerRight(1);
  beginToFall();
  offer();
  DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!settings");
  player.step(1);
  player.back();
  player.see("Survive");  // still
  player.step(0.6);
  const int before = coins();
  // A refusal leaves the offer standing, so it can be accepted again. Then the reply gets lost and
  // the request is repeated, and still 50 coins are paid once.
  server.refuse(kSurvive, "ليس الآن");
  player.tap("Survive");
  close("OK");
  server.refuse("");
  player.see("Survive");
  player.step(0.6);
  server.loseReply(kSurvive);
  player.tap("Survive");
  close("Retry");
  goOn();
  seeQuestion();
  EXPECT_EQ(coins(), before - 50);
  // The second chance brings one rocket. The next wrong answer takes it, and the one after that
  // ends the game without another offer.
  EXPECT_EQ(rockets(), 1);
  answer(false);
  goOn();
  answer(false);
  seeResult(1);

  player.tap("Try Again");
  for (const bool byBackKey : {true, false}) {
    seeQuestion();
    answerRight(2);
    beginToFall();
    offer();
    // Two ways to decline: the back key, or doing nothing until the offer closes by itself. Both
    // keep the two points.
    if (byBackKey) player.back();
    seeResult(2);  // otherwise the time to decide passes
    player.tap("Try Again");
  }
}

TEST_F(InterruptedRecord, AKilledGameCountsWithItsScore) {
  start();
  answerRight(3);
  seeQuestion();
  // The game is cut off with a question open, and the server has counted the answers given so far.
  restart();
  EXPECT_EQ(me().allTimeRecord, 3);
  EXPECT_EQ(me().lastScoreRecord, 3);
  press("Record");
  start();
  EXPECT_EQ(score(), 0);
  EXPECT_EQ(rockets(), 3);
}

TEST_F(InterruptedRecord, ASecondTapBuysNothingAndLeavesNothing) {
  // `part` is a fraction of the button's size: 0.12 on a button at x 100 and 200 wide is a tap at
  // 124.
  auto tapAt = [&](const Rect& button, Vec2 part) {
    player.tapAt({button.x + button.width * part.x, button.y + button.height * part.y});
  };
  auto tapTwice = [&](const char* what, Vec2 part, double between) {
    // Measured once, before the first tap. The second one must hit the same place even when the
    // button has gone and something else lies there.
    const Rect button = player.find(what).screenRect();
    tapAt(button, part);
    player.step(between);
    tapAt(button, part);
  };
  player.tap("Start Record");
  player.see("Enter Zone");
  player.step(0.5);
  tapTwice("Enter Zone", {0.5f, 0.5f}, 0.4);
  seeQuestion();
  EXPECT_TRUE(game().IsQuestionOpen()) << "answers lie where the way into the zone was";
  const int before = coins();
  // Several delays, as the second tap may fall into the change of pages or on what comes after it.
  for (const double between : {0.2, 0.35, 0.5}) {
    answer(true);
    player.see("Go On");
    tapTwice("Go On", {0.12f, 0.5f}, between);
  }
  seeQuestion();
  EXPECT_EQ(coins(), before) << "hints lie where the way on was";

  beginToFall();
  answer(false);
  player.see("Survive");
  player.step(0.2);
  // Too early on purpose: somebody who is still tapping answers must not buy a second chance by
  // accident.
  tapAt(player.find("Survive").screenRect(), {0.5f, 0.5f});
  player.step(0.5);
  EXPECT_TRUE(player.sees("Survive")) << "it lies where the answers are";
  player.back();
  player.see("Go On");
  player.step(0.2);
  tapTwice("Go On", {0.12f, 0.1f}, 0.4);
  player.settle();
  EXPECT_TRUE(player.sees("Try Again"));
}

TEST_F(InterruptedRecord, ADayThatEndsTakesItsRecordAlong) {
  // Plays a whole game with this many points, declines the offer and returns to the page with the
  // start button, so that it can be called again.
  auto play = [&](int points) {
    start();
    answerRight(points);
    beginToFall();
    offer();
    player.back();
    seeResult(points);
    press("Back");
  };
  auto isRanked = [] {
    const auto& today = Stage::get().find<SubRanklistController>()->model();
    return std::get<0>(today)->OwnRowPosition() > 0;
  };
  play(2);
  press("Record Ranking");
  EXPECT_TRUE(isRanked());
  // The ranking stays open while the day ends and has to load the new day's list by itself, where
  // the player has no record yet.
  pass(86400);
  player.step(1);
  player.settle();
  EXPECT_FALSE(isRanked()) << "the next day's list";
  leave();
  play(1);
  // The second game sets the record of the new day, while the 2 points of the day before remain
  // the best of all time.
  EXPECT_EQ(me().dailyRecord, 1);
  EXPECT_EQ(me().allTimeRecord, 2);
}
