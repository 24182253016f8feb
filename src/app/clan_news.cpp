#include "app/clan_news.h"

#include <utility>

#include "app/main_scene.h"
#include "core/push_event_type.h"
#include "engine/describe.h"
#include "engine/stage.h"
#include "features/chat/clan_chat.h"
#include "features/clan/clan_main.h"
#include "model/clan/clan_badges.h"
#include "model/clan/clan_model.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "net/message_pipe.h"
#include "ui/scene_navigator.h"

namespace velmora {
namespace {

const Registered<ClanNews> type("ClanNews");

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

// What the player has written or done comes back to them as well.
bool isOwn(const Json& event) {
  const Json &leader = event["clan_leader"], &member = event["clan_member"];
  const Json& doer = !leader.empty() ? leader : member;
  return event["sender"].toInt64(doer["player"]["id"].toInt64(0)) == me().id;
}

}  // namespace

void ClanNews::enabled() {
  using enum PushEventType;
  for (auto event : {PENDING_JOIN_REQUEST, CLAN_USER_ACCEPTED, CLAN_USER_REJECTED, CLAN_KICK, CLAN_LEAVE,
                     CLAN_USER_PROMOTE, CLAN_USER_DEMOTE, CLAN_USER_DONATE, ACCEPTED_TO_CLAN, Clan_GAME_FOUND,
                     Clan_GAME_FINISHED, Clan_GAME_STARTED, CLAN_MESSAGE, CLAN_EDITED})
    MessagePipe::StartListening(
        event, {this, [event](ClanNews& news, const Json& data) { news.OnEvent(event, data); }});
}

void ClanNews::disabled() { MessagePipe::StopListening(this); }

// Not only events bring the player into a clan and out of it, and its games end by the clock.
void ClanNews::update() {
  const int64_t clan = me().HasClan() ? me().clan->id : 0;
  if (std::exchange(shownClan_, clan) != clan) mainScene->ShowClan();
  const int count = ClanBadges::ClanMessageCount;
  if (std::exchange(shownCount_, count) != count) mainScene->SetupTabbarBadges();
  const auto& held = CurrentGameHolder::CurrentClan;
  if (!held || ClanBadges::CanPlayClanGame == held->CanPlayNow()) return;
  ClanBadges::CanPlayClanGame = held->CanPlayNow();
  mainScene->SetupTabbarBadges();
}

void ClanNews::OnEvent(PushEventType event, const Json& data) {
  if (event == PushEventType::CLAN_KICK && !me().HasClan()) return OnRemoved();
  if (event == PushEventType::CLAN_EDITED) return mainScene->ShowClan();
  if (!me().HasClan() || isOwn(data) || Stage::get().find<ClanChatController>()) return;
  ++ClanBadges::ClanMessageCount;
  mainScene->CountEvent();
}

// The inbox says by whom, as soon as the main screen has loaded the player. The event comes on two ways.
void ClanNews::OnRemoved() {
  if (!std::exchange(shownClan_, 0)) return;
  mainScene->ShowClan();
  mainScene->CatchUp();
  if (Stage::get().find<ClanMainController>()) SceneNavigator::BackTo("MainScene");
}

void ClanNews::describe(Describe& t) { t.members<&ClanNews::mainScene>(); }

}  // namespace velmora
