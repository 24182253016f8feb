/*
 * Keeps messages in a table until the client says that it has shown them or their time has run
 * out. inform() stores before it sends, because the row's id goes along as "event_id"; told()
 * deletes the row by that id. untold() puts the same id into what a load brings.
 */
#include "server/inbox.h"

#include "server/call.h"

namespace velmora::server {

int64_t keepForLoad(World& world, const Player& player, Event event, const Json& data) {
  constexpr const char* kKeep = "INSERT INTO inbox (player, type, data, at) VALUES (?, ?, ?, ?) RETURNING id";
  // Bots load nothing, so they get no row, and 0 stands for the id.
  if (player.bot) return 0;
  return world.row(kKeep, {player.id, static_cast<int>(event), data.dump(), now()})["id"].toInt64();
}

void inform(World& world, const Player& player, Event event, Json data) {
  const auto id = keepForLoad(world, player, event, data);
  world.send(player, event, data.set("event_id", id));
}

void tellOfCoins(World& world, const Player& player, const Phrase& title, const std::string& why, int coins) {
  constexpr Phrase kYouGot{"حصلت على ", "", "You got "}, kCoins{" عملة.", " سکه گرفتید.", " coins."},
      kFewCoins{" عملات.", kCoins.fa, kCoins.en};
  const auto in = [&](const Phrase& phrase) { return std::string(phrase.in(player.edition)); };
  // Arabic has its own plural for numbers that end in 03 to 10: 105 takes kFewCoins, 102 and 20
  // take kCoins.
  const std::string text = why + "\n" + in(kYouGot) + std::to_string(coins) +
                           in(coins % 100 > 2 && coins % 100 <= 10 ? kFewCoins : kCoins);
  keepForLoad(world, player, Event::MARKETING_EVENT,
              Json::object({{"title", in(title)}, {"text", text}, {"expired_at", now() + kWeek}}));
  // Sends the balance, not the gain, so the coins must have been added to the player before.
  world.send(player, Event::MARKETING_EVENT, Json::object({{"new_coin", player.coins}}));
}

std::vector<Json> untold(World& world, const Player& player) {
  // Without "expired_at" the comparison gives NULL, and the row stays.
  world.run("DELETE FROM inbox WHERE player = ? AND json_extract(data, '$.expired_at') < ?",
            {player.id, now()});
  auto rows = world.rows("SELECT id, type, at AS created_at, data FROM inbox WHERE player = ?", {player.id});
  for (auto& row : rows) {
    const bool isCard = row["type"].toInt() == static_cast<int>(Event::MARKETING_EVENT);
    row.set("data", Json::parse(row["data"].toText()).value().set(isCard ? "id" : "event_id", row["id"]));
    row.erase("id");
  }
  return rows;
}

namespace {

Json told(Call& call) {
  // The player is part of the condition, so nobody can delete another's message.
  call.world.run("DELETE FROM inbox WHERE id = ? AND player = ?", {call.id("event_id"), call.me().id});
  return {};
}

// A card's button has been pressed. The log counts the requests, and nothing else is to be done.
Json tapped(Call&) { return {}; }

}  // namespace

std::vector<Route> inboxRoutes() { return {{"/news/seen", told}, {"/news/click", tapped}}; }

}  // namespace velmora::server
