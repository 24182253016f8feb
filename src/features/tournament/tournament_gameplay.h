#pragma once
#include <memory>

#include "features/questions/question_card.h"
#include "features/questions/question_choices_panel.h"
#include "features/questions/time_over.h"
#include "features/tournament/tournament_game_model.h"
#include "features/tournament/tournament_game_navbar.h"

namespace velmora {

// Plays the player's game in a tournament: one question after the other, against one clock for all of them.
// The template "tournament_gameplay" holds it.
//
//   if (auto* screen = SceneNavigator::OpenFrozenState(gameplay, {.bars = NoBars}))
//     screen->Setup({this, &TournamentController::OnGameplayFinished}, game, session->HighestScore());
//
// Each step is saved at once. When the game is sent, or couldn't be, it goes back to the navigator's entry
// "TournamentRanking".
class TournamentGameplayController : public Component {
 public:
  Ref<QuestionCard> questionCard;
  Ref<QuestionChoicesPanel> choicePanel;
  Ref<TimeOver> timeOverPanel;
  Ref<TournamentGameNavbar> navBar;
  Ref<Node> invitation;  // below the first card until it is turned

  // `onFinished` hears whether the server has taken the game.
  void Setup(Callback<bool> onFinished, std::shared_ptr<TournamentGameModel> game, int highestScore);
  void ShowQuestion();  // the next one; after the last one the game is sent
  void ShareScreenshot();

  void enabled() override;
  void disabled() override;
  void appPaused(bool paused) override;
  static void describe(Describe& t);

 private:
  enum class Phase { Ready, Moving, Asked, Answered, Sent };
  using Question = tournament::Question;

  void ShowProgress();

  // A question.
  void showQuestion();
  void startClock();
  void UseHint(HintType hint);
  std::vector<int> twoWrongChoices();
  void OnChoiceSelected(int choice);
  bool failsFirstTry(int choice);
  void finishQuestion(Phase next);
  void timeIsUp(bool away);
  void save(bool updateTime);

  // Between two questions.
  void ShowTimeOverPanel();
  void OnQuestionRated(bool liked);
  void SendReportReason(int position);

  // The end.
  void Submit();
  void close(bool taken);

  std::shared_ptr<TournamentGameModel> game_;
  Callback<bool> onFinished_;
  Phase phase_ = Phase::Ready;
  bool answerTwiceActive_ = false;  // a wrong answer may still be made good
};

}  // namespace velmora
