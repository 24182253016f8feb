/*
 * Lets a member choose an amount of coins and sends it as a donation. DonateController opens the
 * popup and gives it today's total and a callback; the popup changes the amount in steps and
 * returns it when confirmed. The controller then makes the request and runs the caller's action
 * once that succeeds. The member and the action are kept in the controller between these stages.
 */
#include "features/clan/donation.h"

#include "config/server_flags.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora {

static const Registered<ClanDonatePopup> popupType("ClanDonatePopup");
static const Registered<DonateController> controllerType("DonateController");

void ClanDonatePopup::Setup(const std::string& titleText, const std::string& descriptionText,
                            int donatedToday, Callback<int> onDone) {
  title->setText(titleText);
  description->setText(descriptionText);
  step_ = ServerFlags::donationBaseAmount;
  donatedToday_ = donatedToday;
  onDone_ = std::move(onDone);
  // Starts at one step, or at 0 when the daily limit is already reached, which leaves the donate
  // button off. The amount is added to what is there, so Setup counts on a new popup whose amount
  // is still 0.
  change(donatedToday < ServerFlags::clanDailyDonationLimit ? step_ : 0);
}

// The single place where the amount changes, so the label and the three buttons follow it
// together.
void ClanDonatePopup::change(int by) {
  donationAmount_ += by;
  amount->setText(std::to_string(donationAmount_));
  // Tests the next step, not the present amount. With a step of 50, a limit of 200 and 100 given
  // today, an amount of 50 allows one more (50 + 50 + 100 = 200), while 100 does not.
  rightButton->setInteractable(step_ + donationAmount_ + donatedToday_ <=
                               ServerFlags::clanDailyDonationLimit);
  // One step is the least that can be chosen, so the amount cannot be brought down to 0 by this
  // button.
  leftButton->setInteractable(donationAmount_ > step_);
  donateButton->setInteractable(donationAmount_ > 0);
}

void ClanDonatePopup::OnClick() {
  OnClose();
  onDone_(donationAmount_);
}

void ClanDonatePopup::OnClose() { SceneNavigator::BackFrom(*this); }

void ClanDonatePopup::describe(Describe& t) {
  using P = ClanDonatePopup;
  t.members<&P::title, &P::description, &P::amount, &P::rightButton, &P::leftButton, &P::donateButton>()
      .handlers<&P::IncreaseAmount, &P::DecreaseAmount, &P::OnClick, &P::OnClose>();
}

// ---- What follows

void DonateController::ShowDonatePopup(std::shared_ptr<ClanMemberModel> player, Action onDone) {
  player_ = player->listed();
  onDone_ = std::move(onDone);
  auto* popup = SceneNavigator::OpenClonedPopup<ClanDonatePopup>(donatePopup, nullptr);
  if (!popup) return;
  using Localization::GetText;
  // Reads as given today out of the limit, such as "100/200".
  const std::string today = std::to_string(player_->playerTodayDonation) + "/" +
                            std::to_string(ServerFlags::clanDailyDonationLimit);
  popup->Setup(
      GetText("Donation_New", {{"$$value", today}}),
      GetText("You_Get_XP_On_Donation_New", {{"$$unit", std::to_string(ServerFlags::donationBaseAmount)},
                                             {"$$value", std::to_string(ServerFlags::donationBaseXp)}}),
      player_->playerTodayDonation, {this, &DonateController::OnDonateConfirmed});
}

void DonateController::OnDonateConfirmed(int amount) {
  const Waiting wait(*this);
  // The action runs after the donation has gone through; a failure is left to `wait` and does not
  // reach the caller.
  player_->Donation(amount, wait.then([](DonateController& self) { self.onDone_(); }), wait.failed());
}

void DonateController::describe(Describe& t) { t.members<&DonateController::donatePopup>(); }

}  // namespace velmora
