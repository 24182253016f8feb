#pragma once
#include <memory>

#include "features/questions/question_gameplay.h"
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
class TournamentGameplayController : public QuestionGameplay {
 public:
  Ref<TournamentGameNavbar> navBar;

  // `onFinished` hears whether the server has taken the game.
  void Setup(Callback<bool> onFinished, std::shared_ptr<TournamentGameModel> game, int highestScore);

  void enabled() override;
  void disabled() override;
  void appPaused(bool paused) override;
  static void describe(Describe& t);

 private:
  bool HasNextQuestion() const override { return game_->HasNextQuestion(); }
  Question NextQuestion() override;
  void StartClock() override;
  std::optional<int> HintCost(HintType hint) const override;
  int UsedCoins() const override { return game_->UsedCoins(); }
  void UseHint(HintType hint) override;
  void TakeAnswer(int choice) override;
  void TakeRating(int rate) override;
  void TakeReport(int reasonId) override;
  void Submit() override;

  void ShowProgress();
  void timeIsUp(bool away);
  void save(bool updateTime);
  void close(const Json& failure);  // null when the server has taken the game

  std::shared_ptr<TournamentGameModel> game_;
  Callback<bool> onFinished_;
};

}  // namespace velmora
