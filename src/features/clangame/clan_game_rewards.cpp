/*
 * Turns the server's event about a finished clan game into a game with its result and three
 * rewards, and claims them on request.
 */
#include "features/clangame/clan_game_rewards.h"

#include "config/request_names.h"
#include "config/server_paths.h"

namespace velmora {

ClanGameRewards::ClanGameRewards(const Json& event)
    : rewards{{{CLAN_REWARD_SCORE, event["clan_added_score"].toInt()},
               {CLAN_REWARD_XP, event["added_xp"].toInt()},
               {CLAN_REWARD_COIN, event["added_coins"].toInt()}}} {
  clanGame.state = AbstractClanGame::GAME_EXPIRED;
  clanGame.gameId = event["game_id"].toInt64();
  clanGame.myClanScore = event["my_score"].toInt();
  clanGame.opponentClanScore = event["opponent_clan_score"].toInt();
  clanGame.myClan.title = event["my_clan_name"].toText();
  clanGame.opponent.title = event["opponent_clan_name"].toText();
  // Comes last, since the result depends on the scores set above.
  clanGame.UpdateResult();
}

// Only the game's id is sent; the amounts in rewards aren't part of the claim.
void ClanGameRewards::ClaimReward(Reply onSuccess, Reply onFailure) const {
  request(ServerPaths::clanGameClaim, {{"game_id", clanGame.gameId}}, RequestNames::clanGameReward, onSuccess,
          onFailure);
}

}  // namespace velmora
