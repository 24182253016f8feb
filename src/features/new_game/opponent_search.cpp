/*
 * Shows a search for an opponent while the server is asked for a game. The request goes out only
 * after a wait, during which the player can still cancel; from then on the way back is locked
 * until the request fails. On success the game is taken, the opponent's avatar grows into view and
 * the match opens a second later. On failure a message is shown and the page closes after it.
 * ChangingFaces is a helper that shows one random avatar after another.
 */
#include "features/new_game/opponent_search.h"

#include <random>

#include "config/server_flags.h"
#include "content/asset_update_manager.h"
#include "engine/describe.h"
#include "engine/tween.h"
#include "features/match/pvp_navigation.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "ui/app_link.h"
#include "ui/link_popup.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/sound_manager.h"

namespace velmora {
namespace {

const Registered<ChangingFaces> facesType("ChangingFaces");
const Registered<NewOpponentSearch> type("NewOpponentSearch");

AvatarModel anyFace() {
  // Seeded once and kept, so that each call goes on in the same series.
  static std::minstd_rand random{std::random_device{}()};
  const auto parts = AssetUpdateManager::Instance().AvatarData();
  if (!parts) return {};
  auto any = [](const AvatarDataModel::Entries& entries) {
    // With 5 entries, a random 17 picks entry 2. An empty list gives id 0, which also avoids a
    // division by zero.
    return entries.empty() ? 0 : entries[random() % entries.size()]->id;
  };
  return {.face = any(parts->faces),
          .mouth = any(parts->mouths),
          .eye = any(parts->eyes),
          .hair = any(parts->hairs)};
}

}  // namespace

void ChangingFaces::enabled() { start(change()); }

Routine ChangingFaces::change() {
  // Has no end of its own; the wait in each turn is what gives control back to the game.
  for (;;) {
    avatar->CreateAvatar(anyFace());
    co_await seconds(interval);
  }
}

void ChangingFaces::describe(Describe& t) { t.members<&ChangingFaces::avatar, &ChangingFaces::interval>(); }

void NewOpponentSearch::enabled() {
  start(SearchRoutine());
  ShowLocalPlayer();
}

void NewOpponentSearch::ShowLocalPlayer() {
  const LocalPlayer& me = LocalPlayer::GetInstance();
  userAvatar->CreateAvatar(*me.avatar);
  userNameTxt->setText(me.username);
}

Routine NewOpponentSearch::SearchRoutine() {
  SceneNavigator::LockBack(*this);
  // The setting is in milliseconds: 3000 make a wait of 3 seconds.
  co_await seconds(ServerFlags::gameMatchAnimationDuration / 1000);
  // The button goes before the request does, since stopping the routine could not call back a
  // request already sent.
  cancelBtn->setActive(false);
  LocalPlayer::GetInstance().StartRandomGame({this, &NewOpponentSearch::RandomGameSuccess},
                                             {this, &NewOpponentSearch::RandomGameFailure}, adWatched_);
}

void NewOpponentSearch::CancelGame_OnClick() {
  // Stopped first, so that the wait can't run out and ask for a game nobody wants. The lock must
  // be off before Back.
  stopRoutines();
  SceneNavigator::LockBack(*this, false);
  SceneNavigator::Back();
}

void NewOpponentSearch::RandomGameSuccess(const Json& reply) {
  PVPController::TakeGame(reply["data"]["game"]);
  ShowOpponent();
}

void NewOpponentSearch::ShowOpponent() {
  // Reads the current game, so TakeGame has to come before.
  const Opponent& opponent = CurrentGameHolder::Game->opponent;
  OppNameTxt->setText(opponent.username);
  oppAvatar->ShowPlayer(opponent);
  oppAvatarAnim->setActive(false);
  found->setActive(!opponent.IsUnset());
  SoundManager::Instance().PlayAudioOnce(SoundManager::CHALLENGE_SOUND);
  Node& shown = oppAvatar->node();
  // Made small before it becomes visible, or it would flash up at its old size.
  shown.setScale({0.1f, 0.1f});
  shown.setActive(true);
  Tween::scale(shown, {1.1f, 1.1f}, 0.5f).ease(Ease::OutBack).then({this, [](NewOpponentSearch& search) {
                                                                      search.start(search.OpenGameRoutine());
                                                                    }});
}

Routine NewOpponentSearch::OpenGameRoutine() {
  co_await seconds(1);
  appLink.openMatch();
}

void NewOpponentSearch::RandomGameFailure(const Json& reply) {
  // The cancel button is hidden by now, so without this the player could not leave, nor could
  // CloseAfterDelay go back.
  SceneNavigator::LockBack(*this, false);
  tell("Error", LinkPopup::MessageOf(reply),
       {this, [](NewOpponentSearch& search) { search.start(search.CloseAfterDelay()); }});
}

// Once the popup has left.
Routine NewOpponentSearch::CloseAfterDelay() {
  co_await seconds(0.1);
  SceneNavigator::Back();
}

void NewOpponentSearch::describe(Describe& t) {
  using N = NewOpponentSearch;
  t.members<&N::cancelBtn, &N::userAvatar, &N::oppAvatar, &N::oppAvatarAnim, &N::userNameTxt, &N::OppNameTxt,
            &N::found>()
      .handlers<&N::CancelGame_OnClick>();
}

}  // namespace velmora
