#pragma once
#include "server/world.h"

namespace velmora::server {

// What the members of a clan hear of each other: messages and events, kept for those who come later.

void setClan(World& world, Player& player, int64_t clan);  // 0 is none

// Tells the members who are there and keeps it for the others. `beside` is what stands next to the event's
// "data", such as a request's "join_type". Returns the event's id.
int64_t tellClan(World& world, int64_t clan, Event event, Json data, const Json& beside = {});
void keepClanMessage(World& world, const Json& message);  // what a member has published to the others
// "new_messages" and "new_events" as clients read them when they load their clan.
Json clanFeed(World& world, int64_t clan);

}  // namespace velmora::server
