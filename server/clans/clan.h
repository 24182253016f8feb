#pragma once
#include <cstdint>
#include <string>

#include "server/edition.h"

namespace velmora::server {

constexpr int kClanGameMembers = 10;                      // that a clan needs to play against another
constexpr int kWonClanPoints = 30, kTiedClanPoints = 10;  // for a game against another clan

// Who belongs to it is a field of each player.
struct Clan {
  static constexpr const char* kTable = "clans";

  int64_t id = 0;
  std::string title, description;
  Edition edition = Edition::Arabic;
  bool open = true;  // whoever has come far enough may join; else a leader decides
  int minLevel = 0;
  int64_t owner = 0;
  int size = 0;  // members; without any it has ended, and only its name is still told
  int coins = 0;
  int64_t foundedAt = 0, updatedAt = 0;
  int64_t seeksSince = 0;  // looks for another clan to play against; 0: it doesn't
  int64_t game = 0;        // against another clan, that runs

  // What its games against other clans have come to.
  int score = 0;
  int won = 0, tied = 0, lost = 0, perfect = 0;
  int correct = 0;  // right answers in them

  bool operator==(const Clan&) const = default;
};

template <class Visit>
void fields(Clan& c, Visit visit) {
  visit("title", c.title);
  visit("description", c.description);
  visit("edition", c.edition);
  visit("open", c.open);
  visit("min_level", c.minLevel);
  visit("owner", c.owner);
  visit("size", c.size);
  visit("coins", c.coins);
  visit("founded_at", c.foundedAt);
  visit("updated_at", c.updatedAt);
  visit("seeks_since", c.seeksSince);
  visit("game", c.game);
  visit("score", c.score);
  visit("won", c.won);
  visit("tied", c.tied);
  visit("lost", c.lost);
  visit("perfect", c.perfect);
  visit("correct", c.correct);
}

}  // namespace velmora::server
