#pragma once
#include "server/call.h"

namespace velmora::server {

// What a request that costs or brings something has led to is kept for a while: when its reply got lost, it
// comes once more and is answered as the first time. It is known by what it names, such as "round 51", and
// where it names nothing by the `request_id` that the client makes for each tap. An equal form says nothing:
// two random games are two.
Json ledTo(Call& call, const std::string& request);  // an empty value the first time
void keep(Call& call, const std::string& request, const Json& outcome);
// Does it, unless the request has led to something before: then that is the answer again.
Json once(Call& call, const std::string& request, Json (*task)(Call&));
// By its path and `request_id`; empty when it has none, and then nothing is kept.
std::string tap(const Call& call);
// A message on the real-time channel, by the id that its writer has given it, if any. The broker drops what
// has come before, unless it has died meanwhile.
bool comesAgain(World& world, int64_t writer, const std::string& messageId);

}  // namespace velmora::server
