/*
 * Reads an opponent through ParseUser, after which the game's own score, if sent, replaces the one
 * read there.
 */
#include "model/opponent.h"

#include "model/local_player.h"

namespace velmora {

void Opponent::ParseOpponent(const Json& json) {
  if (json.empty()) return SetRandomOpponentName();
  ParseUser(json);
  score = json["opponent_score"].toInt(score);
}

void Opponent::CheckIsFriend() { isFriend = LocalPlayer::GetInstance().IsFriend(id); }

}  // namespace velmora
