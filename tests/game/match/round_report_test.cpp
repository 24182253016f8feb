/*
 * Plays rounds up to an answered question and then reports, shares or reopens that question.
 * Reports from the panel after an answer and from the preview on the board go through the same
 * reason list and confirmation, which chooseReason() walks up to the final Yes or No.
 */
#include "core/localization.h"
#include "features/match/board.h"
#include "features/questions/question_preview.h"
#include "support/round_fixture.h"

using namespace velmora;

namespace {

struct QuestionReports : RoundTest {
  void chooseReason() {
    player.see("Report Reasons");
    player.settle();
    picture("round/reasons");
    player.tap("Confirm");  // nothing is chosen yet
    EXPECT_TRUE(player.sees("Report Reasons"));
    player.tap("خطأ في الكتابة");
    player.tap("Confirm");
    player.see("Yes");
    player.settle();
    picture("round/sure");
  }
};

}  // namespace

TEST_F(QuestionReports, ABadQuestionIsReportedWithTheAnswersAndLeadsOn) {
  startRound();
  answer(right(0));
  player.see("Continue");
  player.step(0.5);
  player.tap("Report");
  chooseReason();
  player.tap("No");
  player.settle();
  // Answering No leaves the reason at -1 and the panel open, so the report can be started again.
  EXPECT_EQ(question(0).reasonId, -1);
  EXPECT_TRUE(player.sees("Continue"));

  player.tap("Report");
  chooseReason();
  player.tap("Yes");
  player.see("Choice 1");
  EXPECT_EQ(question(0).reasonId, 4);
}

TEST_F(QuestionReports, TheSharedPictureShowsAllAnswersWithTheirColours) {
  startRound();
  // The hint takes two answers away, yet the shared picture must show all four.
  player.tap("Remove Two Hint");
  answer(right(0));
  player.see("Continue");
  player.step(0.5);
  player.tap("Share");
  // A short step, so that the checks run before the share sheet is awaited.
  player.step(0.05);
  picture("round/shared");
  EXPECT_EQ(choice(right(0)).buttonWhiteImage->color(), ThemeColors::GetGreen(1));
  for (int number = 1; number <= 4; ++number) EXPECT_TRUE(choice(number).text->node().shown());
  player.see("ShareSheet");
  player.back();
  player.settle();
  match.goOn();
  player.see("Choice 1");
  EXPECT_EQ(round().currentQuestion, 1u);
}

TEST_F(QuestionReports, AnAnsweredQuestionCanBeSeenAgain) {
  startRound();
  for (size_t i = 0; i < 3; ++i) {
    // Only the first question is answered wrongly.
    answer(i ? right(i) : wrong(i));
    if (i < 2) match.goOn();
  }
  finishRound();
  const RoundQuestion& first = game().rounds[0]->questions[0];
  player.tap(Stage::get().find<Board>()->rounds[0]->user->results[0]->node());
  player.see("Question Preview");
  player.settle();
  player.step(0.3);
  picture("round/preview");
  const auto& shown = *Stage::get().find<PreviewPopupView>();
  // Choices count from 1 and the answers from 0: after choice 3 the player's name must hang on
  // answers[2].
  EXPECT_EQ(shown.ownUsername->parent(), &shown.answers[first.myAnswer.choice - 1]->node());

  player.tap("Report");
  chooseReason();
  player.tap("Yes");
  player.see("question_reported");
  player.settle();
  player.tap("OK");
  player.settle();
  EXPECT_TRUE(player.sees("Board"));
}
