/*
 * Plays whole rounds through the interface and checks score, coins, clock and stored state after
 * each kind of answer, hint or interruption. A round has three questions; the tests start it,
 * answer or let time run out, go on to the next question and finish. Time moves by player.step()
 * and leaveFor(), so the expected clock values are sums of those seconds. Closing the match in an
 * orderly way gives up an open question, while a crash keeps it and charges the time.
 */
#include "support/round_fixture.h"
#include "ui/deep_link_manager.h"
#include "ui/sound_manager.h"

using namespace velmora;

TEST_F(RoundTest, RightWrongAndLateAnswersAreSeenAndSent) {
  startRound();
  picture("round/question");
  answer(right(0));
  player.step(0.1);
  picture("round/right");
  EXPECT_EQ(question(0).myAnswer.status, AnswerStatus::correctAnswer);
  EXPECT_EQ(choice(right(0)).buttonWhiteImage->color(), ThemeColors::GetGreen(1));
  player.see("Continue");
  player.step(0.5);
  picture("round/between");
  player.tap("Like");
  player.step(0.1);
  picture("round/rated");
  EXPECT_EQ(question(0).myAnswer.rate, 1);
  match.goOn();

  player.see("Choice 1");
  answer(wrong(1));
  player.step(0.1);
  picture("round/wrong");
  EXPECT_EQ(question(1).myAnswer.status, AnswerStatus::wrongAnswer);
  EXPECT_EQ(choice(wrong(1)).buttonWhiteImage->color(), ThemeColors::GetRed(1));
  EXPECT_EQ(choice(right(1)).buttonWhiteImage->color(), ThemeColors::GetGreen(1));
  // Two taps on the card must lead to the next question just as the panel does.
  for (int i = 0; i < 2; ++i) player.tap("Question Card");  // without the panel in between
  player.step(1);

  server.opponents(false);  // or the other player may be quicker than these lines
  player.see("Choice 1");
  // One second beyond the limit, so that the question closes by itself with choice 0.
  player.step(question(2).time + 1.0);
  picture("round/time_over");
  EXPECT_EQ(question(2).myAnswer.choice, 0);
  EXPECT_EQ(question(2).myAnswer.status, AnswerStatus::unanswered);
  // One right, one wrong and one unanswered question give a single point.
  EXPECT_EQ(game().myScore, 1);
  finishRound();
  EXPECT_EQ(game().state, GameState::WAITING_FOR_OPPONENT_PLAYER);
}

TEST_F(RoundTest, HintsCostMoreWithEachUseAndOnlyOneHelpsWithAQuestion) {
  const int coins = me().coin->amount;
  startRound();
  player.tap("Remove Two Hint");
  player.step(1);
  picture("round/two_removed");
  EXPECT_EQ(me().coin->amount, coins - 40);
  int left = 0;
  // A usable button adds 1, so two removed answers leave 2 of the 4.
  for (int i = 1; i <= 4; ++i) left += choice(i).button->interactable();
  EXPECT_EQ(left, 2);
  EXPECT_TRUE(choice(right(0)).button->interactable());
  // A second hint on the same question must do nothing, so the balance stays at coins - 40.
  player.tap("Popular Answers Hint");
  EXPECT_EQ(me().coin->amount, coins - 40);
  answer(right(0));
  match.goOn();

  player.see("Choice 1");
  player.tap("Remove Two Hint");
  // The second use of the same hint costs 80 instead of 40.
  EXPECT_EQ(me().coin->amount, coins - 40 - 80);
  answer(right(1));
  match.goOn();

  player.see("Choice 1");
  player.tap("Popular Answers Hint");
  player.step(0.5);
  picture("round/popular_answers");
  // Prices rise for each kind of hint separately: this is the third hint of the round, but the
  // first of its kind, and costs 60. Together that is 180.
  EXPECT_EQ(me().coin->amount, coins - 40 - 80 - 60);
  answer(right(2));
  finishRound();
  EXPECT_EQ(me().coin->amount, coins - 40 - 80 - 60) << "the server charges the same";
}

