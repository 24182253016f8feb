#pragma once
#include "server/world.h"

namespace velmora::server {

// Tells a player something that must not get lost: at once, if the client is there, and with each load until
// it says that the player has been told. For what nothing else would show later: refusals, removals, rewards,
// news.
void inform(World& world, const Player& player, Event event, Json data);
// The same for what clients know only from a load.
int64_t keepForLoad(World& world, const Player& player, Event event, const Json& data);

// Of coins that come while the player does something else: the counter knows them at once, and a card in the
// inbox, for a week, says why.
void tellOfCoins(World& world, const Player& player, const Phrase& title, const std::string& why, int coins);

// Rows of "type", "created_at" and "data", whose "event_id" is what the client answers with.
std::vector<Json> untold(World& world, const Player& player);

}  // namespace velmora::server
