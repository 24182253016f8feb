#pragma once
#include "features/clangame/answer_status_bar.h"
#include "features/questions/question_gameplay.h"
#include "model/clan/clan_game.h"

namespace velmora {

// Plays the signed-in player's round in a game between clans. The template "clan_game_play" holds it.
//
//   if (auto* screen = SceneNavigator::OpenFrozenState(gamePlay, {.bars = NoBars}))
//     screen->Setup(round, clanGame, {this, &ClanGamePageController::OnRoundDone});
//
// When the round is sent, or couldn't be, it goes back to the navigator's entry "ClanGamePage".
class ClanGamePlayController : public QuestionGameplay {
 public:
  Ref<ClanGamePlayAnswerStatusBar> clanGamePlayAnswerStatusBar;
  Ref<Label> ownScoreText, opponentScoreText;
  Ref<Label> ownClanText, opponentClanText;

  std::shared_ptr<ClanRoundModel> round;
  std::shared_ptr<ClanGame> game;

  void Setup(std::shared_ptr<ClanRoundModel> played, std::shared_ptr<ClanGame> ofGame, Action onDone);

  void enabled() override;
  void disabled() override;
  static void describe(Describe& t);

 private:
  bool HasNextQuestion() const override { return round->HasNextQuestion(); }
  Question NextQuestion() override;
  void StartClock() override;
  std::optional<int> HintCost(HintType hint) const override { return round->HintCost(hint); }
  int UsedCoins() const override { return round->usedCoins; }
  void UseHint(HintType hint) override { round->UseHint(hint); }
  void TakeAnswer(int choice) override;
  void TakeRating(int rate) override;
  void TakeReport(int reasonId) override;
  void Submit() override;

  void ShowProgress();
  void timeIsUp(bool away);
  void close(const Json& failure);
  void LogSubmitAnswer() const;

  Action onDone_;
  int64_t leftAt_ = 0;  // for another page, in real time
};

}  // namespace velmora
