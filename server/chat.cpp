/*
 * Stores the private messages that the broker has let through and answers the requests to read,
 * erase, block and unblock. A message is one row for both players, with a seen mark for the
 * recipient and an erased mark for each side, so erasing hides rows and deletes none. Blocks are
 * rows as well, but the broker's plug-in enforces them from its own copy, so it has to be told
 * after each change.
 */
#include "server/chat.h"

#include <algorithm>

#include "server/call.h"
#include "server/clans/clan_feed.h"
#include "server/net/hearing.h"
#include "server/repetition.h"

namespace velmora::server {

void keepMessage(World& world, const std::string& topic, const Json& message) {
  if (comesAgain(world, message["sender"].toInt64(0), message["message_id"].toText(""))) return;
  if (message["type"].toInt() == static_cast<int>(Event::CLAN_MESSAGE))
    return keepClanMessage(world, topic, message);
  const auto text = message["message"]["text"].toText("");
  // The copy published at the end carries the row's id, a member that the broker refuses from
  // players. Without this check a copy heard again would be stored and published once more.
  const bool passedOn = message.has("id");  // players can't send one
  if (text.empty() || passedOn) return;
  const auto &sender = world.player(message["sender"].toInt64(0)),
             &recipient = world.player(message["recipient"].toInt64(0));
  const auto kept =
      world.row("INSERT INTO messages (sender, recipient, text, at) VALUES (?, ?, ?, ?) RETURNING id",
                {sender.id, recipient.id, text, timeOf(message)});
  // Whoever answers has read what came before.
  world.run("UPDATE messages SET seen = 1 WHERE sender = ? AND recipient = ? AND at <= ? AND NOT seen",
            {recipient.id, sender.id, timeOf(message)});
  if (!recipient.bot) world.publishTo("player", recipient.id, Json(message).set("id", kept["id"]), topic);
}

namespace {

Json fetch(Call& call) {
  auto me = call.me().id, other = call.id("player_id");
  constexpr int kMost = 100;
  // A length of 500 becomes 100, and 0 becomes 1.
  int length = std::clamp(call.form["length"].toInt(20), 1, kMost);
  auto messages = call.world.rows(
      "SELECT id, text, sender AS sender_id, at AS created_at FROM messages WHERE (sender = ? AND recipient "
      "= ? AND NOT "
      "sender_erased) OR (recipient = ? AND sender = ? AND NOT recipient_erased) ORDER BY id DESC LIMIT ? "
      "OFFSET ?",
      {me, other, me, other, length, std::max(0, call.form["start"].toInt(0))});
  // Marks the whole conversation as seen, also what lies outside the page just fetched.
  call.world.run("UPDATE messages SET seen = 1 WHERE recipient = ? AND sender = ? AND NOT seen", {me, other});
  return Json::object({{"messages", Json::array(messages)}});
}

// For the one who asks; the other keeps the conversation.
Json erase(Call& call) {
  auto me = call.me().id, other = call.id("player_id");
  call.world.run("UPDATE messages SET sender_erased = 1 WHERE sender = ? AND recipient = ?", {me, other});
  // Seen as well, so that nothing erased stays unread.
  call.world.run("UPDATE messages SET recipient_erased = 1, seen = 1 WHERE recipient = ? AND sender = ?",
                 {me, other});
  return {};
}

Json block(Call& call) {
  const auto& other = call.world.player(call.id("player_id"));
  // Blocking somebody twice leaves one row and is no error.
  call.world.run("INSERT OR IGNORE INTO blocks VALUES (?, ?)", {call.me().id, other.id});
  tellBroker(call.world, call.me().id);
  return {};
}

Json unblock(Call& call) {
  call.world.run("DELETE FROM blocks WHERE player = ? AND blocked = ?", {call.me().id, call.id("player_id")});
  tellBroker(call.world, call.me().id);
  return {};
}

}  // namespace

// None of these is open, since each handler needs the signed-in player.
std::vector<Route> chatRoutes() {
  return {{"/player/messages", fetch},
          {"/player/messages/delete", erase},
          {"/player/block", block},
          {"/player/unblock", unblock}};
}

}  // namespace velmora::server
