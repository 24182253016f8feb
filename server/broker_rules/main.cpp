#include <mosquitto.h>
#include <mosquitto_broker.h>
#include <mosquitto_plugin.h>

#include <algorithm>
#include <cstring>
#include <map>
#include <string>
#include <string_view>

#include "core/json.h"
#include "server/signature.h"

// What the broker lets through, as a plug-in that it loads. The server may do everything. Players sign in
// with their id and chat token, hear their own topic and their clan's, and publish nothing but chat messages
// in their own name.
namespace {

using velmora::Json;
using namespace velmora::server;

constexpr std::string_view kServer = "server";
constexpr std::string_view kRegions[] = {"", "/international", "/international/mena"};
constexpr std::string_view kChatMembers[] = {"recipient", "type",    "message",
                                             "timestamp", "content", "sender"};
constexpr uint32_t kLongestMessage = 8192;
constexpr int kPlayerMessage = 101, kClanMessage = 103;

std::string secret;
std::map<std::string, std::string, std::less<>> clans;  // of players, as the server tells them

bool isTopic(std::string_view topic, std::string_view kind, std::string_view id) {
  for (auto region : kRegions)
    if (topic == std::string(region) + "/" + std::string(kind) + "/" + std::string(id)) return true;
  return false;
}

bool mayHear(const std::string& player, std::string_view topic) {
  auto clan = clans.find(player);
  return isTopic(topic, "player", player) || (clan != clans.end() && isTopic(topic, "clan", clan->second));
}

bool maySay(const std::string& player, std::string_view topic, std::string_view payload) {
  if (isTopic(topic, "player", player + "/status")) return payload == "0";  // the last will
  if (payload.size() > kLongestMessage) return false;
  auto message = Json::parse(payload).value_or(Json());
  // Clients act on more than a chat message has, such as "data" or "change_level".
  for (const auto& [name, value] : message.members())
    if (std::ranges::find(kChatMembers, name) == std::end(kChatMembers)) return false;
  if (message["sender"].toText("") != player) return false;
  auto recipient = message["recipient"].toText("");
  switch (message["type"].toInt(-1)) {
    case kPlayerMessage:
      return isTopic(topic, "player", recipient);
    case kClanMessage:
      return isTopic(topic, "clan", recipient) && mayHear(player, topic);
    default:
      return false;
  }
}

int signIn(int, void* event, void*) {
  auto& attempt = *static_cast<mosquitto_evt_basic_auth*>(event);
  if (!attempt.username || !attempt.password) return MOSQ_ERR_AUTH;
  std::string_view name = attempt.username;
  bool known = name == kServer ? same(attempt.password, sign(secret, kServer))
                               : isChatToken(secret, name, attempt.password);
  return known ? MOSQ_ERR_SUCCESS : MOSQ_ERR_AUTH;
}

int check(int, void* event, void*) {
  const auto& wish = *static_cast<mosquitto_evt_acl_check*>(event);
  const char* name = mosquitto_client_username(wish.client);
  if (!name) return MOSQ_ERR_ACL_DENIED;
  bool allowed = name == kServer;
  if (!allowed && (wish.access == MOSQ_ACL_SUBSCRIBE || wish.access == MOSQ_ACL_READ))
    allowed = mayHear(name, wish.topic);
  if (!allowed && wish.access == MOSQ_ACL_UNSUBSCRIBE) allowed = true;
  if (!allowed && wish.access == MOSQ_ACL_WRITE)
    allowed = maySay(name, wish.topic, {static_cast<const char*>(wish.payload), wish.payloadlen});
  return allowed ? MOSQ_ERR_SUCCESS : MOSQ_ERR_ACL_DENIED;
}

// {"7": 3}: player 7 is in clan 3. 0 is none.
int learnClans(int, void* event, void*) {
  const auto& news = *static_cast<mosquitto_evt_control*>(event);
  auto told = Json::parse({static_cast<const char*>(news.payload), news.payloadlen}).value_or(Json());
  for (const auto& [player, clan] : told.members()) {
    if (clan.toInt64(0))
      clans[player] = clan.toText();
    else
      clans.erase(player);
  }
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
  if (int failed = mosquitto_callback_register(id, MOSQ_EVT_ACL_CHECK, check, nullptr, nullptr))
    return failed;
  return mosquitto_callback_register(id, MOSQ_EVT_CONTROL, learnClans, "$CONTROL/velmora/clans", nullptr);
}

int mosquitto_plugin_cleanup(void*, mosquitto_opt*, int) { return MOSQ_ERR_SUCCESS; }
}
