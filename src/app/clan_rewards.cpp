/*
 * Queues the results of finished clan games and shows them one popup at a time. An event enters
 * waiting_ unless its game is already queued, claimed or put aside; update() then opens the first
 * one when the main screen is free, and removes it once its popup has gone.
 */
#include "app/clan_rewards.h"

#include <algorithm>
#include <utility>

#include "app/main_scene.h"
#include "core/push_event_type.h"
#include "engine/describe.h"
#include "net/message_pipe.h"
#include "ui/app_link.h"
#include "ui/scene_navigator.h"
#include "ui/ui_animations.h"

namespace velmora {

static const Registered<ClanRewards> type("ClanRewards");

void ClanRewards::started() {
  mainScene->pullToRefresh->refresh.add({this, [](ClanRewards& rewards) { rewards.left_.clear(); }});
}

void ClanRewards::enabled() {
  MessagePipe::StartListening(PushEventType::Player_Clan_Reward, {this, &ClanRewards::HandleClanRewardEvent});
}

void ClanRewards::disabled() { MessagePipe::StopListening(this); }

void ClanRewards::HandleClanRewardEvent(const Json& event) {
  ClanGameRewards finished(event);
  if (!isKnown(finished.clanGame.gameId)) waiting_.push_back(std::move(finished));
}

bool ClanRewards::isKnown(int64_t game) const {
  return claimed_.contains(game) || left_.contains(game) ||
         std::ranges::any_of(waiting_, [game](const auto& each) { return each.clanGame.gameId == game; });
}

void ClanRewards::update() {
  if (!mainScene->isHere()) left_.clear();
  if (popup_) return;
  // No popup although one was shown means it has closed. Its game is put aside even if unclaimed,
  // so the next load doesn't bring it straight back; clearing left_ lets it return, unless it is
  // in claimed_.
  if (std::exchange(isShown_, false)) {
    left_.insert(waiting_.front().clanGame.gameId);
    waiting_.pop_front();
  }
  if (waiting_.empty() || !mainScene->isHere() || UiAnimations::IsStateTransitioning() ||
      appLink.isBackDefaultMasked)
    return;
  popup_ = SceneNavigator::OpenClonedPopup<ClanGameFinishedPopup>(clanGameFinishedPopup, nullptr);
  isShown_ = static_cast<bool>(popup_);
  // When no popup opened, the entry stays first and the next update tries again.
  if (!isShown_) return;
  const int64_t game = waiting_.front().clanGame.gameId;
  popup_->Setup(waiting_.front(), {this, [game](ClanRewards& rewards) { rewards.OnClaimed(game); }});
}

// The answer to a claim doesn't say what the player has now.
void ClanRewards::OnClaimed(int64_t game) {
  claimed_.insert(game);
  mainScene->Refresh();
}

void ClanRewards::describe(Describe& t) {
  t.members<&ClanRewards::mainScene, &ClanRewards::clanGameFinishedPopup>();
}

}  // namespace velmora