TEST_F(RoundTest, ASecondChanceForgivesOneWrongAnswer) {
  startRound();
  player.tap("Answer Twice Hint");
  answer(wrong(0));
  player.step(0.1);
  EXPECT_EQ(choice(wrong(0)).buttonWhiteImage->color(), ThemeColors::GetRed(1));
  player.step(0.5);
  picture("round/second_chance");
  // The first wrong answer turns red but isn't recorded; the question stays open until the next
  // one.
  EXPECT_FALSE(question(0).myAnswer.isPlayed());
  answer(wrong(0, 2));
  EXPECT_EQ(question(0).myAnswer.status, AnswerStatus::wrongAnswer);
}

TEST_F(RoundTest, AFrozenClockStandsForTenSeconds) {
  startRound();
  player.step(3);
  const float before = timeLeft(0);
  player.tap("Freeze Hint");
  player.step(2);
  picture("round/frozen");
  // 2 + 7.9 seconds is just short of the ten, so the clock must still show the value from before
  // the freeze.
  player.step(7.9);
  EXPECT_NEAR(timeLeft(0), before, 0.1);
  EXPECT_FALSE(SoundManager::Instance().audioSrc.playing()) << "it doesn't tick";
  player.step(3);
  EXPECT_TRUE(SoundManager::Instance().audioSrc.playing());
  // 12.9 seconds after the hint, 2.9 have run off the clock, which the tolerance of 0.3 allows
  // for.
  EXPECT_NEAR(timeLeft(0), before - 3, 0.3);
}

TEST_F(RoundTest, TheClockWaitsWhileAHintIsExplained) {
  // Marks the explanation as not yet seen, so that it opens over the question.
  TutorialProgressFile::Set("8", false);
  startRound();
  player.see("Tutorial8_Text");
  player.step(0.5);
  picture("round/explained");
  player.step(5);
  // 5.5 seconds pass under the explanation and none may be taken from the clock.
  EXPECT_NEAR(timeLeft(0), question(0).time, 0.3);
  // This tap closes the explanation, and only then does the clock run.
  player.tapAt({540, 6});
  player.step(3);
  EXPECT_LT(timeLeft(0), question(0).time - 2);
  answer(right(0));
  EXPECT_EQ(game().myScore, 1);
}

// ---- Interruptions

TEST_F(RoundTest, TheClockGoesOnWhileTheGameIsMinimised) {
  startRound();
  const float before = timeLeft(0);
  leaveFor(5);
  EXPECT_NEAR(timeLeft(0), before - 5, 1);
  for (int i = 0; i < 20; ++i) {  // nor does it stand still for those who never stay
    leaveFor(0.1);
    player.step(0.4);
  }
  // The loop lasts about 20 * 0.5 = 10 seconds, of which at least 8 must be counted. Many short
  // absences must not add up to free time.
  EXPECT_LE(timeLeft(0), before - 5 - 8);
  leaveFor(100);
  // The time ran out during the long absence: the question counts as unanswered and the player is
  // back in the main scene, from where the match goes on with the second question.
  EXPECT_EQ(question(0).myAnswer.choice, 0);
  EXPECT_EQ(Stage::get().sceneName(), SceneNavigator::MainSceneName);
  player.back();
  match.goOn();
  player.see("Choice 1");
  answer(right(1));
  EXPECT_EQ(game().myScore, 1);
}

TEST_F(RoundTest, TheClockGoesOnWhileALinkLeadsElsewhere) {
  startRound();
  player.tap("Freeze Hint");
  // Outlasts the ten seconds of the freeze, so that from here on the clock runs normally.
  player.step(12);
  const float before = timeLeft(0);
  DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!settings");
  player.step(5);
  player.back();
  player.step(2);
  // 5 seconds elsewhere and 2 back on the question both count.
  EXPECT_NEAR(timeLeft(0), before - 7, 1.5);
  // Enough to use up whatever is left, so the question closes without an answer.
  player.step(question(0).time);
  EXPECT_EQ(question(0).myAnswer.choice, 0);
}

