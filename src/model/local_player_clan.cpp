/*
 * Keeps the player's clan, role and badges in step with the clan topic. EnterClan and ForgetClan
 * are the two ends of a membership. In between, TakeClanEvent applies events to the summary, the
 * role and the loaded clan, and copies them to those who called ListenToClan. A page that loads
 * the clan listens first and then gives both the result and what it heard to TakeClan, which
 * closes the gap between them.
 */
#include "core/push_event_type.h"
#include "engine/wall.h"
#include "model/clan/clan_analytics.h"
#include "model/clan/clan_badges.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "net/message_pipe.h"

namespace velmora {

void LocalPlayer::EnterClan(std::shared_ptr<AbstractClanModel> joined, ClanRole role) {
  if (HasClan()) ForgetClan();
  clan = std::move(joined);
  clanRole = role;
  // Comes after `clan` is set, since the call isn't told which clan is meant.
  MessagePipe::SubscribeToClan();
}

void LocalPlayer::ForgetClan() {
  // Comes first for the same reason: `clan` is still the one to leave.
  MessagePipe::UnSubscribeFromClan();
  CurrentGameHolder::CurrentClan = nullptr;
  clan = nullptr;
  clanRole.reset();
  clanInvitedPlayerIds.clear();
  ClanBadges::CanPlayClanGame = false;
  ClanBadges::ClanMessageCount = 0;
  ClanBadges::GameStarter = "";
}

std::shared_ptr<const LocalPlayer::HeardEvents> LocalPlayer::ListenToClan() {
  // Listeners are held weakly: a caller stops listening by dropping the list, and the next call
  // here clears its entry.
  std::erase_if(clanListeners_, [](const auto& each) { return each.expired(); });
  auto heard = std::make_shared<HeardEvents>();
  clanListeners_.push_back(heard);
  return heard;
}

void LocalPlayer::TakeClan(std::shared_ptr<ClanModel> loaded, const HeardEvents& meanwhile) {
  if (!HasClan() || clan->id != loaded->id) return;  // the player has left meanwhile
  // The clan held until now is kept for its unsent messages, which are added after the replayed
  // events.
  const auto before = std::exchange(CurrentGameHolder::CurrentClan, loaded);
  clan = loaded;
  if (const auto member = loaded->Me()) clanRole = member->role;
  // Other players write some of them: one that can't be read mustn't keep the clan away.
  for (const auto& [type, event] : meanwhile)
    Wall::around("event " + nameOf(type), [&] { loaded->TakeEvent(type, event); });
  // What the player wrote without a connection may still be on its way.
  if (before)
    for (const auto& message : before->clanEvents.Unsent()) loaded->clanEvents.Add(message);
  ClanAnalytics::LogClanLoad(*loaded);
}

// The two that only concern the player come on their own topic, since they hear no clan then, or no more.
void LocalPlayer::TakeClanEvent(PushEventType type, const Json& event) {
  if (type == PushEventType::ACCEPTED_TO_CLAN) {
    auto joined = std::make_shared<AbstractClanModel>(event["clan"]);
    // Being accepted into the clan one is already in changes nothing, so a role above member
    // survives.
    if (!HasClan() || clan->id != joined->id) EnterClan(std::move(joined), ClanRole::MEMBER);
    return;
  }
  if (!HasClan()) return;
  // An event without a clan id counts as meant for this clan. Only the player's own removal ends
  // here; that of another member goes on to the lists below.
  if (type == PushEventType::CLAN_KICK && event["clan_id"].toInt64(clan->id) == clan->id &&
      ClanEventWithDoer(type, event).subject->id == id)
    return ForgetClan();
  const bool loads = type == PushEventType::Clan_GAME_FOUND || type == PushEventType::Clan_GAME_FINISHED;
  // Listeners don't get these two when the clan is loaded, as it catches up instead.
  if (loads && CurrentGameHolder::CurrentClan) return ClanModel::CatchUp();
  if (type == PushEventType::CLAN_MESSAGE && event["recipient"].toInt64(0) != clan->id) return;
  // Without a loaded clan only the summary can change; a loaded one gets the edit through its own
  // TakeEvent below.
  if (type == PushEventType::CLAN_EDITED && !CurrentGameHolder::CurrentClan)
    clan->ParseClanData(event["clan"]);
  if (type == PushEventType::CLAN_USER_PROMOTE || type == PushEventType::CLAN_USER_DEMOTE)
    if (const auto member = ClanEventWithDoer(type, event).subject; member->id == id) clanRole = member->role;
  for (const auto& listener : clanListeners_)
    if (auto heard = listener.lock()) heard->emplace_back(type, event);
  if (const auto& held = CurrentGameHolder::CurrentClan) held->TakeEvent(type, event);
  if (type != PushEventType::Clan_GAME_STARTED) return;
  const ClanMemberModel starter(event["clan_member"]);
  ClanBadges::GameStarter = starter.IsLocalPlayer() ? "" : starter.username;
}

}  // namespace velmora
