/*
 * Fills a clan member from the server's JSON or from a player already known, and sends the
 * requests that change a member's role, activity or donations. Each request carries a `read` step
 * that takes the reply's values over, and this step writes to what `listed()` returns, since the
 * clan may have been replaced while the request was on its way. Donations also change the local
 * player and the current clan, so their reply is spread over three objects.
 */
#include "model/clan/clan_member_model.h"

#include "config/server_paths.h"
#include "model/clan/clan_analytics.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"

namespace velmora {

ClanMemberModel::ClanMemberModel(const Json& json) {
  const Json& player = json["player"];
  if (!player.isObject()) throw JsonError("a member who is nobody");
  ParseUser(player);
  role = readClanRole(json["role"]);
  currentPlayedRoundsCount = json["current_played_rounds_count"].toInt();
  playerTodayDonation = json["player_today_donation"].toInt();
  weeklyDonation = json["weekly_donation"].toInt();
  allowedPlayTimes = json["allowed_play_times"].toInt();
  isActive = json["is_active"].toBool();
}

// Takes the user data and the score only: role, tickets and donations stay at their defaults, that
// is MEMBER, 0 and not active.
ClanMemberModel::ClanMemberModel(const AbstractPlayer& player) {
  CopyUser(player);
  score = player.score;
}

bool ClanMemberModel::IsLocalPlayer() const { return id == LocalPlayer::GetInstance().id; }

// Falls back to this object when there is no clan or it doesn't list this id, so callers needn't
// check for null. The member must be owned by a shared_ptr.
std::shared_ptr<ClanMemberModel> ClanMemberModel::listed() {
  const auto& clan = CurrentGameHolder::CurrentClan;
  auto found = clan ? clan->GetMemberByPlayerId(id) : nullptr;
  return found ? found : shared_from_this();
}

void ClanMemberModel::Promote(Reply onSuccess, Reply onFailure) {
  changeRole(ServerPaths::clanMembershipUpgrade, "PromoteMember", onSuccess, onFailure);
}

void ClanMemberModel::Demote(Reply onSuccess, Reply onFailure) {
  changeRole(ServerPaths::clanMembershipDowngrade, "DemoteMember", onSuccess, onFailure);
}

void ClanMemberModel::changeRole(const char* path, const char* name, Reply onSuccess, Reply onFailure) {
  // The captured pointer keeps the member alive until the reply. An unknown role throws before the
  // exchange, so the old one stays.
  auto read = [asked = shared_from_this()](const Json& reply) {
    const auto me = asked->listed();
    const auto before = std::exchange(me->role, readClanRole(reply["data"]["new_role"]));
    ClanAnalytics::LogRoleChange(*me, before);
  };
  request(path, {{"member_id", id}}, name, onSuccess, onFailure, read);
}

void ClanMemberModel::ChangeActivityStatus(bool takesPart, Reply onSuccess, Reply onFailure) {
  auto read = [me = shared_from_this()](const Json& reply) {
    me->listed()->isActive = reply["data"]["is_active"].toBool();
  };
  // It may have been done nevertheless, and nothing else tells of it.
  auto failed = [onFailure = onFailure.pinned()](const Json& reply) {
    ClanModel::CatchUp();
    onFailure(reply);
  };
  request(ServerPaths::clanChangeState, {{"status", takesPart ? 1 : 0}}, "ChangeStatus", onSuccess, failed,
          read);
}

void ClanMemberModel::Donation(int amount, Reply onSuccess, Reply onFailure) {
  auto read = [me = shared_from_this(), amount](const Json& reply) {
    me->listed()->ApplyDonationResult(reply["data"]);
    ClanAnalytics::LogTicketPurchase(amount);
  };
  // The text holds the week's total before the donation: 50 after 200 gives the same text when
  // repeated without a reply, and another one once the total has become 250.
  const std::string tap =
      "donation of " + std::to_string(amount) + " after " + std::to_string(listed()->weeklyDonation);
  request(ServerPaths::clanDonate, {{"amount", amount}, {"request_id", requestId(tap)}}, "ClanDonation",
          onSuccess, onFailure, read);
}

// Each value missing from the reply keeps what is held now, so a partial reply resets nothing to
// zero.
void ClanMemberModel::ApplyDonationResult(const Json& data) {
  auto& player = LocalPlayer::GetInstance();
  player.SetCurrentXp(data["player_xp"].toInt(player.currentXp));
  player.coin->SetAmount(data["player_coins"].toInt(player.coin->amount));
  allowedPlayTimes = data["allowed_play_times"].toInt(allowedPlayTimes);
  if (const auto& clan = CurrentGameHolder::CurrentClan) {
    clan->coins = data["clan_coins"].toInt(clan->coins);
    clan->canPlay = data["can_play"].toBool(clan->canPlay);
  }
  weeklyDonation = data["weekly_donation"].toInt(weeklyDonation);
  playerTodayDonation = data["player_daily_donation"].toInt(playerTodayDonation);
}

}  // namespace velmora