TEST_F(RoundTest, AFreezeGoesOnWhileALinkLeadsElsewhere) {
  startRound();
  const float before = timeLeft(0);
  player.tap("Freeze Hint");
  player.step(2);
  DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!settings");
  player.step(3);
  player.back();
  player.step(3);
  // 2 + 3 + 3 = 8 seconds since the hint, three of them elsewhere, so the freeze still holds.
  EXPECT_NEAR(timeLeft(0), before, 0.1);
  player.step(4);
  // Now 12 seconds have passed and the two beyond the freeze are gone.
  EXPECT_NEAR(timeLeft(0), before - 2, 0.5);
  DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!settings");
  // The whole time of the question passes elsewhere; on return it must be closed and the next one
  // current.
  player.step(question(0).time);
  player.back();
  player.settle();
  picture("round/late");
  EXPECT_EQ(round().currentQuestion, 1u);
}

TEST_F(RoundTest, LeavingDoesNotStretchAFreeze) {
  startRound();
  const float before = timeLeft(0);
  player.tap("Freeze Hint");
  player.step(4);
  leaveFor(2);
  player.step(1);
  leaveFor(1);
  // 4 + 2 + 1 + 1 = 8 seconds, still within the freeze.
  EXPECT_NEAR(timeLeft(0), before, 0.1);
  player.step(5);
  // After 13 seconds about 3 should be lost. If the 3 seconds away had prolonged the freeze, the
  // clock would have barely moved.
  EXPECT_LT(timeLeft(0), before - 1.5);
}

TEST_F(RoundTest, OnlyTheTimeAfterAFreezeCountsForWhoeverIsAway) {
  startRound();
  const float before = timeLeft(0);
  player.tap("Freeze Hint");
  player.step(4);
  leaveFor(9);
  // 13 seconds since the hint, less the ten frozen ones, leave 3 to be charged, although the
  // freeze ended during the absence.
  EXPECT_NEAR(timeLeft(0), before - 3, 0.3);
}

TEST_F(RoundTest, GoesOnAfterTheProgramHasEnded) {
  startRound();
  answer(right(0));
  player.see("Continue");
  reopenMatch();  // between two questions nothing is lost
  EXPECT_EQ(round().currentQuestion, 1u);
  EXPECT_EQ(game().myScore, 1);

  startRound();
  reopenMatch();  // but who leaves in the middle of one has not answered it
  EXPECT_EQ(round().currentQuestion, 2u);
  EXPECT_EQ(question(1).myAnswer.choice, 0);

  startRound();
  answer(right(2));
  player.see("Continue");
  reopenMatch();  // all are answered, and none is sent
  EXPECT_EQ(game().state, GameState::SYNCHRONIZE);
  // The first and third answers were right, and the abandoned second one gives nothing.
  EXPECT_EQ(game().myScore, 2);
}

TEST_F(RoundTest, ACrashCostsTimeButNeitherTheQuestionNorItsHint) {
  startRound();
  player.tap("Remove Two Hint");
  // The numbers of the answers that can still be tapped, to compare the hint's effect before and
  // after the crash.
  const auto usable = [this] {
    std::vector<int> numbers;
    for (int i = 1; i <= 4; ++i)
      if (choice(i).button->interactable()) numbers.push_back(i);
    return numbers;
  };
  const auto left = usable();
  reopenMatch(true);
  startLongRound();
  // The crash must not hand back a full clock, or ending the program would buy time.
  EXPECT_LT(timeLeft(0), 95);
  EXPECT_EQ(usable(), left);
  // Read after the restart: answering must not charge the restored hint again.
  const int coins = me().coin->amount;
  answer(right(0));
  EXPECT_EQ(me().coin->amount, coins);
}

TEST_F(RoundTest, AnAnswerThatWasSeenAndLostGivesNoTimeBack) {
  startRound();
  player.tap("Remove Two Hint");
  // A copy of the match as stored before the answer. Writing it back later makes the storage look
  // as if the answer had never reached it.
  const auto stored = GameDB::GetInstance().GetDataById(game().id).value();
  player.step(5);
  answer(right(0));
  GameDB::GetInstance().SaveData(game().id, [=] { return stored; });  // killed before it was written
  reopenMatch(true);
  startLongRound();
  EXPECT_LT(timeLeft(0), 95);
}

