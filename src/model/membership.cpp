/*
 * Turns the replies to load, login and fast registration into a running session: tokens, server
 * time, player, switches, badges and analytics. Each request gets one callback that holds the
 * caller's pinned ones and fixes the order: the server's time is set before the caller's success,
 * and finishSignIn with ads and catalogues comes after it. Load reads the player itself through
 * TakePlayer, while the other two count on the caller's success for that.
 */
#include "model/membership.h"

#include "analytics/analytics_manager.h"
#include "config/request_names.h"
#include "config/server_config_parser.h"
#include "config/server_flags.h"
#include "config/server_paths.h"
#include "content/asset_update_manager.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/wall.h"
#include "model/local_player.h"
#include "net/game_link.h"
#include "net/token_store.h"

namespace velmora::MemberShip {

namespace {

constexpr int kLoginTimeout = 35;  // seconds

// A reply without a time leaves the clock alone; the default of 0 would otherwise be set as the
// time.
void takeServerTime(const Json& data) {
  if (!data["time"].empty()) Utils::SetServerTime(data["time"].toInt64(0));
}

void saveSession(const std::string& userName, const Json& data) {
  const std::string access = data["access_token"].toText(""), refresh = data["refresh_token"].toText("");
  Network::SaveJwtToken(refresh, access);
  Network::SetJwtToken(refresh, access);
  Network::SaveUserName(userName);
}

// By the reply, since after signing in the caller has yet to take its player from there.
void setUserAnalyticsData(const Json& data) {
  AnalyticsManager::SetUserAnalyticsData(data["player"]["id"].toInt64(LocalPlayer::GetInstance().id));
}

// Newer catalogues when there are any, and in them what the player owns.
void takeCatalogues(const Json& data) {
  // The ids are worked out now and kept by value, so the action doesn't depend on a reply that may
  // be gone when it runs.
  const Action takeOwned = [owned = GetAllAvatarIds(data["purchased_items"])] {
    AssetUpdateManager::Instance().SetAvatarPurchase(owned);
  };
  if (AppConstants::assetUpdateOnLoad && data["asset_update"].toBool(false))
    AssetUpdateManager::Instance().SendRequestAssetUpdate(takeOwned);
  else
    takeOwned();
}

// What follows once the caller has its player.
void finishSignIn(const Json& data) {
  loadAds();
  takeCatalogues(data);
}

// Load calls it after TakePlayer, because it reads the coins and, for a member, the clan of the
// player just loaded.
void LogLoadPlayer() {
  const auto& player = LocalPlayer::GetInstance();
  Form parameters{{"UserID", player.id},
                  {"UserLvl", player.level},
                  {"CurrentCoin", player.coin->amount},
                  {"HasClan", player.HasClan()}};
  if (player.HasClan()) parameters.add("ClanID", player.clan->id);
  parameters.add("Country", Network::GetCountryCode()).add("GoogleADID", gameLink.advertisingId());
  AnalyticsManager::LogParamedEvent("LoadPlayer", parameters);
  AnalyticsManager::LogMilestone("LoadPlayer");
}

void HasGameBadge(const Action& onClanBadge) {
  const auto& player = LocalPlayer::GetInstance();
  // Both outcomes end here, so the caller's badge callback runs after a failure too. A reply
  // without play_flag keeps the value known before, while a failed request sets it to false.
  auto show = [done = onClanBadge.pinned()](bool canPlay) {
    ClanBadges::CanPlayClanGame = canPlay;
    done();
  };
  Network::Post(
      AppConstants::baseUrl + ServerPaths::clanGameStatus,
      {{"user_id", player.id}, {"clan_unique_id", player.clan->id}}, RequestNames::clanStatus,
      [show](const Json& reply) { show(reply["data"]["play_flag"].toBool(ClanBadges::CanPlayClanGame)); },
      [show] { show(false); });
}

// 2 events and 3 messages make a count of 5. Without a clan no request goes out and onClanBadge
// isn't run.
void GetClanBadges(const Json& data, const Action& onClanBadge) {
  ClanBadges::ClanMessageCount = data["clan_events_count"].toInt(0) + data["clan_messages_count"].toInt(0);
  if (!LocalPlayer::GetInstance().HasClan()) {
    ClanBadges::CanPlayClanGame = false;
    return;
  }
  HasGameBadge(onClanBadge);
}

}  // namespace

// A player that can't be read ends this before the switches are touched. The outcome of reading
// the switches is not looked at: the player is in place by then, and the answer stays true.
bool TakePlayer(const Json& data) {
  if (!Wall::around("reading the player", [&] { LocalPlayer::GetInstance().ParseUser(data); })) return false;
  Wall::around("reading the server's switches",
               [&] { ServerConfigParser::ParseConfigServerFlags(data["config"]); });
  return true;
}

void Load(Reply onSuccess, Reply onFailure, Action onClanBadge, std::function<bool()> isWanted) {
  auto loaded = [success = onSuccess.pinned(), failure = onFailure.pinned(), badge = onClanBadge.pinned(),
                 isWanted = std::move(isWanted)](const Json& reply) {
    // Asked when the reply arrives, not when the request is sent, and ahead of the server's time.
    // A reply turned down here ends without success or failure being called.
    if (!isWanted()) return;
    const Json& data = reply["data"];
    takeServerTime(data);  // by which the player's games are read
    if (!TakePlayer(data))
      return failure(
          Json::object({{"message", Localization::GetText("Connection_Problem")}, {"code", "Unreadable"}}));
    // Has to follow TakePlayer, which may just have changed this switch and has filled the player
    // whose clan is asked about.
    if (ServerFlags::clanActive) GetClanBadges(data, badge);
    success(reply);
    setUserAnalyticsData(data);
    LogLoadPlayer();
    finishSignIn(data);
  };
  Network::Post(
      AppConstants::baseUrl + ServerPaths::playerLoad,
      {{"username", Network::LoadUserName()}, {"asset_version", AssetUpdateManager::GetAssetUpdateVersion()}},
      "Load", loaded, onFailure);
  // These two stand outside the callback, so they don't depend on how the load ends.
  LocalPlayer::GetInstance().GetNextLuckySpinTime();
  LocalPlayer::GetInstance().GetShopFlags();
}

void Login(const std::string& loginName, const std::string& password, LoginType type, Reply onSuccess,
           Reply onFailure) {
  // The name is copied, since the caller's string may be gone by the time the reply comes.
  auto signedIn = [loginName, success = onSuccess.pinned()](const Json& reply) {
    const Json& data = reply["data"];
    if (!data.empty()) {
      saveSession(loginName, data);
      takeServerTime(data);
    }
    setUserAnalyticsData(data);
    if (const Json& id = data["player"]["id"]; !id.empty())
      AnalyticsManager::LogParamedEvent("Login", {{"PlayerID", id.toText("")}});
    success(reply);
    finishSignIn(data);
  };
  // Only PhoneNumber changes the key; an Email login is sent as "username", like Username.
  Network::Post(
      AppConstants::baseUrl + ServerPaths::playerLogin,
      {{type == LoginType::PhoneNumber ? "phone_number" : "username", loginName}, {"password", password}},
      RequestNames::login, signedIn, onFailure, 1, kLoginTimeout);
}

void FastRegister(Reply onSuccess, Reply onFailure) {
  auto registered = [success = onSuccess.pinned()](const Json& reply) {
    const Json &data = reply["data"], &name = data["player"]["name"];
    // The player has typed no name, so it comes from the reply. With the name or either token
    // missing, the session saved before is left as it was.
    if (!name.empty() && !data["access_token"].empty() && !data["refresh_token"].empty())
      saveSession(name.toText(""), data);
    takeServerTime(data);
    setUserAnalyticsData(data);
    success(reply);
    finishSignIn(data);
  };
  Network::Post(AppConstants::baseUrl + ServerPaths::playerRegisterFast, {}, RequestNames::fastRegister,
                registered, onFailure);
}

}  // namespace velmora::MemberShip
