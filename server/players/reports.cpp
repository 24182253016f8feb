/*
 * Stores a report of a player's name, a clan's name or a chat, and thanks the sender in the
 * language of the call. The three handlers look up what is reported, and keepReport writes the row
 * before the reply is built.
 */
#include "server/call.h"

// What players find wrong with each other. The reports are kept for the game's makers to read.
namespace velmora::server {

namespace {

// The values are given without column names, so their order must match the table's. The kind tells
// what the id refers to: a clan for "clan name", otherwise a player.
void keepReport(Call& call, const char* kind, int64_t reported) {
  call.world.run("INSERT INTO reports VALUES (?, ?, ?, 0, ?)", {call.me().id, kind, reported, now()});
}

Json reportName(Call& call, const char* kind, int64_t reported) {
  static constexpr Phrase kThanks{"شكرا لك", "ممنون", "Thank you"};
  static constexpr Phrase kWhatNext{"سنراجع هذا الاسم.", "این نام را بررسی می‌کنیم.",
                                    "We will look at this name."};
  keepReport(call, kind, reported);
  return Json::object({{"message", Json::object({{"title", kThanks.in(call.edition)},
                                                 {"message", kWhatNext.in(call.edition)}})}});
}

Json reportPlayer(Call& call) {
  return reportName(call, "name", call.world.player(call.id("reported_user_id")).id);
}
Json reportClan(Call& call) {
  return reportName(call, "clan name", call.world.clan(call.id("reported_clan_unique_id")).id);
}

// Records the other player and the time, but none of the messages. Its reply has no title, unlike
// that for names.
Json reportChat(Call& call) {
  static constexpr Phrase kThanks{"شكرا لك، سنراجع هذه المحادثة.",
                                  "ممنون، این گفتگو را بررسی می‌کنیم.",
                                  "Thank you, we will look at this conversation."};
  keepReport(call, "chat", call.world.player(call.id("reported_user_id")).id);
  return Json::object({{"message", Json::object({{"message", kThanks.in(call.edition)}})}});
}

}  // namespace

std::vector<Route> reportRoutes() {
  return {{"/users/report", reportPlayer}, {"/clan/report", reportClan}, {"/chats/report", reportChat}};
}

}  // namespace velmora::server
