/*
 * Plays out whole tournaments in memory: in each round it draws who enters, gives everyone a
 * score, and pays the places in groups of ten. Only the players change.
 */
#include "server/tournaments/tournament_people.h"

#include <algorithm>

#include "server/tournaments/tournaments.h"

namespace velmora::server {

namespace {

struct Entrant {
  Player* player;
  int score;
};

// Right answers, and who was faster with as many.
int play(const Player& player, Luck& luck) {
  // The random part stays below one right answer, so it merely splits ties: 8 right give 8000 to
  // 8999, 7 right at most 7999.
  int right = 0;
  for (size_t i = 0; i < kTournamentQuestions; ++i) right += luck.inHundred(player.skill);
  return 1000 * right + luck.below(1000);
}

}  // namespace

void holdTournaments(std::vector<Player*> people, int rounds, Luck& luck) {
  std::erase_if(people, [](const Player* player) { return player->level < kTournamentLevel; });
  while (rounds--) {
    std::vector<Entrant> entrants;
    // The level is the chance in a hundred to enter, held between 10 and 60: level 8 enters with
    // 10, level 75 with 60.
    for (auto* player : people)
      if (luck.inHundred(std::clamp(player->level, 10, 60)))
        entrants.push_back({player, play(*player, luck)});
    mix(entrants, [&](int limit) { return luck.below(limit); });
    // The last ten are sorted with the best at the back, so popping from there pays place 0 first.
    // Of 35 entrants, 30 play and five go without.
    while (entrants.size() >= kSeats) {
      std::sort(entrants.end() - kSeats, entrants.end(),
                [](const Entrant& a, const Entrant& b) { return a.score < b.score; });
      for (size_t place = 0; place < kSeats; ++place, entrants.pop_back())
        payPlace(*entrants.back().player, place);
    }
  }
}

}  // namespace velmora::server
