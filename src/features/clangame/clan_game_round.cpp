/*
 * Shows one round of a clan game: its category, both clans' sides and what the player can do.
 * Setup serves the first showing as well as later updates, and derives everything from the
 * statuses in the round model. A side shows either its bars or a status text. The owner sets
 * onPlay and onSync before Setup, which copies the one it needs into the button, while onReview is
 * read at the tap.
 */
#include "features/clangame/clan_game_round.h"

#include <cmath>

#include "content/asset_update_manager.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "model/games/category_info.h"
#include "ui/ui_animations.h"

namespace velmora {
namespace {

const Registered<ClanGameRoundSide> sideType("ClanGameRoundSide");
const Registered<ClanGameRoundController> roundType("ClanGameRoundController");

constexpr size_t kNameLength = 9;

}  // namespace

// ---- One side

void ClanGameRoundSide::ShowPlayer(const std::optional<AbstractPlayer>& player) {
  // Without a player an empty one is shown, so that nothing of an earlier player stays behind.
  avatar->ShowPlayer(player.value_or(AbstractPlayer()));
  title->setText(player ? Utils::Truncate(player->username, kNameLength) : "");
}

void ClanGameRoundSide::ShowStatus(const char* key) {
  bars->setActive(false);
  statusText->setKey(key);
}

// The red bar is full and the green one covers its share of it, so the red that remains stands for
// the wrong answers. With 2 of 3 right the rate is about 0.667: green fills two thirds, and the
// text is made from 67, rounded rather than cut off.
void ClanGameRoundSide::ShowProgress(float correctRate) {
  showBars(correctRate, 1, Utils::FormatPercent(std::lround(correctRate * 100)));
}

// Begun on this device, and not sent yet.
void ClanGameRoundSide::ShowHalfDone() { showBars(0.5f, 0.6f, ""); }

// Not as if every answer were wrong.
void ClanGameRoundSide::ShowUnplayed() {
  bars->setActive(false);
  statusText->setText(Utils::FormatPercent(0));
}

// Empties the status text, just as ShowStatus hides the bars, so that the two don't show together.
void ClanGameRoundSide::showBars(float green, float red, const std::string& text) {
  bars->setActive(true);
  statusText->setText("");
  UiAnimations::AnimateFillAmount(*greenProgressBar, green);
  UiAnimations::AnimateFillAmount(*redProgressBar, red);
  percentage->setText(text);
}

void ClanGameRoundSide::describe(Describe& t) {
  using S = ClanGameRoundSide;
  t.members<&S::avatar, &S::title, &S::bars, &S::statusText, &S::greenProgressBar, &S::redProgressBar,
            &S::percentage>();
}

// ---- The round

void ClanGameRoundController::Setup(std::shared_ptr<ClanRoundModel> round, bool canPlay) {
  // Compared before round_ is replaced. An update of the same category then keeps its title and
  // icon instead of loading the texture again.
  const bool isKnown = round_ && round_->categoryId == round->categoryId;
  round_ = std::move(round);
  if (!isKnown) ShowCategory();
  ShowOurSide();
  ShowOpponentSide();
  ShowActionButton(canPlay);
}

void ClanGameRoundController::ShowCategory() {
  const CategoryInfo category(round_->categoryId);
  categoryTitle->setText(category.title());
  AssetUpdateManager::Instance().LoadAndSetTexture(category.imagePath(), categoryIcon.get());
}

void ClanGameRoundController::ShowOurSide() {
  using enum ClanRoundStatus;
  user->ShowPlayer(round_->ourPlayer);
  // HALF_DONE and SYNC_REQUIRED look alike here; the player tells them apart by the button, which
  // ShowActionButton sets.
  switch (round_->GetOurStatus()) {
    case FINISHED_PLAYED:
    case PLAYED:
      return user->ShowProgress(round_->GetMyCorrectRate());
    case FINISHED_NOT_STARTED:
      return user->ShowUnplayed();
    case NOT_STARTED:
      return user->ShowStatus("Waiting_For_Answers");
    case PLAYING:
      return user->ShowStatus("Another_User_Playing");
    case HALF_DONE:
    case SYNC_REQUIRED:
      return user->ShowHalfDone();
  }
}

// Whoever has yet to play the round mustn't know how well the others did.
void ClanGameRoundController::ShowOpponentSide() {
  using enum ClanRoundStatus;
  const auto status = round_->GetOpponentStatus();
  // An opponent who has PLAYED stays hidden while our side is NOT_STARTED, HALF_DONE or even
  // SYNC_REQUIRED, and the rate appears once ours is PLAYED too. FINISHED_PLAYED is never hidden,
  // as the test is for PLAYED alone.
  const bool hidden = status == PLAYED && round_->GetOurStatus() != PLAYED;
  opponent->ShowPlayer(round_->opponentPlayer);
  opponentHiddenBadge->setActive(hidden);
  if (hidden)
    opponent->ShowStatus("");
  else if (status == NOT_STARTED)
    opponent->ShowStatus("Waiting_Opponent_Play");
  else if (status == PLAYING)
    opponent->ShowStatus("Another_User_Playing");
  else if (status == FINISHED_NOT_STARTED)
    opponent->ShowUnplayed();
  else
    opponent->ShowProgress(round_->GetOpponentCorrectRate());
}

void ClanGameRoundController::ShowActionButton(bool canPlay) {
  using enum ClanRoundStatus;
  switch (round_->GetOurStatus()) {
    case FINISHED_PLAYED:
    case FINISHED_NOT_STARTED:
      return wait(true);
    case PLAYED:
      // Our part is done, but the round is over only when the opponent has played as well; until
      // then it counts as in progress.
      return wait(round_->GetOpponentStatus() == PLAYED);
    case PLAYING:
      return wait(false);
    case NOT_STARTED:
      // Only a round that hasn't been started depends on canPlay. One that is half done or waits
      // to be sent can be taken up regardless.
      return canPlay ? offer("Play", onPlay) : wait(false);
    case HALF_DONE:
      return offer("Continue", onPlay);
    case SYNC_REQUIRED:
      return offer("Synchronize", onSync);
  }
}

void ClanGameRoundController::offer(const char* key, Callback<ClanRoundModel&> action) {
  playButton->node().setActive(true);
  // The lambda shares ownership of the round, so the reference it passes on stays valid even if
  // round_ is replaced meanwhile.
  playButton->click = [action, round = round_] { action(*round); };
  playButtonText->setKey(key);
  playButtonIcon->setActive(round_->GetOurStatus() == ClanRoundStatus::SYNC_REQUIRED);
  finishButtonText->setActive(false);
  inProgressButtonIcon->setActive(false);
}

// Takes the button away and shows one of two marks: finished when over is true, in progress
// otherwise.
void ClanGameRoundController::wait(bool over) {
  playButton->node().setActive(false);
  finishButtonText->setActive(over);
  inProgressButtonIcon->setActive(!over);
}

void ClanGameRoundController::ShowReviewQuestionPopup() {
  const auto status = round_->GetOurStatus();
  // The questions can be reviewed only once our answers are in, though for PLAYED the opponent may
  // still be playing. In other states the tap does nothing.
  if (status == ClanRoundStatus::FINISHED_PLAYED || status == ClanRoundStatus::PLAYED) onReview(*round_);
}

void ClanGameRoundController::describe(Describe& t) {
  using R = ClanGameRoundController;
  t.members<&R::user, &R::opponent, &R::opponentHiddenBadge, &R::categoryTitle, &R::categoryIcon,
            &R::playButton, &R::playButtonText, &R::playButtonIcon, &R::finishButtonText,
            &R::inProgressButtonIcon>()
      .handlers<&R::ShowReviewQuestionPopup>();
}

}  // namespace velmora
