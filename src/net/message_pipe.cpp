/*
 * Carries events to the listeners registered for their type. A message from the channel enters at
 * TriggerEvent, which deciphers its round if it has one and unwraps it; events made in the game
 * enter at CreateEvent. Both end in deliver, which updates the player's records and then calls the
 * listeners, or offers the event for holding when nobody listens. StartListening plays held events
 * back. The maps and the connection are shared without a lock, so everything has to run on one
 * thread.
 */
#include "net/message_pipe.h"

#include <deque>
#include <map>
#include <utility>

#include "config/app_constants.h"
#include "config/market_links.h"
#include "core/debug_log.h"
#include "core/push_event_type.h"
#include "engine/stage.h"
#include "engine/wall.h"
#include "net/game_link.h"
#include "net/mqtt.h"
#include "net/protected_answers.h"

namespace velmora::MessagePipe {

namespace {

std::map<PushEventType, std::vector<Listener>> listeners;
// Oldest first for each type. An entry may be empty, because looking one up with [] creates it.
std::map<PushEventType, std::deque<Json>> heldEvents;
Ref<Mqtt> mqtt;

std::string clanTopic() {
  auto clan = gameLink.clanId();
  return clan == 0 || clan == -1 ? "" : AppConstants::clanTopicPrefix + std::to_string(clan);
}

// Only once the player is known: the broker takes nobody else, and the connection keeps its credentials.
void connect() {
  auto id = gameLink.playerId();
  auto chatToken = gameLink.chatToken();
  // Callers can repeat this freely: an existing connection is kept, and a call before sign-in does
  // nothing, so a later one tries again.
  if (mqtt || id == -1 || chatToken.empty()) return;
  mqtt = Stage::get().single<Mqtt>("MQTT");
  mqtt->tunedIn = [] {
    gameLink.tunedIn();
    CreateEvent(PushEventType::TUNED_IN, Json::object(), false);
  };
  // Player 42 with the token "abc" and a device id starting with "f00" gives "42-abcf00".
  mqtt->ConnectMqtt(std::to_string(id) + "-" + chatToken + MarketLinks::GetDeviceId().substr(0, 3),
                    AppConstants::mqttHost, AppConstants::mqttPort, TriggerEvent);
  mqtt->SubscribeToTopic(AppConstants::playerTopicPrefix + std::to_string(id));
  if (auto topic = clanTopic(); !topic.empty()) mqtt->SubscribeToTopic(topic);
}

// Whether somebody who still lives listens.
bool isHeard(PushEventType type) {
  auto found = listeners.find(type);
  if (found == listeners.end()) return false;
  // If the dead still counted, deliver would call nobody and the event would be lost instead of
  // held.
  std::erase_if(found->second, [](const Listener& each) { return !each; });
  if (!found->second.empty()) return true;
  listeners.erase(found);
  return false;
}

void MessageCallBack(PushEventType type, Json event) {
  constexpr size_t kMost = 200;  // a screen that opens later asks the server for more
  if (!isHeld(type)) return;
  auto& held = heldEvents[type];
  held.push_back(std::move(event));
  // The 201st event pushes out the oldest.
  if (held.size() > kMost) held.pop_front();
}

// An event that is held hasn't reached takeEvent yet; that happens on playback, so the records
// take it once.
void deliver(PushEventType type, Json event) {
  if (!isHeard(type)) return MessageCallBack(type, std::move(event));
  const std::string name = "event " + nameOf(type);
  Wall::around(name, [&] { gameLink.takeEvent(type, event); });
  // A listener added during the calls isn't in this copy and first hears the next event.
  auto now = listeners[type];  // one of them may stop listening
  for (const auto& listener : now) Wall::around(name, [&] { listener(event); });
}

void decipherRound(PushEventType type, Json& message) {
  const char* round = "round";
  switch (type) {
    case PushEventType::OPPONENT_FINISH_FIRST:
    case PushEventType::OPPONENT_FINISH_SECOND:
    case PushEventType::GAME_FINISHED:
    case PushEventType::OPPONENT_FOUND:
      break;
    case PushEventType::Clan_GAME_OPPONENT_PLAYED_ENCRYPTED:
      round = "clanRound";
      break;
    default:
      return;
  }
  if (message["data"][round]["opponent_results"].empty()) return;
  try {
    Network::DecryptClanRound(message.at("data").at(round));
  } catch (const std::exception& error) {
    // The event still goes on to its listeners after this.
    Log::warning("unreadable answers in an event " + nameOf(type) + ": " + error.what());
  }
}

}  // namespace

void StartListening(PushEventType type, Listener listener) {
  connect();
  listeners[type].push_back(std::move(listener));
  // Both conditions are checked anew for each event. If the last listener stops halfway, the rest
  // stay held for the next one.
  while (isHeard(type) && !heldEvents[type].empty()) {  // a listener may change either
    Json event = std::move(heldEvents[type].front());
    // Removed before delivery, so that a listener which calls StartListening for the same type
    // doesn't get it a second time.
    heldEvents[type].pop_front();
    deliver(type, std::move(event));
  }
}

void StopListening(const Object* listener) {
  for (auto& [type, all] : listeners)
    std::erase_if(all, [&](const Listener& each) { return each.belongsTo(listener); });
  std::erase_if(listeners, [](const auto& entry) { return entry.second.empty(); });
}

bool RemoveUnresponsiveEvent(PushEventType type) {
  // Takes out the whole queue of this type; the result tells whether it held anything.
  const auto held = heldEvents.extract(type);
  return held && !held.mapped().empty();
}

void TriggerEvent(Json message) {
  auto type = parsePushEventType(message["type"]);
  if (!type) return Log::warning("a message of an unknown type");
  decipherRound(*type, message);
  // Listeners normally get only what is under "data". Without data, or for a join request, they
  // get the entire message.
  bool whole = message["data"].empty() || type == PushEventType::PENDING_JOIN_REQUEST;
  if (!isHeard(*type))
    DebugLog::LogError("MQTT status : unresponsived event received from " + nameOf(*type));
  else if (!whole)
    ChangeLevelHandler(message["data"]);
  deliver(*type, whole ? std::move(message) : std::move(message.at("data")));
}

void CreateEvent(PushEventType type, Json data, bool isFake) {
  if (isFake) data.set("is_fake", true);
  deliver(type, std::move(data));
}

// Runs before the event that carries the new level is delivered, so its listeners find the level
// already set. An event with a level but no max_xp changes nothing.
void ChangeLevelHandler(const Json& data) {
  if (!data["change_level"].toBool(false)) return;
  constexpr int kNone = -1;
  int level = data["level"].toInt(kNone), maxXp = data["max_xp"].toInt(kNone);
  if (level == kNone || maxXp == kNone) return Log::warning("a new level that can't be read");
  Wall::around("new level", [&] { gameLink.setLevel(level, maxXp); });
  deliver(PushEventType::CHANGE_LEVEL, data);
}

void SubscribeToClan() {
  connect();
  auto topic = clanTopic();
  if (mqtt && !topic.empty()) mqtt->SubscribeToTopic(topic);
}

// Call this while gameLink.clanId() still returns the clan being left. Afterwards the topic would
// be empty or another clan's, and the old subscription would stay.
void UnSubscribeFromClan() {
  auto topic = clanTopic();
  if (mqtt && !topic.empty()) mqtt->UnSubscribeFromTopic(topic);
}

void PublishMessageToTopic(const std::string& topic, const std::string& message) {
  connect();
  if (mqtt) mqtt->PublishToTopic(topic, message);
}

void DestroyMessagePipe() {
  if (mqtt) mqtt->node().destroy();
  // With this empty, the next connect() opens a connection with the credentials of whoever is
  // signed in then.
  mqtt = nullptr;
  listeners.clear();
  heldEvents.clear();
}

}  // namespace velmora::MessagePipe
