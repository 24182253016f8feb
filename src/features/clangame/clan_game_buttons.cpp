/*
 * Drives the ticket and game buttons of the clan's main page from one ClanModel. Setup takes the
 * model and draws the buttons; update then runs the countdown and draws the game button anew once
 * the game no longer runs. A tap on that button opens the running game, says that an opponent is
 * sought, or asks whether to start a game. Donating and starting a game are both handed onChanged_
 * to report back with.
 */
#include "features/clangame/clan_game_buttons.h"

#include <algorithm>
#include <utility>

#include "config/server_flags.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "engine/tween.h"
#include "features/clangame/clan_game_page.h"
#include "model/clan/clan_badges.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/ui_animations.h"
#include "ui/waiting.h"

namespace velmora {

static const Registered<ClanMainPageButtonsController> type("ClanMainPageButtonsController");

void ClanMainPageButtonsController::Setup(std::shared_ptr<ClanModel> clan, Action onChanged) {
  clan_ = std::move(clan);
  member_ = clan_->Me();
  onChanged_ = std::move(onChanged);
  UpdateGameButton();
  // Setup can run again while an earlier loop still beats. That one ends first, so there are never
  // two, and a member who has tickets by now is left with none.
  stop(beating_);
  if (member_ && member_->allowedPlayTimes == 0) beating_ = start(beat());
  const bool unsent = clan_->currentGame && ClanGame::HasUnsentRounds(clan_->currentGame->gameId);
  // The flag is only touched when something is unsent, because && stops before it otherwise. So
  // the reminder is shown once for this controller, at the first Setup that finds unsent rounds.
  if (unsent && !std::exchange(hasReminded_, true)) start(remindOfUnsentRound());
}

// ---- Tickets

Routine ClanMainPageButtonsController::beat() {
  constexpr double kBeat = 1.2;
  while (true) {
    UiAnimations::BeatUI(*donatePopupButton);
    co_await seconds(kBeat);
  }
}

void ClanMainPageButtonsController::ShowDonatePopup() {
  if (member_) donateController->ShowDonatePopup(member_, onChanged_);
}

// ---- The game

void ClanMainPageButtonsController::UpdateGameButton() {
  // Playing goes before waiting, so the countdown and the animation are never both switched on.
  const bool plays = clan_->IsPlaying(), waits = !plays && clan_->waitingForOpponent;
  timerText->node().setActive(plays);
  waitingForOpponentAnimation->setActive(waits);
  if (waits) UiAnimations::RotateLoop(*waitingForOpponentAnimation, 360, -1, 1.5f);
  // Only this case passes a number to the badge: with a limit of 3 and 1 round played it gets 2.
  // The other cases leave it at 0.
  if (clan_->CanPlayNow() && member_)
    showGame("Play", "ui/button", ServerFlags::clanGameLimit - member_->currentPlayedRoundsCount);
  else if (plays)
    showGame("Observe", "ui/buttonSecond");
  else if (waits)
    showGame("Waiting_For_Opponents", "ui/buttonSecond");
  else
    showGame("Start_New_Game", "ui/button");
}

void ClanMainPageButtonsController::showGame(const char* key, const char* picture, int roundsLeft) {
  gameText->setKey(key);
  gameButton->setPicture(picture);
  canPlayRoundsBadge->ShowBadge(roundsLeft);
}

// The end of the game may be heard of later.
void ClanMainPageButtonsController::update() {
  if (!clan_) return;
  TellWhoStarted();
  // The timer is active only if UpdateGameButton last saw a running game. When the game stops, the
  // branch below calls it once more, which hides the timer, and later updates return here.
  if (!timerText->node().active()) return;
  if (clan_->IsPlaying())
    timerText->setText(
        Utils::FormatCountdown(std::max<int64_t>(0, Utils::SecondsUntil(clan_->currentGame->endingTime))));
  else
    UpdateGameButton();
}

void ClanMainPageButtonsController::GameButtonOnClick() {
  if (clan_->IsPlaying())
    ClanGamePageController::Open(*clan_->currentGame, node().root());
  else if (clan_->waitingForOpponent)
    tell("Waiting_For_Opponents", Localization::GetText("Looking_For_Clan"));
  else
    AskToStartGame();
}

void ClanMainPageButtonsController::AskToStartGame() {
  // A player who is missing from the member list is turned away like a plain member.
  if (!member_ || member_->IsMember())
    return tell("Error", Localization::GetText("Ask_Your_Leader_To_Start_Game"));
  ask("Start_New_Game", Localization::GetText("Do_You_Want_To_Play_Agian"),
      {this, &ClanMainPageButtonsController::StartNewGame});
}

void ClanMainPageButtonsController::StartNewGame() {
  const Waiting wait(*this);
  clan_->StartRandomGame(wait.then([](ClanMainPageButtonsController& buttons) { buttons.onChanged_(); }),
                         wait.then(&ClanMainPageButtonsController::OnStartRefused));
}

// Another leader may have started one.
void ClanMainPageButtonsController::OnStartRefused(const Json& reply) {
  LinkPopup::Setup(reply);
  ClanModel::CatchUp();
}

// Once the player can read it, unless the game is over by then.
void ClanMainPageButtonsController::TellWhoStarted() {
  const std::string& starter = ClanBadges::GameStarter;
  if (starter.empty() || !SceneNavigator::IsOnTop(*this) || UiAnimations::IsStateTransitioning()) return;
  // Both the button and a dismissal clear the shared name. Until then it stays set, and the check
  // for being on top keeps update from opening a second popup over the first.
  const Action read = [] { ClanBadges::GameStarter = ""; };
  // With no game sought or running the news is out of date, so the name is dropped without a
  // popup.
  if (!clan_->waitingForOpponent && !clan_->IsPlaying()) return read();
  PopupView::Open({.title = Localization::GetText("Start_New_Game"),
                   .message = Localization::GetText("Clan_Game_Start", {{"$$username", starter}}),
                   .namesPlayer = true,
                   .buttons = {Localization::GetText("OK")},
                   .actions = {read},
                   .dismissed = read});
}

Routine ClanMainPageButtonsController::remindOfUnsentRound() {
  // An earlier fade leaves the bubble at alpha 0, so it has to be made opaque again before it is
  // switched on.
  syncBubble->setAlpha(1);
  syncBubble->node().setActive(true);
  co_await seconds(2);
  Tween::fade(*syncBubble, 0, 0.3f).then({syncBubble.get(), [](FadeGroup& bubble) {
                                            bubble.node().setActive(false);
                                          }});
}

void ClanMainPageButtonsController::disabled() {
  UiAnimations::KillAllTweens(*donatePopupButton);
  // Hides the bubble at whatever stage the reminder has reached, without waiting for its fade.
  syncBubble->node().setActive(false);
}

void ClanMainPageButtonsController::describe(Describe& t) {
  using B = ClanMainPageButtonsController;
  t.members<&B::donatePopupButton, &B::donateController, &B::gameButton, &B::gameText, &B::timerText,
            &B::canPlayRoundsBadge, &B::waitingForOpponentAnimation, &B::syncBubble>()
      .handlers<&B::ShowDonatePopup, &B::GameButtonOnClick>();
}

}  // namespace velmora
