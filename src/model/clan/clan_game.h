#pragma once
#include <memory>
#include <vector>

#include "model/clan/abstract_clan_game.h"
#include "model/clan/clan_round_model.h"

namespace velmora {

// A game between two clans with its rounds. All screens of it share one.
//
//   auto game = std::make_shared<ClanGame>(reply["data"], listed->myClan);  // to a FetchGame
class ClanGame : public AbstractClanGame {
 public:
  std::vector<std::shared_ptr<ClanRoundModel>> rounds;

  // Rounds that this device has kept are in it as they were left. Throws JsonError when something is missing.
  ClanGame(const Json& data, AbstractClanModel clan);

  std::shared_ptr<ClanRoundModel> GetRoundById(int64_t id) const;  // or none
  bool HasFreeRounds() const;                                      // for the player's clan

  // While the game runs: from the rounds, since events bring no scores. The other clan's points stay hidden
  // until both sides have played a round.
  void RecalculateMyScore();
  void RecalculateOpponentScore();

  // Whether the player has still to send a round of that game, as of the last time when it was looked at.
  static bool HasUnsentRounds(int64_t gameId);
  void UpdateUnsentRoundCount() const;
};

}  // namespace velmora
