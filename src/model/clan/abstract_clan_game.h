#pragma once
#include <cstdint>
#include <string>

#include "model/clan/abstract_clan_model.h"

namespace velmora {

enum class ClanGameResult : int { Win = 1, Tie = 0, Lose = -1, UNFINISHED = -2 };

// A game between two clans, as a clan lists it.
class AbstractClanGame {
 public:
  static constexpr const char* CLAN_GAME_WAITING_FOR_ACCEPTATION = "WAITING_FOR_ACCEPTATION";
  static constexpr const char* CLAN_GAME_PLAYING = "PLAYING";
  static constexpr const char* GAME_FINISHED = "FINISHED";
  static constexpr const char* GAME_EXPIRED = "EXPIRED";

  int64_t gameId = 0;
  AbstractClanModel myClan, opponent;
  int myClanScore = 0, opponentClanScore = 0;
  std::string state = CLAN_GAME_WAITING_FOR_ACCEPTATION;
  int64_t createdAt = 0, updatedAt = 0, endingTime = 0;  // server time
  ClanGameResult result = ClanGameResult::UNFINISHED;

  AbstractClanGame() = default;                                // while the clan waits for an opponent
  AbstractClanGame(const Json& game, AbstractClanModel clan);  // throws JsonError when something is missing
  virtual ~AbstractClanGame() = default;

  bool IsFinished() const { return state == GAME_EXPIRED || state == GAME_FINISHED; }
  bool HasTimeLeft() const;
  void UpdateResult();
  void FetchGame(Reply onSuccess, Reply onFailure) const;  // with its rounds
};

}  // namespace velmora
