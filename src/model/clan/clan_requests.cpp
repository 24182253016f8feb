/*
 * Sends the clan requests, from joining and loading to games and adverts, and takes their replies
 * over into the local player or the clan. Most pass a `read` step to `request`, which captures
 * copies or shared pointers because the reply comes later than the call. Loading the player's own
 * clan also compares their own part before and after, and starts again through CatchUp if it has
 * changed meanwhile. News of what the player has seen goes out from a component of its own, which
 * gathers many calls into few requests.
 */
#include <tuple>

#include "config/players_own.h"
#include "config/request_names.h"
#include "config/server_paths.h"
#include "engine/stage.h"
#include "model/clan/clan_analytics.h"
#include "model/clan/clan_model.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "model/until_reply.h"

namespace velmora {

namespace {

// What the player has and does in the clan, of which only replies tell: their own donations, rounds and
// decisions.
auto ownPart() {
  // The loading code compares two of these tuples. Without a clan, or when the player isn't on its
  // list, it is all zeros and false.
  const auto& clan = CurrentGameHolder::CurrentClan;
  const auto me = clan ? clan->Me() : nullptr;
  return me ? std::tuple(me->weeklyDonation, me->allowedPlayTimes, me->currentPlayedRoundsCount, me->isActive)
            : std::tuple(0, 0, 0, false);
}

PlayersOwn<Asking> tellingOfSeeing;

// Tells the server what the player has seen, once a second at most. Lives apart from the chat, which they may
// leave meanwhile.
class Seeing : public Component {
 public:
  // While the routine runs, setting the flag is enough: its loop sends once more. A second routine
  // would break the limit of one request a second.
  void tell() {
    hasNews_ = true;
    if (!telling_.running()) telling_ = start(tellInTurn());
  }

 private:
  Routine tellInTurn() {
    // Nobody reads faster, and the server may hear of a message later than this device.
    constexpr double kReading = 0.3;
    // A call at 0 s is sent at 0.3 s and the loop turns at 1 s; another call at 0.5 s is then sent
    // at 1.3 s. Without news at the turn the routine ends.
    while (hasNews_) {
      co_await seconds(kReading);
      // Cleared before the request, so that news arriving from here on counts for the next turn.
      hasNews_ = false;
      tellingOfSeeing =
          untilReply([](const Reply& again) { request(ServerPaths::clanSeen, {}, "ClanSeen", {}, again); });
      co_await seconds(1 - kReading);
    }
  }

