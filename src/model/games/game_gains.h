#pragma once
#include <map>

#include "config/players_own.h"
#include "core/json.h"

namespace velmora {

// What a match has brought the player at its end.
struct GameGains {
  int coins = 0, xp = 0;

  // By the match, for those of whose end the player has heard.
  static PlayersOwn<std::map<int64_t, GameGains>> Known;
  // An event about the match, or the reply to a round.
  static void Take(int64_t game, const Json& told) {
    if (told.has("added_coins")) (*Known)[game] = {told["added_coins"].toInt(0), told["added_xp"].toInt(0)};
  }
};
inline PlayersOwn<std::map<int64_t, GameGains>> GameGains::Known;

}  // namespace velmora
