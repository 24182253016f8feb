/*
 * Shows the result of a finished clan game with its rewards, and claims them. Setup fills the view
 * and keeps its own copy of the rewards, which ClaimReward then works on, so Setup has to come
 * first. Only a successful claim closes the popup by itself and runs onClaimed_; a failed one
 * brings up the close button and leaves the popup open for another try.
 */
#include "features/clangame/clan_game_finished_popup.h"

#include "core/files.h"
#include "engine/describe.h"
#include "ui/invitation.h"
#include "ui/scene_navigator.h"
#include "ui/screenshot.h"
#include "ui/theme_colors.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<ClanGameFinishedPopup> type("ClanGameFinishedPopup");

struct Look {
  Color color;
  const char *result, *button;
};

// Whatever is neither Win nor Tie gets the look of a defeat, whose button reads OK because there
// is nothing to claim by name.
Look lookOf(ClanGameResult result) {
  if (result == ClanGameResult::Win) return {ThemeColors::GetGreen(4), "We_You_Win", "Claim_Reward"};
  if (result == ClanGameResult::Tie) return {ThemeColors::GetBlue(5), "Tie", "Claim_Reward"};
  return {ThemeColors::GetRed(5), "We_You_Lose", "OK"};
}

}  // namespace

void ClanGameFinishedPopup::Setup(const ClanGameRewards& finished, Action onClaimed) {
  model_ = finished;
  onClaimed_ = std::move(onClaimed);
  const auto& game = finished.clanGame;
  const Look look = lookOf(game.result);
  headerBannerImage->setColor(look.color);
  headerBannerText->setKey(look.result);
  myClanName->setText(game.myClan.title);
  myClanScore->setText(std::to_string(game.myClanScore));
  opponentClanName->setText(game.opponent.title);
  opponentClanScore->setText(std::to_string(game.opponentClanScore));
  // The loop counts the three rows of the view, so the finished game must have a reward for each
  // of them, in the same order.
  for (size_t i = 0; i < rewards.size(); ++i) {
    rewards[i]->Setup(look.color, finished.rewards[i]);
    rewards[i]->SetActiveShine(game.result != ClanGameResult::Lose);
  }
  claimButtonText->setKey(look.button);
}

void ClanGameFinishedPopup::ClaimReward() {
  const Waiting wait(*this);
  model_->ClaimReward(wait.then(&ClanGameFinishedPopup::OnClaimSucceeded),
                      wait.then(&ClanGameFinishedPopup::OnClaimFailed));
}

void ClanGameFinishedPopup::OnClaimSucceeded() {
  ClosePopup();
  onClaimed_();
}

// Whoever can't take it now may leave it for later.
void ClanGameFinishedPopup::OnClaimFailed(const Json& reply) {
  closeButton->setActive(true);
  LinkPopup::Setup(reply);
}

void ClanGameFinishedPopup::ClosePopup() { SceneNavigator::BackFrom(*this); }

void ClanGameFinishedPopup::Share() {
  const std::string file = Files::dataFolder() + "/clangame.png";
  // The callback holds its own copy of the path, so it doesn't depend on this method still
  // running. Each share uses the same file name.
  Screenshot::CaptureScreenshot(*this, 0.1f, file, [file] { Invitation::ShareLevel(file); });
}

void ClanGameFinishedPopup::describe(Describe& t) {
  using P = ClanGameFinishedPopup;
  t.members<&P::myClanName, &P::myClanScore, &P::opponentClanName, &P::opponentClanScore,
            &P::headerBannerImage, &P::headerBannerText, &P::rewards, &P::claimButtonText, &P::closeButton>()
      .handlers<&P::ClaimReward, &P::Share, &P::ClosePopup>();
}

}  // namespace velmora
