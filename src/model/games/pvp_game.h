#pragma once
#include <vector>

#include "core/match_rules.h"
#include "model/games/abstract_game.h"
#include "model/games/round_model.h"

namespace velmora {

enum class GameRole { Acceptor, Challenger };

// How a game has ended, as texts. The last six are empty while it runs.
struct FinishedGameData {
  std::string finishingState;  // "GiveUp", "Expire", "Tie", "Win or Lose" or "Playing"
  std::string winnerId, winnerScore, winnerLevel;
  std::string loserId, loserScore, loserLevel;
};

// A game with its six rounds. The server decides it. The client moves the state on by itself after each round
// that it sends, and keeps the round in progress on the device until the server has it.
class PvpGame : public AbstractGame {
 public:
  static constexpr size_t roundCount = kRounds;

  size_t currentRoundIndex = 0;
  int64_t createdAt = 0;  // Unix seconds
  std::vector<std::shared_ptr<RoundModel>> rounds;

  explicit PvpGame(const Json& json) { PvpGame::ParseGame(json); }

  void ParseGame(const Json& json) override;
  void AddRoundData(const Json& json);  // what the server knows of the current round
  // None before the first round, and after the player's part of one while the next has still to be opened.
  RoundModel* CurrentRound() const;
  bool IsLastRound() const { return rounds.size() == roundCount; }
  bool IsFinished() const { return state == GameState::FINISHED; }
  // Whether the match has ended, or the player gone on, since the opponent's move in that round, of which an
  // event tells late.
  bool HasGoneOnSince(const Json& event, bool opponentWasFirst) const;

  // Opens a round when it is the player's turn to begin one.
  void CheckForNewRound();
  GameState NextState() const;
  // After the current round has been sent, or with `synchronize` after that has failed.
  void ChangeState(bool synchronize);
  void SubmitGameRound(Action onComplete);  // completes when it fails, too

  GameRole GetMyRole() const;
  static bool IsAcceptor(GameRole role) { return role == GameRole::Acceptor; }
  void GiveUp(Callback<const Json&> onSuccess, Callback<const Json&> onFailure);
  FinishedGameData CreateFinishedGameData() const;

  // The round in progress on this device. Saving returns at once.
  void AsyncSaveToGameDB(const Json& snapshot) const;
  void LoadFromGameDB();
  // A question that the player has left in its middle counts as unanswered. A round that ends with it is sent
  // first.
  void ResumeSuspendedRound(Action onReady);

 private:
  void enter(GameState next);
  void IncreaseOpponentScore();
  void UpdateListedGame() const;
  void ApplyLocalData(const Json& snapshot);
  void applyAnswers(RoundModel& round, const Json& snapshot);
};

}  // namespace velmora
