/*
 * Turns taps on the free coins page into the pages behind them. Each page opens under this page's
 * own parent, so beside it and not inside it. The controller keeps no state of its own; just the
 * profile and the question pages need more than the call that opens them.
 */
#include "features/freecoins/free_coin_scene.h"

#include "engine/describe.h"
#include "features/factory/question_factory.h"
#include "features/freecoins/lucky_wheel_page.h"
#include "features/freecoins/referral_page.h"
#include "features/settings/invite_friends_page.h"
#include "features/settings/user_profile_page.h"
#include "model/local_player.h"
#include "ui/pages.h"
#include "ui/sign_up_offer.h"

namespace velmora {
namespace {

const Registered<FreeCoinSceneController> type("FreeCoinSceneController");
// The set-up is empty, since this page loads nothing when it opens.
const Pages::Registered<FreeCoinSceneController> page(Page::FreeCoins, "free_coins", [](auto&) {});

constexpr auto kScene = "FreeCoinScene";  // in reports

}  // namespace

void FreeCoinSceneController::ShowReferralPage() { ReferralPage::Open(node().parent()); }
void FreeCoinSceneController::ShowInviteFriendsPage() { InviteFriendsPage::Open(node().parent()); }

void FreeCoinSceneController::ShowLuckyWheelPage() { LuckyWheelPage::Open(node().parent()); }

void FreeCoinSceneController::ShowUserProfilePage() {
  // Guests don't reach the profile; the offer to sign up takes its place.
  if (LocalPlayer::GetInstance().guest)
    OfferSignUp({});
  else
    UserProfilePage::Open(node().parent());
}

void FreeCoinSceneController::ShowSubmitQuestion() {
  // Open can give null, and then there is nothing to set up.
  if (auto* factory = QuestionFactoryController::Open(node().parent())) factory->SetupSubmitQuestion(kScene);
}

void FreeCoinSceneController::ShowReviewQuestion() {
  if (auto* factory = QuestionFactoryController::Open(node().parent())) factory->SetupReviewQuestion(kScene);
}

void FreeCoinSceneController::describe(Describe& t) {
  using S = FreeCoinSceneController;
  t.handlers<&S::ShowReferralPage, &S::ShowInviteFriendsPage, &S::ShowLuckyWheelPage, &S::ShowUserProfilePage,
             &S::ShowSubmitQuestion, &S::ShowReviewQuestion>();
}

}  // namespace velmora