TEST_F(RoundTest, WhatCouldNotBeSentIsKept) {
  startRound();
  for (size_t i = 0; i < 3; ++i) {
    player.see("Choice 1");
    answer(right(i));
    if (i < 2) match.goOn();
  }
  // Set before the last step, so that the round is complete on the device but its sending fails.
  server.refuse("/question/submit");
  finishRound();
  EXPECT_EQ(game().state, GameState::SYNCHRONIZE);
  // A failed submission must not leave the loading screen up, or the player could not go on.
  EXPECT_FALSE(Loading::IsActive());
  reopenMatch();
  EXPECT_EQ(game().state, GameState::SYNCHRONIZE);
  EXPECT_EQ(game().myScore, 3);

  server.refuse("");
  server.opponents(false);
  match.tap("Synchronize");
  player.settle();
  EXPECT_EQ(game().state, GameState::WAITING_FOR_OPPONENT_PLAYER);
  reopenMatch();
  EXPECT_EQ(game().myScore, 3);
}

// ---- The opponent

TEST_F(RoundTest, WhoPlaysSecondSeesWhatTheOpponentTook) {
  server.opponentsAnswer(0, 1);
  startRound();
  for (size_t i = 0; i < 3; ++i) {
    player.see("Choice 1");
    answer(right(i));
    // Nobody has played this round before the player, so there is no answer to show.
    EXPECT_FALSE(player.sees("Opponent's Answer"));
    match.goOn();
  }
  player.see("Board");
  match.waitForTurn();
  startRound();
  answer(right(0));
  player.step(0.4);
  picture("round/opponents_answer");
  const Node& tag = player.find("Opponent's Answer");
  const Node& taken = choice(question(0).opponentAnswer->choice).node();
  // The tag sits half a button's height from the button's position: with a height of 120 at y =
  // 500 it is expected at 440.
  EXPECT_NEAR(tag.position().y, taken.position().y - taken.height() / 2, 1);
  player.step(0.6);
  // It is visible after 0.4 seconds and gone after one.
  EXPECT_FALSE(player.sees("Opponent's Answer"));
}

// ---- Questions of all kinds

TEST_F(RoundTest, PicturesAndLongTextsFitOnTheCard) {
  openCategories();
  player.tap("Category 1");
  player.see("Tap_To_See_Question");
  // The questions are altered while the card is still face down, since turning it is what shows
  // them.
  auto& pictured = question(0);
  pictured.image = QuestionImage();
  pictured.image->imageUrl = Settings::text("server.mena") + "/pictures/chess_mate.png";
  pictured.createdBy = "سلمى";
  auto& lengthy = question(1);
  lengthy.image.reset();  // some have one
  lengthy.question =
      "في أي عام وقعت المعاهدة التي أنهت الحرب الطويلة بين المملكتين الجارتين بعد أن تعبت الجيوش من القتال، "
      "وقرر "
      "الملكان أن يلتقيا على الجسر القديم فوق النهر ليتقاسما الأراضي والقلاع والمراعي بالتساوي أمام شهود من "
      "كل المدن؟";
  lengthy.answers[0] = "في العام الذي جف فيه النهر ومات فيه الملك العجوز ودفن تحت الجسر القديم";
  player.step(0.5);
  match.turnCard();
  player.settle();
  picture("round/with_picture");
  EXPECT_TRUE(Stage::get().find<QuestionCard>()->questionImage->texture());
  answer(right(0));
  match.goOn();
  player.see("Choice 1");
  player.step(0.5);
  picture("round/long_question");
  const auto& text = *Stage::get().find<QuestionCard>()->questionText;
  // The laid-out text must not be taller than its box, or the long question would spill over the
  // card.
  EXPECT_LE(text.layout().height(), text.node().height());
}
