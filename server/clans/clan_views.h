#pragma once
#include "server/world.h"

// How clans and their members look to a client.
namespace velmora::server {

Json clanSummary(const Clan& clan);  // as everything shows it that only mentions the clan
Json clanWords(const Clan& clan);    // and what it says about itself
Json memberView(World& world, const Player& player);
Json clanView(World& world, const Clan& clan);  // with its members, the highest score first
Json clanData(World& world, const Clan& clan, const Player& viewer);  // as the "data" of a reply
// Whether the player may begin a round of the clan's game, and why not.
Json addMayPlay(World& world, const Player& player, Json data);

int rankOf(World& world, const Clan& clan);  // among those of its edition

}  // namespace velmora::server
