#pragma once
#include "server/world.h"

namespace velmora::server {

// What the members of a clan hear of each other, in one line of time: messages and events, kept for those who
// come later.

// Tells the members who are there and keeps it for the others. `about` names players by their ids:
// "clan_member" is whom it is about, or "player" when that one is no member, "clan_leader" who did it.
// Returns the event as it was told.
Json tellClan(World& world, int64_t clan, Event event, Json about);
void callMembers(World& world, int64_t clan, const Json& event);  // those who are there, and keeps nothing
// What a member has published to the others. Phones in other languages than the topic's hear it from here.
void keepClanMessage(World& world, const std::string& topic, const Json& message);

int64_t timeOf(const Json& message);  // when a player has written it, maybe long before it came

// "new_messages" and "new_events" as clients read them when they load their clan.
Json clanFeed(World& world, const Player& player);
void seeClanFeed(World& world, Player& player);  // from then on the player has seen them
void forgetFormerEntries(World& world);          // those that are too old for it
struct Unseen {
  int messages = 0, events = 0;
};
Unseen unseenIn(World& world, const Player& player);

// Whoever asks to be let in is an entry of the feed until a leader answers. 0: that player doesn't ask.
int64_t joinRequest(World& world, int64_t clan, int64_t player);
void endJoinRequest(World& world, int64_t id);
void endJoinRequestsOf(World& world, int64_t player);  // to all clans

}  // namespace velmora::server
