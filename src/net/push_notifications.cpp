/*
 * Connects the push service with the game server and the game's event log. Once the service
 * reports that it is available, it gets two callbacks and a topic: one callback posts a device
 * token to the server, the other logs that a player opened a message. Without the service nothing
 * is registered.
 */
#include "net/push_notifications.h"

#include "config/market_links.h"
#include "config/request_names.h"
#include "config/server_paths.h"
#include "net/game_link.h"
#include "net/network.h"
#include "platform/push_service.h"

namespace velmora::PushNotifications {

namespace {

constexpr auto globalTopic = "globalxel";  // what all players get

// Tried again only when the service hands out a token again.
void RegisterDeviceToken(const std::string& token) {
  Network::Post(AppConstants::baseUrl + ServerPaths::deviceRegister,
                {{"gcm_token", token}, {"platform", MarketLinks::PlatformName}},
                RequestNames::pushNotification, nullptr, nullptr);
}

void OnMessageReceived(const PushMessage& message) {
  if (!message.opened || (message.title.empty() && message.body.empty())) return;
  Form parameters{{"PlayerID", gameLink.playerId()}};
  // A message with just a title or just a body is still logged, but without its text.
  if (!message.title.empty() && !message.body.empty())
    parameters.add("NotificationText", message.title + " " + message.body);
  gameLink.logEvent("LunchGameAfterClickNotif", parameters);
}

}  // namespace

void Initialize() {
  PushService::get().checkDependencies([](bool available) {
    if (!available) return;
    PushService::get().listen(RegisterDeviceToken, OnMessageReceived);
    PushService::get().subscribe(globalTopic);
  });
}

}  // namespace velmora::PushNotifications
