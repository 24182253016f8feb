/*
 * Remembers in `outcomes` what a player's request has led to. `once` looks there first and runs
 * the task just when nothing is found, then keeps the result for the next time.
 */
#include "server/repetition.h"

namespace velmora::server {

Json ledTo(Call& call, const std::string& request) {
  auto kept = call.world.row("SELECT outcome FROM outcomes WHERE player = ? AND request = ?",
                             {call.me().id, request});
  // A missing row and a row without an outcome both become an empty value.
  return Json::parse(kept["outcome"].toText("null")).value_or(Json());
}

void keep(Call& call, const std::string& request, const Json& outcome) {
  constexpr int64_t kKept = 7 * kDay;
  if (request.empty()) return;
  // Clears the player's own rows after seven days, whenever something new is kept.
  call.world.run("DELETE FROM outcomes WHERE player = ? AND at < ?", {call.me().id, now() - kKept});
  call.world.run("INSERT OR REPLACE INTO outcomes VALUES (?, ?, ?, ?)",
                 {call.me().id, request, outcome.dump(), now()});
}

// A task that returns an empty value runs again next time, as does one with an empty `request`.
Json once(Call& call, const std::string& request, Json (*task)(Call&)) {
  Json outcome = ledTo(call, request);
  if (outcome.isNull()) keep(call, request, outcome = task(call));
  return outcome;
}

std::string tap(const Call& call) {
  auto id = call.text("request_id");
  return id.empty() ? id : std::string(call.path) + " " + id;
}

bool comesAgain(World& world, int64_t writer, const std::string& messageId) {
  constexpr const char* kKeep = "INSERT OR IGNORE INTO outcomes (player, request, at) VALUES (?, ?, ?)";
  // An id seen before is ignored by the insert, so no row changes.
  return !messageId.empty() && !world.run(kKeep, {writer, "message " + messageId, now()});
}

}  // namespace velmora::server
