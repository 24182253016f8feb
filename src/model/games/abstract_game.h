#pragma once
#include <cstdint>
#include <memory>

#include "core/match_rules.h"
#include "engine/action.h"
#include "model/opponent.h"

namespace velmora {

// A game against one opponent, as the main screen lists it.
class AbstractGame : public std::enable_shared_from_this<AbstractGame> {
 public:
  int64_t id = 0;
  Opponent opponent;  // unset while none is found
  int myScore = 0;
  int serverRoundIndex = 0;
  GameState state{};
  int64_t updatedAt = 0;    // Unix seconds
  int unseenMessages = -1;  // chat messages of the opponent; -1: not counted yet

  explicit AbstractGame(const Json& json) { AbstractGame::ParseGame(json); }
  virtual ~AbstractGame() = default;

  // Throws JsonError, having changed nothing, when something that every game has is missing. An empty object
  // is no game and changes nothing either.
  virtual void ParseGame(const Json& json);
  void UpdateScores(const Json& json);  // of a real-time event
  void UpdateFrom(const AbstractGame& other);

  // Makes this the game on screen, with its rounds and with what is stored of a round in progress.
  void GameFetch(Action onSuccess, Callback<const Json&> onFailure);
  void DeleteLocalData() const;  // the round in progress
  // The preference that is there while the player is away in the middle of a question.
  std::string suspensionMark() const { return "isRoundSuspended" + std::to_string(id); }

  bool IsTie() const { return myScore == opponent.score; }
  bool IsLosing() const { return myScore < opponent.score; }
  bool hasEnded() const { return state >= GameState::GIVE_UP && state <= GameState::OPPONENT_EXPIRED; }
  bool isMyTurn() const { return state == GameState::CAN_PLAY_FIRST || state == GameState::CAN_PLAY_SECOND; }

 protected:
  AbstractGame() = default;
};

}  // namespace velmora
