#include <mosquitto.h>
#include <mosquitto_broker.h>
#include <mosquitto_plugin.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <deque>
#include <map>
#include <set>
#include <string>
#include <string_view>

#include "core/chat_pace.h"
#include "core/json.h"
#include "server/net/events.h"
#include "server/net/signature.h"

// What the broker lets through, as a plug-in that it loads. The server may do everything. Players sign in
// with their id and chat token, hear their own topic and their clan's, and publish nothing but chat messages
// in their own name, as fast as people write, to those who haven't blocked them.
namespace {

using velmora::ChatPace;
using velmora::Json;
using namespace velmora::server;

constexpr std::string_view kServer = "server";
constexpr std::string_view kChatMembers[] = {"recipient", "type",   "message",   "timestamp",
                                             "content",   "sender", "message_id"};
constexpr uint32_t kLongestMessage = 8192;

struct Player {
  std::string clan;
  std::set<std::string> blocked;  // whom they don't want to hear
  int passwords = 0;              // how many they have had,
  std::string changedBy;          // and the session that has chosen the last
};

struct Client {
  std::string player, token;  // with which it has signed in
};

std::string secret;
std::map<std::string, Player, std::less<>> players;  // those with any of it, as the server tells them
bool told = false;                                   // it has
std::map<const mosquitto*, Client> clients;          // those that are connected
std::map<std::string, ChatPace> paces;               // by session: each device sends what was written on it
std::map<std::string, std::deque<size_t>> passedOn;  // by sender: hashes of the latest messages' ids

bool isTopic(std::string_view topic, std::string_view kind, std::string_view id) {
  for (const char* region : {kRegions.ar, kRegions.fa, kRegions.en})
    if (topic == std::string(region) + "/" + std::string(kind) + "/" + std::string(id)) return true;
  return false;
}

bool mayHear(const std::string& player, std::string_view topic) {
  auto known = players.find(player);
  return isTopic(topic, "player", player) || (known != players.end() && !known->second.clan.empty() &&
                                              isTopic(topic, "clan", known->second.clan));
}

bool isBlocked(const std::string& sender, const std::string& recipient) {
  auto known = players.find(recipient);
  return known != players.end() && known->second.blocked.contains(sender);
}

// The last question about a message, since it counts from then on. Whoever has missed the confirmation sends
// it again, maybe after others from another device. Former clients give their messages no id.
bool isNext(const Client& writer, const std::string& messageId) {
  using namespace std::chrono;
  constexpr size_t kRemembered = 100;
  auto& latest = passedOn[writer.player];
  const auto id = std::hash<std::string>{}(messageId);
  if (!messageId.empty() && std::ranges::find(latest, id) != latest.end()) return false;
  if (!paces[writer.token].allows(duration<double>(steady_clock::now().time_since_epoch()).count()))
    return false;
  latest.push_back(id);
  if (latest.size() > kRemembered) latest.pop_front();
  return true;
}

// A player who plays on two devices is gone when both are.
bool isLastOf(const std::string& player, const mosquitto* client) {
  return std::ranges::none_of(
      clients, [&](const auto& one) { return one.first != client && one.second.player == player; });
}

bool maySay(const Client& writer, std::string_view topic, std::string_view payload) {
  if (payload.size() > kLongestMessage) return false;
  auto message = Json::parse(payload).value_or(Json());
  // Clients act on more than a chat message has, such as "data" or "change_level".
  for (const auto& [name, value] : message.members())
    if (std::ranges::find(kChatMembers, name) == std::end(kChatMembers)) return false;
  if (message["sender"].toText("") != writer.player) return false;
  // As the server reads it: whoever has blocked "7" isn't reached as "07" either.
  const auto recipient = std::to_string(message["recipient"].toInt64(0));
  const auto id = message["message_id"].toText("");
  switch (static_cast<Event>(message["type"].toInt(-1))) {
    case Event::NEW_MESSAGE:
      return isTopic(topic, "player", recipient) && !isBlocked(writer.player, recipient) &&
             isNext(writer, id);
    case Event::CLAN_MESSAGE:
      return isTopic(topic, "clan", recipient) && mayHear(writer.player, topic) && isNext(writer, id);
    default:
      return false;
  }
}

// A new password ends all sessions but the one that has changed it.
bool isOver(std::string_view player, std::string_view token) {
  const auto known = players.find(player);
  if (known == players.end()) return false;
  const auto session = token.substr(0, token.find('.'));
  const auto end = std::min(session.find('-'), session.size());
  const std::string passwords(session.substr(std::min(end + 1, session.size())));
  return session.substr(0, end) != known->second.changedBy &&
         !isCurrent(std::atoi(passwords.c_str()), known->second.passwords);
}

int signIn(int, void* event, void*) {
  auto& attempt = *static_cast<mosquitto_evt_basic_auth*>(event);
  if (!attempt.username || !attempt.password) return MOSQ_ERR_AUTH;
  std::string_view name = attempt.username;
  bool known = name == kServer
                   ? same(attempt.password, sign(secret, kServer))
                   : told && isChatToken(secret, name, attempt.password) && !isOver(name, attempt.password);
  if (known) clients[attempt.client] = {attempt.username, attempt.password};
  return known ? MOSQ_ERR_SUCCESS : MOSQ_ERR_AUTH;
}

int signOut(int, void* event, void*) {
  clients.erase(static_cast<mosquitto_evt_disconnect*>(event)->client);
  return MOSQ_ERR_SUCCESS;
}

bool isAllowed(const std::string& name, const mosquitto_evt_acl_check& wish) {
  if (name == kServer) return true;
  const bool writes = wish.access == MOSQ_ACL_WRITE;
  const std::string_view payload(static_cast<const char*>(wish.payload), wish.payloadlen);
  if (writes && wish.retain) return false;
  // The last will comes when its client has signed out already.
  if (writes && isTopic(wish.topic, "player", name + "/status"))
    return payload == "0" && isLastOf(name, wish.client);
  const auto client = clients.find(wish.client);
  if (client == clients.end() || isOver(name, client->second.token)) return false;
  if (writes) return maySay(client->second, wish.topic, payload);
  return wish.access == MOSQ_ACL_UNSUBSCRIBE || mayHear(name, wish.topic);
}

int check(int, void* event, void*) {
  const auto& wish = *static_cast<mosquitto_evt_acl_check*>(event);
  const char* name = mosquitto_client_username(wish.client);
  return name && isAllowed(name, wish) ? MOSQ_ERR_SUCCESS : MOSQ_ERR_ACL_DENIED;
}

// {"7": {"clan": 3, "blocks": [5], "passwords": 2, "changed_by": "k3f9"}}
int learn(int, void* event, void*) {
  const auto& news = *static_cast<mosquitto_evt_control*>(event);
  auto message = Json::parse({static_cast<const char*>(news.payload), news.payloadlen}).value_or(Json());
  for (const auto& [id, about] : message.members()) {
    Player player;
    if (about["clan"].toInt64(0)) player.clan = about["clan"].toText();
    for (const auto& blocked : about["blocks"].items()) player.blocked.insert(blocked.toText(""));
    player.passwords = about["passwords"].toInt(0);
    player.changedBy = about["changed_by"].toText("");
    if (player.clan.empty() && player.blocked.empty() && player.passwords == 0)
      players.erase(id);
    else
      players[id] = std::move(player);
  }
  told = true;
  return MOSQ_ERR_SUCCESS;
}

}  // namespace

extern "C" {

int mosquitto_plugin_version(int count, const int* versions) {
  for (int i = 0; i < count; ++i)
    if (versions[i] == 5) return 5;
  return -1;
}

int mosquitto_plugin_init(mosquitto_plugin_id_t* id, void**, mosquitto_opt* options, int count) {
  for (int i = 0; i < count; ++i)
    if (!std::strcmp(options[i].key, "secret")) secret = options[i].value;
  if (secret.empty()) return MOSQ_ERR_INVAL;
  if (int failed = mosquitto_callback_register(id, MOSQ_EVT_BASIC_AUTH, signIn, nullptr, nullptr))
    return failed;
  if (int failed = mosquitto_callback_register(id, MOSQ_EVT_DISCONNECT, signOut, nullptr, nullptr))
    return failed;
  if (int failed = mosquitto_callback_register(id, MOSQ_EVT_ACL_CHECK, check, nullptr, nullptr))
    return failed;
  return mosquitto_callback_register(id, MOSQ_EVT_CONTROL, learn, "$CONTROL/velmora/players", nullptr);
}

int mosquitto_plugin_cleanup(void*, mosquitto_opt*, int) { return MOSQ_ERR_SUCCESS; }
}
