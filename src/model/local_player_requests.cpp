/*
 * Builds the player's requests for games, rank lists, hearts, rewards and the account, and stores
 * what the replies bring. Most pass a `read` step to request(), which changes the player before
 * the caller's onSuccess runs. StartRandomGame and FindOpponent wrap onSuccess instead. The steps
 * that change the player hold a shared pointer to it, so it stays alive until the reply, even
 * after signing out. Values missing from a reply mostly fall back to what the player already has.
 */
#include <algorithm>

#include "config/request_names.h"
#include "config/server_flags.h"
#include "config/server_paths.h"
#include "core/ad_check.h"
#include "core/text/text.h"
#include "engine/preferences.h"
#include "model/games/game_analytics.h"
#include "model/local_player.h"

namespace velmora {

const char* LocalPlayer::ExtraGame() const {
  // While unlimited games run this is "0" even if an extra game is paid for, so the paid one isn't
  // used up by the request.
  return AppConstants::extraGamePaid && !unlimitedGames.hasUnlimitedGames() ? "1" : "0";
}

void LocalPlayer::StartRandomGame(Reply onSuccess, Reply onFailure, bool watchedAd) {
  Form form{{"user_id", id}, {"request_id", requestId("random game")}};
  // Also when the first request after it has failed.
  watchedAd |= AppConstants::extraGame == ExtraGame::ForAdvert;
  if (watchedAd) form.add("ad_key", adCheckValue(currentXp)).add("amount", 2);
  form.add("view_ad", watchedAd ? "1" : "0").add("extra_game", ExtraGame());
  auto done = [me = shared_from_this(), onSuccess = onSuccess.pinned()](const Json& reply) {
    // A reply without "new_coin" leaves the coins unchanged. The new game isn't added to the list
    // here; the caller gets the whole reply.
    me->coin->SetAmount(reply["data"]["new_coin"].toInt(me->coin->amount));
    constexpr auto kGames = "gameCountForRoundClickTutorial";
    Preferences::setInt(kGames, Preferences::getInt(kGames) + 1);
    // Cleared only on success: after a failure the extra game is still paid for, and the next try
    // sends it again. It happens before onSuccess, so the caller already sees it as used.
    AppConstants::extraGamePaid = false;
    AppConstants::extraGame = ExtraGame::None;
    onSuccess(reply);
    GameAnalytics::LogRandomGame();
  };
  request(ServerPaths::gameRandom, form, RequestNames::startRandomGame, done, onFailure);
}

void LocalPlayer::GameInvite(int64_t opponentId, Reply onSuccess, Reply onFailure, bool isPlayAgain) {
  Form form{{"player_id", opponentId},
            {"my_user_id", id},
            {"extra_game", ExtraGame()},
            {"request_id", requestId("invite " + std::to_string(opponentId))}};
  if (AppConstants::extraGame == ExtraGame::ForAdvert)
    form.add("view_ad", "1").add("ad_key", adCheckValue(currentXp));  // else the server takes coins for it
  auto read = [me = shared_from_this(), isPlayAgain](const Json& reply) {
    // Game and coins are read before the list and the flags change, so a reply without a readable
    // game leaves both alone.
    auto game = std::make_shared<AbstractGame>(reply["data"]["game"]);
    me->coin->SetAmount(reply["data"]["new_coin"].toInt());
    me->AddGame(game);
    AppConstants::extraGamePaid = false;
    AppConstants::extraGame = ExtraGame::None;
    isPlayAgain ? GameAnalytics::LogPlayAgainGame(*game) : GameAnalytics::LogRequestGame(*game);
  };
  request(ServerPaths::gameInvite, form, "inviteToVori", onSuccess, onFailure, read);
}

void LocalPlayer::FindOpponent(const std::string& query, Callback<const std::vector<Opponent>&> onSuccess,
                               Reply onFailure) {
  // Turns the reply into opponents, so the caller never sees the JSON. When nobody matches it gets
  // an empty list, through onSuccess and not onFailure.
  auto found = [onSuccess = onSuccess.pinned()](const Json& reply) {
    std::vector<Opponent> opponents;
    for (const auto& player : reply["data"]["players"].items())
      opponents.emplace_back().ParseOpponent(player);
    onSuccess(opponents);
  };
  request(ServerPaths::playerSearch, {{"query", trimmed(query)}}, "find_opponent", found, onFailure);
}

void LocalPlayer::DeleteCompletedGames(Reply onSuccess, Reply onFailure) {
  // The list is trimmed only after the server has agreed, by the states that the games have then.
  request(ServerPaths::gameCompleted, {}, "DeleteCompletedGames", onSuccess, onFailure,
          [me = shared_from_this()](const Json&) { me->DropCompleted(); });
}

void LocalPlayer::FetchRecordRank(RecordRank who, RecordPeriod period, int categoryId, Reply onSuccess,
                                  Reply onFailure) const {
  // The order of these names must follow RecordRank and RecordPeriod, whose values are used as
  // indexes.
  constexpr const char* kWho[] = {"users", "friends", "clans"};
  constexpr const char* kPeriod[] = {"daily", "weekly", "all_time"};
  // Clans have no list by category. Friends, weekly, in category 3 gives
  // "show_category_friends_weekly_record"; clans, weekly, gives "show_clans_weekly_record"
  // whatever the category.
  bool ofCategory = categoryId != -1 && who != RecordRank::Clans;
  auto list = std::string(ofCategory ? "show_category_" : "show_") + kWho[static_cast<size_t>(who)] + "_" +
              kPeriod[static_cast<size_t>(period)] + "_record";
  request(ServerPaths::playerRankRecord, {{"category_id", categoryId}, {"list_type", list}}, "rank",
          onSuccess, onFailure);
}

void LocalPlayer::ReloadHearts(Action onSuccess, Reply onFailure) {
  auto read = [me = shared_from_this()](const Json& reply) {
    const Json& data = reply["data"];
    // Time and amount are taken separately, each only if it is there. CalculateUserHearts counts
    // from both, so they are in place before onSuccess redraws.
    me->hearts.lastHeartRevivedAt = data["last_heart_revived_at"].toInt64(me->hearts.lastHeartRevivedAt);
    if (!data["new_heart"].empty()) me->hearts.SetAmount(data["new_heart"].toInt(me->hearts.amount));
  };
  request(
      ServerPaths::playerHeartRevive, {}, RequestNames::reloadHearts,
      [onSuccess = onSuccess.pinned()] { onSuccess(); }, onFailure, read, ServerFlags::heartReloadLimit);
}

void LocalPlayer::GetNextLuckySpinTime() {
  auto read = [me = shared_from_this()](const Json& reply) {
    const Json& status = reply["data"]["lucky_spin_status"];
    // The time is taken only if the reply says that the paid spin isn't available; if it says
    // nothing about that, the old time stays.
    if (!status["paid_lucky_spin"]["available"].toBool(true))
      me->nextFreeLuckySpinAt = status["next_free_lucky_spin"].toInt64(me->nextFreeLuckySpinAt);
  };
  request("/users/" + std::to_string(id) + ServerPaths::luckySpin, {}, RequestNames::luckyWheelLoad, {}, {},
          read);
}

void LocalPlayer::GetShopFlags() {
  // Captures nothing: the player comes in as an argument, from the pointer passed next to it. This
  // request goes to the payment server, and so through Network::Post with a full address.
  auto read = [](LocalPlayer& me, const Json& reply) {
    const Json& data = reply["data"];
    me.avatarSales = data["avatar_sales"].toBool(me.avatarSales);
    me.avatarSalesStartTime = data["avatar_sales_start_time"].toInt64(me.avatarSalesStartTime);
    me.specialOfferEnds = data["last_special_offer_expires_time"].toInt64(me.specialOfferEnds);
  };
  Network::Post(AppConstants::paymentBaseUrl + ServerPaths::paymentsConfigs, {}, RequestNames::shopFlags,
                {shared_from_this(), read}, {});
}

void LocalPlayer::GetAdReward(Reply onSuccess, Reply onFailure, int amount, const std::string& video) {
  Form form{{"provider", "TAPSELL"},
            {"amount", amount},
            {"ad_key", adCheckValue(currentXp)},
            {"request_id", video}};
  auto read = [me = shared_from_this()](const Json& reply) {
    const Json& data = reply["data"];
    // The coins are the server's new total, not the amount asked for. Without a total they stay as
    // they are.
    if (!data["new_coin"].empty()) me->coin->SetAmount(data["new_coin"].toInt(me->coin->amount));
    me->nextFreeCoinAdAt = data["next_free_coin_ad_at"].toInt64(me->nextFreeCoinAdAt);
  };
  request(ServerPaths::advertiseCoin, form, "GetAdReward", onSuccess, onFailure, read);
}

void LocalPlayer::EditUserProfile(const ProfileChange& change, Reply onSuccess, Reply onFailure) {
  Form form;
  if (!change.email.empty()) form.add("email", change.email);
  // A name counts as given even when empty, while an empty email means no change.
  if (change.username) form.add("username", *change.username);
  form.add("current_password", change.currentPassword)
      .add("new_password", change.newPassword)
      .add("confirm_new_password", change.confirmNewPassword);
  // Copies what was asked for, since the reply isn't read: its success alone confirms the change.
  // An empty name is sent but not stored.
  auto read = [me = shared_from_this(), username = change.username.value_or(""),
               mail = change.email](const Json&) {
    if (!username.empty()) me->username = username;
    // Sending the same address again keeps it verified; only a different one has to be confirmed
    // anew.
    if (!mail.empty() && mail != me->email) {
      me->email = mail;
      me->isEmailVerified = false;
    }
    me->guest = false;
  };
  request(ServerPaths::playerProfileEdit, form, "EditProfile", onSuccess, onFailure, read);
}

// The id keeps players on one device apart: player 42 has "pendingPhoneNumber42".
std::string LocalPlayer::PendingPhoneNumberKey() const { return "pendingPhoneNumber" + std::to_string(id); }

// People leave the game to read the code, so the number is kept for when they come back.
void LocalPlayer::InsertPhoneNumber(const std::string& number, Reply onSuccess, Reply onFailure) {
  // Stored in memory and in the preferences only once the server has accepted the number.
  // readPlayer reads it back from there on the next load.
  auto read = [me = shared_from_this(), number](const Json&) {
    me->pendingPhoneNumber = number;
    Preferences::setText(me->PendingPhoneNumberKey(), number);
  };
  request(ServerPaths::phoneNumber(id), {{"phone_number", number}}, "insertPhoneNumber", onSuccess, onFailure,
          read);
}

void LocalPlayer::VerifyPhoneNumber(const std::string& code, const std::string& number, Reply onSuccess,
                                    Reply onFailure) {
  auto read = [me = shared_from_this(), number](const Json& reply) {
    const Json& data = reply["data"];
    // The server's total wins; without it the reward is added here, so 100 coins and a reward of
    // 50 give 150. With neither, nothing changes.
    me->coin->SetAmount(data["new_coin"].toInt(me->coin->amount + data["rewards"]["value"].toInt(0)));
    me->phoneNumber = number;
    me->pendingPhoneNumber.clear();
    // Removed from both places, or the next load would bring back a number that is already
    // confirmed.
    Preferences::remove(me->PendingPhoneNumberKey());
  };
  request(ServerPaths::phoneNumberVerify(id), {{"phone_number", number}, {"otp", code}}, "insertVerifyCode",
          onSuccess, onFailure, read);
}

// Needs no loaded player and changes none, so it has no `read` step; the reply goes straight to
// the caller.
void LocalPlayer::ForgetPassword(const std::string& usernameOrEmail, Reply onSuccess, Reply onFailure) const {
  request(ServerPaths::playerPasswordForgot, {{"username_or_email", usernameOrEmail}}, "forget_password",
          onSuccess, onFailure);
}

}  // namespace velmora
