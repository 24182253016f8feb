#pragma once
#include "server/world.h"

// All that the server does because its time has come, in one list: whoever looks at the clock puts an entry
// here instead of a thread or a search of its own. It is kept in the database, so a server that was off makes
// up for what fell due meanwhile.
namespace velmora::server {

// Stored: a new kind goes at the end, and gets what it does in due.cpp.
enum class Due { Game, Review, Day, Tournament, ClanRequest, ClanInvitation, Clan, ClanOpponent, ClanGame };

// Milliseconds: what comes so much later never overtakes the reply that made room for it.
constexpr int kAfterReply = 150;

// For the thing of that kind with that id, in place of what was planned for it. 0: nothing more.
void plan(World& world, Due kind, int64_t id, int64_t unixMilliseconds);
// For each game, tournament and search for a clan's opponent that runs without an entry: it would never end.
void planWhatRuns(World& world);

// Does the oldest entry whose time has come, as one piece of work. False when there is none. One that fails
// by itself is given up; when nothing can be written the entry stays, and this throws a DatabaseClosed.
bool doWhatIsDue(World& world);
int64_t untilNextDue(World& world);  // in milliseconds, a minute at the most

}  // namespace velmora::server
