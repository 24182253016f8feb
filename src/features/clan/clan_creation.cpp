/*
 * Takes a confirmed form through its checks, the price and a last question to the request that
 * creates the clan. Each stage returns early when it isn't passed, so the server hears only of a
 * form without faults, and only after the player has agreed to the cost. The form is read twice,
 * once to check it and once to send it.
 */
#include "features/clan/clan_creation.h"

#include "config/server_flags.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "features/clan/clan_profile.h"
#include "model/local_player.h"
#include "ui/pages.h"
#include "ui/popup_view.h"
#include "ui/waiting.h"

namespace velmora {

using Localization::GetText;

static const Registered<ClanCreationController> type("ClanCreationController");

void ClanCreationController::started() { form->clanTypeSwitch->Toggle(false); }

void ClanCreationController::ConfirmButtonOnClick() {
  // An empty level is a fault here, although ReadForm would fill in the lowest one.
  const std::string faults =
      form->IsComplete() ? ClanFormValidator::Validate(form->ReadForm()) : GetText("Fill_All_Field");
  if (!faults.empty()) return tell("Error", faults);
  const int cost = ServerFlags::clanCreationCost;
  // Having exactly the cost is enough: at a cost of 100, 100 coins go on to the question and 99
  // lead to the offer of the shop.
  if (LocalPlayer::GetInstance().coin->amount < cost)
    return ask("You_Dont_Have_Enough_Coin", GetText("Want_To_Go_To_Shop"),
               {this, &ClanCreationController::OpenShop});
  PopupView::Open({.title = GetText("Create_Clan"),
                   .message = GetText("Sure_Create_Clan"),
                   .buttons = {std::to_string(cost) + " " + GetText("Coin"), GetText("Dont_Want")},
                   .actions = {{this, &ClanCreationController::RequestCreation}}});
}

void ClanCreationController::RequestCreation() {
  const Waiting wait(*this);
  ClanModel::CreateClan(form->ReadForm(), wait.then(goToClanTab), wait.failed());
}

// Below the bars, which lie in the scene as well.
void ClanCreationController::OpenShop() {
  if (auto* shop = Pages::Open(Page::Shop, node().root(), ShopBars)) shop->node().setIndex(1);
}

void ClanCreationController::describe(Describe& t) {
  using C = ClanCreationController;
  t.members<&C::form>().handlers<&C::ConfirmButtonOnClick>();
}

}  // namespace velmora
