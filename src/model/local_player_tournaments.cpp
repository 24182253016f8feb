/*
 * Keeps the signed-in player's tournament list in step with the server. A full reply rebuilds the
 * list, a reply about one tournament overwrites its entry in place, and a pushed event replaces
 * the entry and moves it to the end. Entries are matched by id, and news of an id that isn't
 * listed changes no entry. The status comes from the reply and, when the full list is parsed, also
 * from the game file saved for this player.
 */
#include <algorithm>

#include "config/app_constants.h"
#include "config/server_flags.h"
#include "core/file_helper.h"
#include "core/files.h"
#include "core/utils.h"
#include "model/local_player.h"
#include "storage/game_file.h"

namespace velmora {

namespace {

// What the list shows: a tournament that the player has played only waits, and one whose time is over will
// soon end.
std::string TournamentStatusOf(const Json& json) {
  auto status = json["status"].toText("");
  if (status != AppConstants::statePlaying) return status;
  if (json["my_turn_played"].toBool(false) || json["my_gave_up"].toBool(false))
    return std::string(AppConstants::stateWaitingForResult);
  // Despite its name, remaining_time is a point in time, so a negative difference means that it
  // has passed.
  if (Utils::SecondsUntil(json["remaining_time"].toInt64(0)) < 0)
    return std::string(AppConstants::stateQueuedForExpiring);
  return status;
}

std::string fileOf(int64_t tournament) { return "TournamentGames/" + std::to_string(tournament) + ".bin"; }

// The server knows nothing of a game that this device still has to send.
void recallUnsent(TournamentGameCellData& listed, int64_t player) {
  using namespace AppConstants;
  if (listed.status != statePlaying && listed.status != stateQueuedForExpiring) return;
  const auto saved = GameFile(fileOf(listed.id), player).Load();
  // Either sign is enough: time_left 0 counts as played out, and time_left 12 counts only with
  // needs_sync. A missing time_left reads as 0. Time left and no mark means that the game is still
  // going on.
  if (!saved || ((*saved)["time_left"].toInt(0) > 0 && !(*saved)["needs_sync"].toBool(false))) return;
  listed.my_score = (*saved)["correct_answers_count"].toInt(0);
  listed.status = stateSync;
}

auto find(std::vector<TournamentGameCellData>& list, int64_t id) {
  return std::find_if(list.begin(), list.end(), [id](const auto& one) { return one.id == id; });
}

// Only the leader stays on the list: one of those before, or the player of the event.
std::vector<tournament::Player> leader(TournamentGameCellData old, const Json& event) {
  if (!event["player"].empty()) {
    const tournament::Player heard(event["player"]);
    // Taken out before being added again, so that nobody is in the list twice and the newer result
    // is the one compared.
    std::erase_if(old.players, [&](const auto& each) { return each.player.id == heard.player.id; });
    old.players.push_back(heard);
  }
  if (old.players.empty()) return {};
  return {old.leader()};
}

}  // namespace

void LocalPlayer::ParseTournaments(const Json& json) {
  tournaments.clear();
  for (const auto& element : json.items()) {
    tournaments.emplace_back(element);
    tournaments.back().status = TournamentStatusOf(element);
    recallUnsent(tournaments.back(), id);
  }
}

void LocalPlayer::UpdateTournamentGameState(const Json& reply) {
  const Json& json = reply["data"]["tournament"];
  auto listed = find(tournaments, json["id"].toInt64(0));
  if (listed == tournaments.end()) return;
  // Saved before the assignment overwrites the entry, because the players known so far are to
  // outlast this reply.
  auto players = std::move(listed->players);
  *listed = TournamentGameCellData(json);
  listed->status = TournamentStatusOf(json);
  listed->players = std::move(players);
}

void LocalPlayer::ApplyTournamentPush(const Json& event, bool allAttended) {
  auto listed = find(tournaments, event["tournament_id"].toInt64());
  if (listed == tournaments.end()) return;
  // Moved out by value, since the erase ends the iterator and the values are still needed for the
  // new entry.
  auto old = std::move(*listed);
  tournaments.erase(listed);

  auto& fresh = tournaments.emplace_back(event);
  fresh.id = old.id;
  fresh.status = old.status;
  fresh.size = old.size;
  // Without a count in the event one more has joined: 3 before makes 4. When all have attended, it
  // is the full size.
  fresh.joined = allAttended ? old.size : event["joined"].toInt(old.joined + 1);
  // 0 means that no time was known, and then the event's own stays.
  if (allAttended && old.remaining_time != 0) fresh.remaining_time = old.remaining_time;
  fresh.my_score = old.my_score;
  fresh.my_gave_up = old.my_gave_up;
  fresh.players = leader(old, event);
}

void LocalPlayer::UpdateTournamentGameState(const Json& event, bool finished, bool started) {
  isOutdated = true;  // the reply that brings it may be on its way, and older
  auto listed = find(tournaments, event["tournament_id"].toInt64());
  if (listed == tournaments.end()) return;
  auto old = std::move(*listed);
  tournaments.erase(listed);

  auto& fresh = tournaments.emplace_back(event);
  fresh.id = old.id;
  fresh.my_gave_up = old.my_gave_up;
  fresh.players = leader(old, event);
  if (finished) {
    takeKnownTotals(event);
    fresh.status = AppConstants::stateFinished;
  }
  if (started) {
    fresh.joined = event["size"].toInt(old.size);
    fresh.status = AppConstants::statePlaying;
    // The event may have waited for somebody who listens.
    fresh.remaining_time = event["remaining_time"].toInt64(Utils::Now() + ServerFlags::tournamentTotalTime);
  }
}

// Goes by the list as it stands, so the file of a tournament that is no longer listed stays where
// it is.
void LocalPlayer::DeleteFinishedTournamentFiles() const {
  for (const auto& tournament : tournaments)
    if (tournament.status == AppConstants::stateFinished)
      FileHelper::DeleteFile(Files::dataFolder() + "/" + fileOf(tournament.id));
}

}  // namespace velmora
