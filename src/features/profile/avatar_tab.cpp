/*
 * Runs the avatar shop: the player's picks are gathered, shown on a preview with their total, and
 * bought together. pickedParts_ is the state behind all of it, and whatever changes it calls
 * ShowPicks to redraw. A pick comes in through ChangeAvatar, while PurchaseAvatar asks first and
 * SubmitPicks sends the request. As long as picks are open, lateUpdate watches for attempts to
 * leave and answers them with the confirmation popup.
 */
#include "features/profile/avatar_tab.h"

#include <algorithm>

#include "analytics/analytics_manager.h"
#include "content/asset_update_manager.h"
#include "core/localization.h"
#include "engine/controls/input.h"
#include "engine/describe.h"
#include "engine/scene_file.h"
#include "features/profile/select_avatar.h"
#include "model/local_player.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<AvatarPurchaseConfirmation> confirmationType("AvatarPurchaseConfirmation");
const Registered<AvatarTabController> tabType("AvatarTabController");

using Localization::GetText;

// The title found here goes on into PickedPart, so it must also be known to the kinds in
// avatar_parts.cpp and to the layers of the preview.
constexpr std::pair<std::string_view, AvatarDataModel::Entries AvatarDataModel::*> kLists[] = {
    {"Face", &AvatarDataModel::faces},
    {"Mouth", &AvatarDataModel::mouths},
    {"Eye", &AvatarDataModel::eyes},
    {"Hair", &AvatarDataModel::hairs},
    {"Special", &AvatarDataModel::specials}};

const LocalPlayer& me() { return LocalPlayer::GetInstance(); }

}  // namespace

// ---- Before leaving

void AvatarPurchaseConfirmation::Setup(int total, const PreviewAvatar& shown, Action onConfirm) {
  totalPriceText->setText(std::to_string(total));
  // Taken from the preview, since the picks aren't part of the player's own avatar yet.
  avatar->CloneAvatar(shown);
  confirmAction_ = std::move(onConfirm);
}

void AvatarPurchaseConfirmation::ClosePopup() { SceneNavigator::BackFrom(*this); }

void AvatarPurchaseConfirmation::describe(Describe& t) {
  using P = AvatarPurchaseConfirmation;
  t.members<&P::avatar, &P::totalPriceText>().handlers<&P::OnConfirmAvatarPurchaseClick, &P::ClosePopup>();
}

void AvatarTabController::OpenAvatarConfirmationPopup() {
  auto* popup = SceneNavigator::OpenClonedPopup<AvatarPurchaseConfirmation>(
      SceneFile::shared("avatar_confirmation"), nullptr, {this, &AvatarTabController::CancelAvatarSelection});
  // Without a popup the picks stay, and the next attempt to leave tries again.
  if (!popup) return;
  confirmation_ = popup;
  popup->Setup(TotalPrice(pickedParts_), *avatar, {this, &AvatarTabController::PurchaseAvatar});
  start(BlockInputForOneSecond());
}

// The finger that wanted to leave is still down, and must press nothing else.
Routine AvatarTabController::BlockInputForOneSecond() {
  Input::setEnabled(false);
  co_await seconds(1);
  Input::setEnabled(true);
}

bool AvatarTabController::IsTouchOutsideTab() const {
  Node* touched = Input::touching() ? Input::selected() : nullptr;
  // A touch on empty space or on something that can't be pressed leads nowhere, so only controls
  // outside the tab count.
  return touched && Scenery::interactable(*touched) && !touched->within(node());
}

// After everybody else has heard of the back key: the popup that it opens must not be closed by it.
void AvatarTabController::lateUpdate() {
  // The guard still has its value from the frame before. If the back key closes a popup above the
  // tab, the guard was off in that frame, so the same key press doesn't open the confirmation as
  // well.
  if (leaveGuard_ && (IsTouchOutsideTab() || Input::wentDown(Key::Back))) OpenAvatarConfirmationPopup();
  // Leaving is free when nothing is picked. During loading or under another popup the tab doesn't
  // interfere.
  leaveGuard_ = !pickedParts_.empty() && !Loading::IsActive() && SceneNavigator::IsOnTop(*this);
  SceneNavigator::LockBack(*this, leaveGuard_);
}

void AvatarTabController::disabled() {
  leaveGuard_ = false;
  // If the tab goes away within the blocked second, the routine may not get to switch input on
  // again.
  Input::setEnabled(true);
}

// ---- Trying on

void AvatarTabController::enabled() {
  // Old discounts are cleared during this call, so ShowPicks below starts with full prices, and
  // the reply calls it again with those of the sale.
  avatarSalesManager->LoadAvatarsData({this, &AvatarTabController::ShowPicks});
  ShowPicks();
}

void AvatarTabController::ShowPicks() {
  if (!alive()) return;  // a late reply: everything begins anew
  // Starting from the worn avatar takes off whatever is no longer picked.
  avatar->ResetToCurrentAvatar();
  for (const PickedPart& part : pickedParts_) avatar->ChangeAPart(part.title, *part.entry);
  coin->setText(std::to_string(me().coin->amount));
  totalPrice->setText(std::to_string(TotalPrice(pickedParts_)));
  for (auto& button : submitAndDiscardButtons) button->setInteractable(!pickedParts_.empty());
}