  bool hasNews_ = false;
  Routine telling_;
};

}  // namespace

void AbstractClanModel::Join(JoinRequestSource source, const std::string& privacyType, Reply onSuccess,
                             Reply onFailure) const {
  // A copy of the clan, since this object may be gone when the reply comes.
  auto read = [asked = *this, source, privacyType](const Json& reply) {
    const Json& clan = reply["data"]["clan"];
    // A reply without a clan leaves the player where they are; only one with a clan makes them a
    // member.
    if (!clan.empty())
      LocalPlayer::GetInstance().EnterClan(std::make_shared<AbstractClanModel>(clan), ClanRole::MEMBER);
    if (source != JoinRequestSource::INVITATION) ClanAnalytics::LogJoinRequest(asked, source, privacyType);
  };
  request(ServerPaths::clanJoinRequest, {{"clan_id", id}, {"join_type", nameOf(source)}}, "JOIN", onSuccess,
          onFailure, read);
}

void AbstractClanModel::ClanLoad(Reply onSuccess, Reply onFailure) const {
  // Both captures are made before the request goes out: the listening covers events that arrive
  // while it is under way, and the tuple is what the player's part was then.
  auto read = [meanwhile = LocalPlayer::GetInstance().ListenToClan(), before = ownPart()](const Json& reply) {
    // If the player donates 50 meanwhile and their week goes from 200 to 250, this reply may still
    // say 200. It is dropped and the clan loaded again.
    if (ownPart() != before) return ClanModel::CatchUp();  // the reply may be older than that
    LocalPlayer::GetInstance().TakeClan(std::make_shared<ClanModel>(reply["data"]), *meanwhile);
  };
  request(ServerPaths::clanLoad, {{"clan_id", id}, {"last_message_id", 1}, {"tells_of_seeing", 1}},
          RequestNames::fetchClan, onSuccess, onFailure, read);
}

// The clan goes to the caller alone: unlike ClanLoad, this doesn't touch the player's current
// clan.
void AbstractClanModel::ClanFetch(Callback<const std::shared_ptr<ClanModel>&> onSuccess,
                                  Reply onFailure) const {
  auto read = [](const Json& reply) { return std::make_shared<ClanModel>(reply["data"]); };
  request(ServerPaths::clanFetch, {{"clan_id", id}}, RequestNames::fetchClan, onSuccess, onFailure, read);
}

void ClanModel::CreateClan(const ClanEditData& clan, Reply onSuccess, Reply onFailure) {
  const Form form{{"title", clan.title},
                  {"description", clan.description},
                  {"type", clan.type},
                  {"min_level", clan.minLevel},
                  {"request_id", requestId("found a clan")}};
  auto read = [](const Json& reply) {
    const Json& data = reply["data"];
    // Read before the coins are set, so that a clan that can't be read leaves the player
    // unchanged.
    auto founded = std::make_shared<AbstractClanModel>(data["clan"]);
    auto& me = LocalPlayer::GetInstance();
    me.coin->SetAmount(data["player_coins"].toInt());
    me.EnterClan(std::move(founded), ClanRole::OWNER);
    ClanAnalytics::LogClanCreated();
  };
  request(ServerPaths::clanNew, form, "CreateClan", onSuccess, onFailure, read);
}

void ClanModel::CatchUp() {
  static Asking loading;
  // The clan is looked up anew at each attempt, as it may have been replaced or left since the
  // last one. Without one nothing is asked and `again` isn't called.
  loading = untilReply([](const Reply& again) {
    const auto& held = CurrentGameHolder::CurrentClan;
    if (!held) return;
    held->ClanLoad({}, [asked = held->id, again](const Json& reply) {
      auto& me = LocalPlayer::GetInstance();
      // The player may have joined another clan since the request went out, so only the one that
      // was asked about is forgotten.
      if (reply["status"] == kNoClanMember && me.HasClan() && me.clan->id == asked) me.ForgetClan();
      again(reply);
    });
  });
}

void ClanModel::TellOfSeeing() { Stage::get().single<Seeing>("Seeing").tell(); }

void ClanModel::Edit(const ClanEditData& change, Reply onSuccess, Reply onFailure) {
  const Form form{{"ClanID", id},        {"title", change.title},        {"description", change.description},
                  {"type", change.type}, {"min_level", change.minLevel}, {"max_size", 0}};
  auto read = [me = shared_from_this(), change](const Json& reply) {
    // Logged before ParseClan overwrites the clan, so that the log gets the old values along with
    // the change.
    ClanAnalytics::LogEdit(*me, change);
    if (const Json& clan = reply["data"]["clan"]; !clan.empty()) me->ParseClan(clan);
  };
  request(ServerPaths::clanEdit, form, "EDIT", onSuccess, onFailure, read);
}

void ClanModel::LeaveClan(Reply onSuccess, Reply onFailure) {
  auto read = [](const Json&) {
    // Logged while the player still has the clan, before it is forgotten.
    ClanAnalytics::LogMemberLeft();
    LocalPlayer::GetInstance().ForgetClan();
  };
  request(ServerPaths::clanLeave, {}, RequestNames::leaveClan, onSuccess, onFailure, read);
}

void ClanModel::KickOut(const ClanMemberModel& member, Reply onSuccess, Reply onFailure) {
  // The id is copied because `member` is only a reference and needn't outlive the call.
  auto read = [me = shared_from_this(), removed = member.id](const Json&) {
    me->RemoveMember(removed);
    ClanAnalytics::LogMemberFired(removed);
  };
  request(ServerPaths::clanKick, {{"member_id", member.id}}, RequestNames::kickFormClan, onSuccess, onFailure,
          read);
}

void ClanModel::StartRandomGame(Reply onSuccess, Reply onFailure) {
  auto read = [me = shared_from_this()](const Json& reply) {
    const Json &data = reply["data"], &game = data["game"];
    // No game in the reply means that no opponent has been found yet. Otherwise the flag has to be
    // cleared as well, since an earlier start may have set it.
    if (game.empty()) {
      me->SetWaitingForOpponent();
    } else {
      me->currentGame = std::make_shared<AbstractClanGame>(game, *me);
      me->waitingForOpponent = false;
    }
    me->coins = data["clan_coins"].toInt(me->coins);
    ClanAnalytics::LogStartRandomGame(*me);
  };
  auto started = [done = onSuccess.pinned()](const Json& reply) { done(reply["data"]); };
  request(ServerPaths::clanGameRandom, {{"request_id", requestId("clan game")}}, "StartClanRandomGame",
          started, onFailure, read);
}

void ClanModel::GetClanAds(Callback<const std::vector<ClanAdvertModel>&> onSuccess, Reply onFailure) {
  auto read = [me = shared_from_this()](const Json& reply) {
    std::vector<ClanAdvertModel> adverts;
    // An advert that names no clan gets this one. Those that aren't active are left out of what
    // onSuccess receives.
    for (const auto& json : reply["data"]["advertise"].items())
      if (ClanAdvertModel advert(json, *me); advert.isActive) adverts.push_back(std::move(advert));
    return adverts;
  };
  request(ServerPaths::clanFetchAdvertisesForAdmin,
          {{"player_id", LocalPlayer::GetInstance().id}, {"clan_id", id}}, RequestNames::fetchClanAds,
          onSuccess, onFailure, read);
}

void ClanModel::CreateAd(int categoryId, Callback<const ClanAdvertModel&> onSuccess, Reply onFailure) {
  const Form form{{"player_id", LocalPlayer::GetInstance().id},
                  {"clan_id", id},
                  {"category_id", categoryId},
                  {"request_id", requestId("advert " + std::to_string(categoryId))}};
  auto read = [me = shared_from_this(), categoryId](const Json& reply) {
    ClanAdvertModel created(reply["data"]["advertise"], *me);
    ClanAnalytics::LogAdCreated(*me, categoryId);
    return created;
  };
  request(ServerPaths::clanCreateAdvertise, form, RequestNames::createClanAds, onSuccess, onFailure, read);
}

// Has no `read` step: a report changes nothing that this device holds.
void ClanModel::ReportClanName(int64_t clanId, Reply onSuccess, Reply onFailure) {
  request(ServerPaths::clanReport, {{"reported_clan_unique_id", clanId}}, RequestNames::reportClanName,
          onSuccess, onFailure);
}

}  // namespace velmora
