/*
 * Turns the state of a player or a clan into plain text, so that two moments can be compared with
 * one equality and a difference can be read line by line. Both recordsOf functions fill a Records
 * and return its text; whatever is to be compared has to be noted there.
 */
#pragma once
#include <algorithm>
#include <set>
#include <sstream>

#include "model/clan/clan_model.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"

namespace velmora {

// What the game knows, a line each and in the same order, so that two of them can be compared.
class Records {
 public:
  template <class... Values>
  void note(const Values&... values) {
    // The space after each value keeps neighbours apart: 1 and 23 must not read like 12 and 3.
    std::ostringstream line;
    ((line << values << ' '), ...);
    lines_.insert(line.str());
  }
  std::string text() const {
    std::string all;
    for (const auto& line : lines_) all += line + "\n";
    return all;
  }

 private:
  // Sorts the lines as text, so the order in which friends or games arrive makes no difference.
  // Being a multiset, it keeps equal lines, and something listed twice still shows.
  std::multiset<std::string> lines_;
};

inline std::string recordsOf(const LocalPlayer& player) {
  Records all;
  auto note = [&](const auto&... values) { all.note(values...); };
  note("coins", player.coin->amount);
  note("level", player.level, player.currentXp, player.maxXp);
  note("score", player.score);
  note("name", player.username, player.email, player.phoneNumber);
  for (const auto& one : player.friends) note("friend", one.id);
  for (const auto& game : player.games)
    note("game", game->id, "state", static_cast<int>(game->state), "against", game->opponent.id,
         game->myScore, game->opponent.score, "unread", std::max(game->unseenMessages, 0));
  for (const auto& one : player.tournaments)
    note("tournament", one.id, one.status, one.joined, one.my_score, one.my_gave_up);
  // The role is read only with a clan, as there need not be one otherwise.
  if (player.HasClan()) note("clan", player.clan->id, static_cast<int>(player.clanRole.value()));
  return all.text();
}

inline std::string recordsOf(const ClanModel& clan) {
  Records all;
  all.note("clan", clan.id, clan.title, clan.coins);
  for (const auto& member : clan.members)
    all.note("member", member->id, static_cast<int>(member->role), member->isActive);
  // Without a current game there is no line at all, so a game that begins or ends changes the text
  // too.
  if (clan.currentGame) all.note("game", clan.currentGame->gameId, clan.currentGame->state);
  return all.text();
}

}  // namespace velmora
