#pragma once
#include "server/scores.h"

// Coins that members give their clan. They buy tickets to its games and bring experience.
namespace velmora::server {

std::string donationBoard(int64_t clan);                           // 0: of all clans together
int donatedBy(World& world, const Player& player, Period period);  // whatever clan it was
int donatedTo(World& world, int64_t clan, const Player& player, Period period);
struct Donor {
  int64_t player = 0;  // 0: nobody has given anything
  int coins = 0;
};
Donor bestDonor(World& world, int64_t clan, Period period);

bool canDonate(World& world, const Player& player, int coins);
// Refuses more than a day's donations or more than the player has. Returns what the client is told about the
// player.
Json donate(World& world, Player& player, int coins);

}  // namespace velmora::server
