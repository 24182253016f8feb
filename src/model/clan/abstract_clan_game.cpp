/*
 * Reads a game between two clans, derives its result from the state and the scores, and requests
 * the game from the server.
 */
#include "model/clan/abstract_clan_game.h"

#include "config/request_names.h"
#include "config/server_paths.h"
#include "core/utils.h"

namespace velmora {

AbstractClanGame::AbstractClanGame(const Json& game, AbstractClanModel clan)
    : gameId(game["id"].toInt64()),
      myClan(std::move(clan)),
      opponent(game["opponent"]),
      myClanScore(game["my_score"].toInt()),
      opponentClanScore(game["opponent_score"].toInt()),
      state(game["state"].toText()),
      createdAt(game["created_at"].toInt64()),
      updatedAt(game["updated_at"].toInt64()),
      endingTime(game["ending_time"].toInt64()) {
  // Comes last, as it needs the state and both scores.
  UpdateResult();
}

// With less than a whole second left the time counts as over.
bool AbstractClanGame::HasTimeLeft() const { return Utils::SecondsUntil(endingTime) >= 1; }

// The result is stored, so call this again after changing the state or a score.
void AbstractClanGame::UpdateResult() {
  // Every question of a game answered rightly: nobody could have done better.
  constexpr int kPerfect = 190, kPerfectTwice = 380;
  using enum ClanGameResult;
  // Finished at 120 to 150 is Lose, 150 to 150 is Tie, but 190 to 190 is Win.
  if (!IsFinished())
    result = UNFINISHED;
  else if (myClanScore != opponentClanScore)
    result = myClanScore < opponentClanScore ? Lose : Win;
  else
    result = myClanScore == kPerfect || myClanScore == kPerfectTwice ? Win : Tie;
}

void AbstractClanGame::FetchGame(Reply onSuccess, Reply onFailure) const {
  request(ServerPaths::clanGameFetch, {{"game_id", gameId}}, RequestNames::clanGameFetch, onSuccess,
          onFailure);
}

}  // namespace velmora
