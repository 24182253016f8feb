/*
 * Plays one round through the screen: the first question is answered right, the second wrong, and
 * the third is left until its time is over. After each of them the test checks what the model
 * recorded, and pictures of the stages are kept to look at.
 */
#include "game/round_fixture.h"

using namespace velmora;

TEST_F(RoundTest, ThreeAnswersAreCountedAndSent) {
  openCategories();
  picture("round/categories");
  player.tap("Category 1");
  player.see("Tap_To_See_Question");
  player.step(0.5);
  picture("round/card");
  turnCard();
  picture("round/question");
  answer(right(0));
  player.step(0.1);
  picture("round/right");
  EXPECT_EQ(question(0).myAnswer.status, AnswerStatus::correctAnswer);
  player.see("Continue");
  player.step(0.5);
  picture("round/between");
  player.tap("Continue");
  player.see("Choice 1");
  player.step(0.6);
  answer(wrong(1));
  player.step(0.1);
  picture("round/wrong");
  EXPECT_EQ(question(1).myAnswer.status, AnswerStatus::wrongAnswer);
  goOn();
  player.see("Choice 1");
  // One second past the question's own time, so it closes with choice 0 and the score stays at 1.
  player.step(question(2).time + 1.0);
  picture("round/time_over");
  EXPECT_EQ(question(2).myAnswer.choice, 0);
  EXPECT_EQ(question(2).myAnswer.status, AnswerStatus::unanswered);
  EXPECT_EQ(game().myScore, 1);
  goOn();
  player.stepUntil([&] { return backOnGamePage(); }, "the page of the game");
  EXPECT_EQ(game().state, GameState::WAITING_FOR_OPPONENT_PLAYER);
}
