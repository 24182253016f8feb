#pragma once
#include "server/world.h"

// What the server's own players do in games between clans, in clans of their own and in those of people: each
// takes a round when it suits them, and needs some minutes for it.
namespace velmora::server {

void letMembersPlay(World& world, ClanGame& game);  // sets anew when they do
void membersPlay(World& world, ClanGame& game);     // those whose time has come

}  // namespace velmora::server
