/*
 * Builds the clan from a server reply and then keeps it current from real-time events. The
 * constructor reads the clan itself first, then the feed, then the games, because the games need
 * the clan's data and its waiting flag. Later, TakeEvent puts an event in the feed and, if the
 * feed accepts it, changes members, roles or coins accordingly. The member list is sorted again
 * whenever someone is added or a score is refreshed.
 */
#include "model/clan/clan_model.h"

#include <algorithm>
#include <numeric>

#include "config/server_flags.h"
#include "core/log.h"
#include "core/push_event_type.h"
#include "core/text/text.h"
#include "model/clan/clan_game.h"
#include "model/local_player.h"

namespace velmora {

// Only the exact word "ACTIVE" makes an advert active; a missing status counts as inactive.
ClanAdvertModel::ClanAdvertModel(const Json& json, const AbstractClanModel& ownClan)
    : id(json["id"].toInt64()),
      createdAt(json["created_at"].toInt64(0)),
      expiresAt(json["expires_at"].toInt64()),
      isActive(json["status"].toText("") == "ACTIVE"),
      clan(json["clan"].empty() ? ownClan : AbstractClanModel(json["clan"])),
      category(json["category_id"].toInt()) {}

ClanModel::ClanModel(const Json& data) {
  ParseClan(data["clan"]);
  ParseHistory(data["new_messages"]);
  ParseHistory(data["new_events"]);
  ParseGames(data);
}

void ClanModel::ParseClan(const Json& clan) {
  // All of it or, when something is missing, nothing.
  std::vector<std::shared_ptr<ClanMemberModel>> list;
  // Members are read into a local list first, so one that can't be read throws while the old list
  // is still in place.
  for (const auto& member : clan["members"].items())
    list.push_back(std::make_shared<ClanMemberModel>(member));
  const auto owner = clan["owner_id"].toInt64();
  const int most = clan["max_size"].toInt(), money = clan["coins"].toInt();
  const bool waits = clan["waiting_for_opponent"].toBool();
  ParseWords(clan);
  ParseClanData(clan);

  ownerId = owner;
  maxSize = most;
  coins = money;
  waitingForOpponent = waits;
  // New objects replace the old ones here. Whoever still holds an old member has to go through its
  // `listed()` to reach the new one.
  members = std::move(list);
  SortMembersByScore();
}

void ClanModel::ParseWords(const Json& clan) {
  // Built before any field is assigned, so that what it throws leaves the texts as they were.
  const AbstractClanModel summary(clan);
  minLevel = clan["min_level"].toInt();
  title = summary.title;
  desc = clan["desc"].toText("");
  type = clan["type"].toText("");
}

// What the history tells about the members is in their list already.
void ClanModel::ParseHistory(const Json& entries) {
  for (const auto& event : entries.items()) {
    const auto type = parsePushEventType(event["type"]);
    if (!type) continue;
    // Caught for each entry, so that one bad event doesn't cost the rest of the history.
    try {
      if (auto entry = readClanEvent(*type, event)) clanEvents.Add(std::move(entry));
    } catch (const JsonError& error) {
      Log::warning("an unreadable event " + nameOf(*type) + " of the clan: " + error.what());
    }
  }
}

void ClanModel::ParseGames(const Json& data) {
  canPlay = data["can_play"].toBool(false);
  // If several games are unfinished, the last one in the list becomes the current one.
  for (const auto& json : data["games"].items()) {
    auto game = std::make_shared<AbstractClanGame>(json, *this);
    if (game->IsFinished())
      finishedGames.push_back(std::move(game));
    else
      currentGame = std::move(game);
  }
  // Has to follow the loop: it puts an empty waiting game in place of whatever the loop has found.
  if (waitingForOpponent) SetWaitingForOpponent();
}

void ClanModel::SetWaitingForOpponent() {
  waitingForOpponent = true;
  currentGame = std::make_shared<AbstractClanGame>();
}

bool ClanModel::IsPublic() const { return lowerCase(type) == "public"; }

// With the time over but a round unsent this is still true, while CanPlayNow is false: the player
// can send answers but not begin a round.
bool ClanModel::IsPlaying() const {
  return currentGame && currentGame->state == AbstractClanGame::CLAN_GAME_PLAYING &&
         (currentGame->HasTimeLeft() || ClanGame::HasUnsentRounds(currentGame->gameId));
}

bool ClanModel::CanPlayNow() const { return canPlay && IsPlaying() && currentGame->HasTimeLeft(); }

std::shared_ptr<ClanMemberModel> ClanModel::GetMemberByPlayerId(int64_t playerId) const {
  auto found = std::ranges::find(members, playerId, [](const auto& member) { return member->id; });
  return found == members.end() ? nullptr : *found;
}

std::shared_ptr<ClanMemberModel> ClanModel::Me() const {
  return GetMemberByPlayerId(LocalPlayer::GetInstance().id);
}

int ClanModel::GetTotalAllowedPlayTimes() const {
  return std::accumulate(members.begin(), members.end(), 0,
                         [](int sum, const auto& member) { return sum + member->allowedPlayTimes; });
}

int ClanModel::CountActivePlayingMembers() const {
  return static_cast<int>(std::ranges::count_if(
      members, [](const auto& member) { return member->isActive && member->allowedPlayTimes != 0; }));
}

// Stable, so members with equal scores keep their order: scores 5, 9, 5 become 9 and then the two
// fives as they stood.
void ClanModel::SortMembersByScore() {
  std::ranges::stable_sort(members, std::greater<>(), [](const auto& member) { return member->score; });
}

void ClanModel::UpdateMe() {
  const auto member = Me();
  if (!member) return;
  const auto& me = LocalPlayer::GetInstance();
  member->CopyUser(me);
  member->score = me.score;
  SortMembersByScore();
}

// Someone already listed is left as they are, even if the new object knows more; to replace a
// member, remove them first.
void ClanModel::AddMember(std::shared_ptr<ClanMemberModel> member) {
  if (GetMemberByPlayerId(member->id)) return;
  members.push_back(std::move(member));
  size = static_cast<int>(members.size());
  SortMembersByScore();
}

void ClanModel::RemoveMember(int64_t playerId) {
  if (std::erase_if(members, [playerId](const auto& member) { return member->id == playerId; }))
    size = static_cast<int>(members.size());
}

// The role is held in up to three places, the member, ownerId and the local player, and they are
// changed together here.
void ClanModel::SetMemberRole(int64_t playerId, ClanRole role) {
  if (auto member = GetMemberByPlayerId(playerId)) member->role = role;
  if (role == ClanRole::OWNER) ownerId = playerId;
  auto& me = LocalPlayer::GetInstance();
  if (playerId == me.id) me.clanRole = role;
}

void ClanModel::TakeEvent(PushEventType type, const Json& event) {
  if (type == PushEventType::CLAN_EDITED) return ParseWords(event["clan"]);
  if (type == PushEventType::Clan_GAME_FOUND || type == PushEventType::Clan_GAME_FINISHED) return CatchUp();
  if (type == PushEventType::Clan_GAME_STARTED) {
    coins = event["coins"].toInt(coins);
    // The reply may have told whoever has started it of more already, or have got lost.
    const bool mine = event["clan_member"]["player"]["id"].toInt64(0) == LocalPlayer::GetInstance().id;
    // If the player started the game and it is running already, the reply has brought it, and a
    // waiting game would wipe it out.
    if (!mine || !IsPlaying()) SetWaitingForOpponent();
    return;
  }
  const auto entry = readClanEvent(type, event);
  // An event that the feed refuses ends here, so that a repeated donation isn't added to the coins
  // twice.
  if (!entry || !clanEvents.Add(entry)) return;
  if (const auto* change = dynamic_cast<const ClanEventWithDoer*>(entry.get())) {
    // The event answers a join request, which then has no place in the feed any more.
    if (change->pendingEventId != 0) clanEvents.RemoveJoinRequest(change->pendingEventId);
    if (type == PushEventType::CLAN_USER_ACCEPTED) {
      RemoveMember(change->subject->id);  // whoever has let them in knows less of them
      AddMember(change->subject);
    }
    if (type == PushEventType::CLAN_KICK) RemoveMember(change->subject->id);
    if (type == PushEventType::CLAN_USER_PROMOTE || type == PushEventType::CLAN_USER_DEMOTE)
      SetMemberRole(change->subject->id, change->subject->role);
  } else if (type == PushEventType::CLAN_LEAVE) {
    RemoveMember(static_cast<const ClanMemberEvent&>(*entry).member->id);
  } else if (type == PushEventType::CLAN_USER_DONATE) {
    const auto& donation = static_cast<const ClanDonateEvent&>(*entry);
    const int price = ServerFlags::donationBaseAmount;  // of a ticket
    auto donor = GetMemberByPlayerId(donation.member->id);
    // The player's own came with the reply to the donation.
    if (donation.member->IsLocalPlayer()) return;
    // The clan's coins grow even if the donor isn't on the list; only the donor's own counts need
    // a member.
    coins += donation.donationAmount;
    if (!donor) return;
    donor->weeklyDonation += donation.donationAmount;
    // Whole tickets only: at a price of 100, a donation of 250 gives 2. The check keeps a price of
    // 0 from being divided by.
    if (price > 0) donor->allowedPlayTimes += donation.donationAmount / price;
  }
}

}  // namespace velmora