void AvatarTabController::CreateAvatarSelectionPopup(const std::string& tabName) {
  const auto parts = AssetUpdateManager::Instance().AvatarData();
  const auto* list = std::ranges::find(kLists, tabName, [](auto& l) { return l.first; });
  // A tab name that isn't in the table, or a catalogue that isn't loaded, opens nothing.
  if (!parts || list == std::end(kLists)) return;
  if (auto* popup =
          SceneNavigator::OpenClonedPopup<SelectAvatarPopup>(SceneFile::shared("select_avatar"), nullptr))
    popup->OpenPopup(*avatar).ChangeContent({(*parts).*list->second, tabName},
                                            {this, &AvatarTabController::ChangeAvatar});
}

void AvatarTabController::ChangeAvatar(const AvatarSelectionPopupModel& list,
                                       const std::shared_ptr<AvatarComponentModel>& entry) {
  // Tried on a copy, so that a refused pick leaves the picks and the preview as they were.
  PickedParts wanted = pickedParts_;
  const auto before = std::ranges::find(wanted, list.Title, &PickedPart::title);
  // A new pick replaces the one of the same kind, which keeps one part for each kind.
  if (before != wanted.end())
    before->entry = entry;
  else
    wanted.push_back({list.Title, entry});
  // The whole selection has to be affordable. With 100 coins and hair for 60 picked, eyes for 50
  // are refused, but other hair for 90 is accepted because it takes the first one's place.
  if (TotalPrice(wanted) > me().coin->amount) return tell("Error", GetText("Dont_have_Enough_Balance"));
  if (entry->level > me().level) return tell("Error", GetText("Code_183"));
  pickedParts_ = std::move(wanted);
  ShowPicks();
}

void AvatarTabController::CancelAvatarSelection() {
  pickedParts_.clear();
  ShowPicks();
}

// ---- Buying

void AvatarTabController::PurchaseAvatar() {
  const Action submit{this, &AvatarTabController::SubmitPicks};
  const int total = TotalPrice(pickedParts_);
  // A total of 0 needs no bill, only the question whether to change.
  if (!total) return ask("Purchase_New_Avatar", GetText("Do_You_Want_To_Change_Avatar"), submit);
  std::string bill;
  for (const auto& [title, entry] : pickedParts_)
    if (!entry->isPurchased) bill += GetText(title) + ": " + std::to_string(DiscountedPrice(*entry)) + "\n";
  ask((GetText("Price") + ": " + std::to_string(total)).c_str(), bill + GetText("Do_You_Want_To_Buy"),
      submit);
}

void AvatarTabController::SubmitPicks() {
  // Parts and price are kept as they were sent, since the picks and the discounts can change
  // before the reply.
  const auto bought = [parts = pickedParts_, price = TotalPrice(pickedParts_)](AvatarTabController& tab) {
    tab.DidSubmitAvatarItems(parts, price);
  };
  const Waiting wait(*this);
  RequestBuyAvatar(pickedParts_, wait.then(bought),
                   wait.then(&AvatarTabController::FailedToSubmitAvatarItems));
}

void AvatarTabController::DidSubmitAvatarItems(const PickedParts& bought, int price) {
  Form event{{"PlayerId", me().id},
             {"PlayerLvl", me().level},
             {"PlayerCurrentCoin", me().coin->amount},
             {"TotalPrice", price}};
  for (const PickedPart& part : bought) event.add(part.title, part.entry->id);
  AnalyticsManager::LogParamedEvent("PurchaseAvatarSuccessful", event);
  CancelAvatarSelection();  // the player's own avatar looks like that now
  // A purchase made from the tab itself may have no such popup to close.
  if (confirmation_) confirmation_->ClosePopup();
}

// What was bought and couldn't be put on costs nothing the next time.
void AvatarTabController::FailedToSubmitAvatarItems(const Json& reply) {
  const std::string reason = LinkPopup::MessageOf(reply);
  AnalyticsManager::LogParamedEvent("FailPurchaseAvatar", {{"PlayerId", me().id},
                                                           {"PlayerLvl", me().level},
                                                           {"PlayersCoin", me().coin->amount},
                                                           {"Reason", reason}});
  // The purchase may have gone through before putting on failed, so the coins are shown anew. The
  // picks stay for another try.
  ShowPicks();
  // ShowPicks checks this only for itself, and a tab that is gone should neither load nor tell
  // anything.
  if (!alive()) return;
  if (Network::isRefusal(reply))  // perhaps since a sale is over
    avatarSalesManager->LoadAvatarsData({this, &AvatarTabController::ShowPicks});
  tell("Error", reason);
}

void AvatarTabController::describe(Describe& t) {
  using T = AvatarTabController;
  t.members<&T::avatar, &T::avatarSalesManager, &T::coin, &T::totalPrice, &T::submitAndDiscardButtons>()
      .handlers<&T::CreateAvatarSelectionPopup, &T::PurchaseAvatar, &T::CancelAvatarSelection>();
}

}  // namespace velmora
