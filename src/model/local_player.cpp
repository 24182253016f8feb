/*
 * Turns the server's data for the signed-in player into the state that screens read, and derives
 * hearts, experience and unlocks from it. A load enters at ParseUser, which tries the data on a
 * temporary player and then fills the real one through readPlayer and readAccount. Clan, game
 * rules and waiting events follow, since they depend on the new id or on what was held before.
 * SetCurrentXp is the common way to the navigation bar, for loads as well as for later events.
 */
#include "model/local_player.h"

#include <algorithm>

#include "analytics/analytics_manager.h"
#include "config/server_flags.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/preferences.h"
#include "model/clan/clan_model.h"
#include "model/games/current_game_holder.h"
#include "net/message_pipe.h"
#include "ui/bars/navbar_events.h"

namespace velmora {

namespace {

// Held by a shared pointer because replies keep the player they were asked for: after a reset, the
// old object lives on until the last of them is gone.
std::shared_ptr<LocalPlayer>& instance() {
  static auto player = std::make_shared<LocalPlayer>();
  return player;
}

std::vector<int64_t> ids(const Json& json) {
  std::vector<int64_t> list;
  for (const auto& id : json.items()) list.push_back(id.toInt64());
  return list;
}

void readGameRules(const Json& config) {
  using namespace AppConstants;
  const Json& game = config["game"];
  unlimitedGameCost = game["GAME_UNLIMITED_COST"].toInt(unlimitedGameCost);
  extraGameCost = game["GAME_COST"].toInt(extraGameCost);
  activeGameLimit = game["GAME_LIMIT"].toInt(activeGameLimit);
  gameExpirationThreshold = game["expiration_threshold"].toInt(gameExpirationThreshold);
  unlimitedGameDuration = game["GAME_UNLIMITED_DURATION"].toInt64(unlimitedGameDuration);
  const Json& percentage = config["unlimited_game_offer_percentage"];
  // An offer of 30 percent gives (100 - 30) * 0.01, a factor of 0.7. Like the other rules here, a
  // value that isn't sent stays as it was.
  if (!percentage.empty()) unlimitedGamePriceFactor = (100 - percentage.toDouble(0)) * 0.01;
  unlimitedOfferExpiresAt = config["unlimited_game_offer_expires_at"].toInt64(unlimitedOfferExpiresAt);
}

// What a new start of the game leaves to the same player, but not to the next one. The coins for one more
// game are taken only when it starts, so a load has brought them back.
void forgetOthers(int64_t player) {
  // Outlives ResetInstance, so signing out and in again as the same player doesn't count as a
  // change. With -1 at the start, the first load does.
  static int64_t last = -1;
  if (std::exchange(last, player) != player) forgetPlayer();
  if (AppConstants::extraGame != ExtraGame::ForCoins) return;
  AppConstants::extraGame = ExtraGame::None;
  AppConstants::extraGamePaid = false;
}

// Players fall into this many groups of equal size, which analytics compare.
void LogSegment(const LocalPlayer& player, const Json& data) {
  int segments = data["totalAnalyticSegments"].toInt(50);
  // With 50 segments, player 123 falls into 123 % 50 = 23. The check also keeps the remainder from
  // dividing by zero.
  if (segments >= 1) AnalyticsManager::LogParamedEvent("Segment", {{"segment", player.id % segments}});
}

}  // namespace

LocalPlayer& LocalPlayer::GetInstance() { return *instance(); }
// Replaces the object, so a reference from an earlier GetInstance doesn't lead to the new player.
void LocalPlayer::ResetInstance() {
  instance() = std::make_shared<LocalPlayer>();
  CurrentGameHolder::CurrentClan = nullptr;
  CurrentGameHolder::Game = nullptr;
}

void LocalPlayer::ParseUser(const Json& data) {
  LocalPlayer().readPlayer(data);  // a stranger finds out whether all of it can be read
  const Json& player = data["player"];
  // Compared with the old id, so it has to come before readPlayer fills in the new one.
  const bool isKnown = id == player["id"].toInt64(id);
  // Data without a clan reads as 0 and so counts as having left. This must happen while `clan` is
  // still the old one, from which ForgetClan unsubscribes.
  if (HasClan() && clan->id != player["clan"]["id"].toInt64(0)) ForgetClan();
  const bool hadClan = HasClan();
  readPlayer(data);
  // A move from clan 7 to clan 9 gets here too: ForgetClan has run by then, so hadClan is false.
  if (isKnown && !hadClan && HasClan()) MessagePipe::SubscribeToClan();
  // The loaded clan is updated in place and `clan` pointed back at it, which keeps both the same
  // object.
  if (const auto& held = CurrentGameHolder::CurrentClan) {
    held->ParseClanData(player["clan"]);
    clan = held;
  }
  forgetOthers(id);
  readGameRules(data["config"]);
  // Without a handler only the events of the latest load are kept.
  if (pendingEventsHandler_)
    pendingEventsHandler_(data["events"]);
  else
    pendingEvents_ = data["events"];
  LogSegment(*this, data);
}

void LocalPlayer::readPlayer(const Json& data) {
  const Json& player = data["player"];
  if (!player.isObject()) throw JsonError("no player");
  AbstractPlayer::ParseUser(player);
  readAccount(player);

  ParseFriends(data);
  clanInvitedPlayerIds.clear();
  if (data["block"]["blockers"].isArray()) blockers = ids(data["block"]["blockers"]);
  if (data["block"]["blocking"].isArray()) blocking = ids(data["block"]["blocking"]);
  // Cleared first, so that a load without a role takes the old one away; the two events below work
  // the same way. Block lists and sale values, in contrast, survive when they are missing.
  clanRole.reset();
  if (const Json& role = data["clan_member"]["role"]; !role.empty()) clanRole = readClanRole(role);

  readLists(data);
  isOutdated = false;

  email = data["email"].toText("");
  phoneNumber = data["phone_number"].toText("");
  // The key contains the id, which must have been read by now.
  pendingPhoneNumber = Preferences::getText(PendingPhoneNumberKey());
  chatToken = data["chat_token"].toText("");
  const Json& boost = data["booster"];
  if (!boost.empty()) {
    booster.ID = boost["id"].toInt();
    booster.UpdateStatus(boost["expire_at"].toInt64());
  }
  specialEvent.reset();
  if (!data["special_event"].empty()) specialEvent.emplace(data["special_event"]);
  voriPass.reset();
  if (!data["pass_special_event"].empty()) voriPass.emplace(data["pass_special_event"]);
  isSale = data["is_sale"].toBool(isSale);
  nextFreeCoinAdAt = data["next_free_coin_ad_at"].toInt64(nextFreeCoinAdAt);
}

void LocalPlayer::readAccount(const Json& player) {
  hearts.SetAmount(player["hearts"].toInt());
  hearts.lastHeartRevivedAt = player["last_heart_revived_at"].toInt64();
  isEmailVerified = player["is_email_verified"].toBool();
  usernameChanged = player["username_changed"].toBool();
  guest = player["guest"].toBool();
  invitationCode = player["invitation_code"].toText();

  // Set before the experience, or the redraw would measure the new value against the old maximum.
  maxXp = player["max_xp"].toInt();
  SetCurrentXp(player["current_xp"].toInt());  // redraws the bar
  weeklyScore = player["weekly_score"].toInt();
  weeklyRank = player["weekly_rank"].toInt();
  score = player["score"].toInt();
  dailyRecord = player["daily_record"].toInt();
  weeklyRecord = player["weekly_record"].toInt();
  allTimeRecord = player["all_time_record"].toInt();
  lastScoreRecord = player["last_score_record"].toInt();

  // The flag decides: without it the time becomes 0, even if one was sent.
  const bool unlimited = player["has_unlimited_games"].toBool();
  unlimitedGames.expiresAt = unlimited ? player["unlimited_games_expires_at"].toInt64(0) : 0;
}

void LocalPlayer::SetPendingEventsHandler(Callback<const Json&> handler) {
  pendingEventsHandler_ = std::move(handler);
  // The events are taken out before the call, so they are handed over once even if the handler
  // registers another.
  if (pendingEventsHandler_ && !pendingEvents_.isNull())
    pendingEventsHandler_(std::exchange(pendingEvents_, {}));
}

void LocalPlayer::SetCurrentXp(int xp) {
  // Zero stands for not loaded yet: going from 0 to 55 only redraws, while 40 to 55 also reports
  // an update. That report goes out while currentXp is still the old value.
  if (currentXp != 0 && currentXp != xp) NavbarEvents::OnCurrentXpUpdate();
  currentXp = xp;
  NavbarEvents::OnUpdateView();
}

// Example: 2 hearts of at most 5, an interval of 600 and 1300 passed give 2 more, so 4, counted
// from 1200 after the last revival. The remaining 100 already count towards the next heart.
void LocalPlayer::CalculateUserHearts() {
  int64_t interval = ServerFlags::heartReviveDuration;
  int64_t grown = interval > 0 ? (Utils::Now() - hearts.lastHeartRevivedAt) / interval : 0;
  // Bought hearts may exceed what grows back.
  int gained =
      static_cast<int>(std::clamp<int64_t>(grown, 0, std::max(0, ServerFlags::maxHearts - hearts.amount)));
  // The previous result tells whether a heart has grown since the last call; if so the server is
  // asked at once, otherwise only after the timeout.
  int previous = std::exchange(computedHearts, hearts.amount + gained);
  heartsRegeneratedAt = hearts.lastHeartRevivedAt + gained * interval;
  if (computedHearts == hearts.amount) return;
  if (!ServerFlags::sendReloadHeartRequests) {
    // Moves on by whole intervals together with the amount, or the next call would count the same
    // hearts again.
    hearts.lastHeartRevivedAt = heartsRegeneratedAt;
    hearts.SetAmount(computedHearts);
  } else if (static int64_t askedAt = 0;
             computedHearts != previous || Utils::Now() - askedAt > AppConstants::requestTimeout) {
    askedAt = Utils::Now();  // again when no answer has come: nothing else asks for the last heart
    ReloadHearts([] { NavbarEvents::OnUpdateView(); }, {});
  }
}

bool LocalPlayer::IsRecordModeUnlocked() const { return level >= ServerFlags::recordMinLevel; }

bool LocalPlayer::AreHeartsUnlocked() const {
  const bool forRecords =
      !AppConstants::recordTabShowsStatistics || Localization::currentLanguage == Language::Fa;
  return level >= (forRecords ? ServerFlags::recordMinLevel : ServerFlags::tournamentRequiredLevel);
}

bool LocalPlayer::ShouldShowCategoryInterstitial(bool userSelectedCategory, int roundNumber) const {
  using enum CategoryInterstitialMode;
  auto mode = ServerFlags::pvpInterstitialMode;
  if (mode == INACTIVE || !userSelectedCategory) return false;
  // In the remaining modes round 1 still passes and round 2 doesn't.
  return mode == ALL_ROUNDS_AFTER_SET_CATEGORY || roundNumber < 2;
}

}  // namespace velmora
