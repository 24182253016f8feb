#pragma once
#include "server/world.h"

// How tournaments look to a client.
namespace velmora::server {

// As the player of that seat sees it. Lists and events tell status and end plainly, replies enciphered.
Json tournamentView(World& world, const Tournament& tournament, const Seat& seat);
Json sealedTournament(World& world, const Tournament& tournament, const Seat& seat);
// Something that the player of a seat hears `about` another one, or about themselves.
Json tournamentEvent(World& world, const Tournament& tournament, const Seat& seat, const Seat& about);

// What the client is told about the rules, prizes and entries.
Json tournamentConfig(const Player& player);

}  // namespace velmora::server
