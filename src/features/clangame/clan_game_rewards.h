#pragma once
#include <array>

#include "config/clan_reward_item.h"
#include "model/clan/abstract_clan_game.h"

namespace velmora {

// A clan game that is over, and what it brings to the player, who has yet to take it.
class ClanGameRewards {
 public:
  AbstractClanGame clanGame;
  std::array<ClanRewardItem, 3> rewards;  // for the clan's score, the player's experience and coins

  explicit ClanGameRewards(const Json& event);  // throws JsonError when something is missing
  void ClaimReward(Reply onSuccess, Reply onFailure) const;
};

}  // namespace velmora
