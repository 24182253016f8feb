/*
 * Chooses the page that the Clan tab shows and changes it when the player's situation does. Setup
 * notes the page and the clan id it chose, opens that page and lets it fill itself. Each update
 * compares the note with what would fit now and runs Setup again if they differ. While the server
 * has clans switched off there is no fitting page, and the coming-soon window is active instead.
 */
#include "features/clan/clan_main.h"

#include "config/server_flags.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "features/clan/clan_ads_page.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "ui/bars/tab_bar.h"
#include "ui/pages.h"
#include "ui/scene_navigator.h"
#include "ui/ui_animations.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<ClanUnreachedLevelController> unreachedType("ClanUnreachedLevelController");
const Registered<WithoutClanController> withoutType("WithoutClanController");
const Registered<WithClanController> withType("WithClanController");
const Registered<ClanMainController> mainType("ClanMainController");
const Pages::Registered<ClanMainController> page(Page::Clan, "clan", [](auto& tab) { tab.Setup(); });

LocalPlayer& me() { return LocalPlayer::GetInstance(); }
// Zero stands for having no clan.
int64_t ownClan() { return me().HasClan() ? me().clan->id : 0; }

}  // namespace

void ClanUnreachedLevelController::Setup() {
  why->setText(Localization::GetText("Clan_Unreached_Level", {{"$$value", std::to_string(kLowestLevel)}}));
}

void ClanUnreachedLevelController::describe(Describe& t) { t.members<&ClanUnreachedLevelController::why>(); }

void WithoutClanController::Setup() { tabController->SelectTab(*adsPageTabButton); }

void WithoutClanController::describe(Describe& t) {
  t.members<&WithoutClanController::tabController, &WithoutClanController::adsPageTabButton>();
}

void WithClanController::Setup() {
  tabController->SelectTab(*mainPageTabButton);
  Tweens::complete(TabController::kTransition);  // the whole page slides already
  clanMainPage->Setup();
}

// Where the clan's leaders look for members.
void WithClanController::ShowAdsPage() {
  // This copy of the pointer keeps the clan alive during the call, even if the current one is
  // replaced.
  const auto clan = CurrentGameHolder::CurrentClan;
  if (!clan) return;
  const Waiting wait(*this);
  clan->GetClanAds(wait.then(&WithClanController::OnClanAdsLoaded), wait.failed());
}

void WithClanController::OnClanAdsLoaded(const std::vector<ClanAdvertModel>& adverts) {
  if (auto* page = SceneNavigator::OpenClonedState<ClanAdsManagePageController>(adsManager, node().parent(),
                                                                                {.bars = NoBars}))
    page->Setup(adverts);
}

void WithClanController::describe(Describe& t) {
  using W = WithClanController;
  t.members<&W::tabController, &W::mainPageTabButton, &W::clanMainPage, &W::adsManager>()
      .handlers<&W::ShowAdsPage>();
}

// ---- The tab

ClanTabPage* ClanMainController::fittingPage() const {
  // The order decides: the level comes before membership, so a player at level 5 gets the page for
  // unreached levels even with a clan, and one at level 6 goes on to the question of membership.
  if (!ServerFlags::clanActive) return nullptr;
  if (me().level < ClanUnreachedLevelController::kLowestLevel) return unreachedLevelController.get();
  if (me().HasClan()) return withClanController.get();
  return withoutClanController.get();
}

// The page alone wouldn't tell when a player moves from clan 12 straight to clan 15, since both
// show the same one. The id does.
bool ClanMainController::fits() const { return shownPage_ == fittingPage() && shownClan_ == ownClan(); }

void ClanMainController::Setup() {
  // Both are noted before the page is opened, so fits() holds afterwards even if the opening
  // fails, and update doesn't try again each time.
  shownClan_ = ownClan();
  shownPage_ = fittingPage();
  clanComingSoonWindow->setActive(!shownPage_);
  if (SceneNavigator::OpenSubState(
          shownPage_,
          {.isDefaultView = true, .jumpKey = kKey, .onBackAction = {this, &ClanMainController::OnBack}})) {
    shownPage_->Setup();
    withClanController->clanMainPage->clanChat->ShowLatest();
  }
}

// The clan's page begins anew, while a search for a clan goes on. What was counted meanwhile is seen now.
void ClanMainController::OnBack() {
  TabBar::Find()->Clan_OnClick();
  // If another page fits by now, nothing is set up here, and update makes the change.
  if (fits() && shownPage_ == withClanController.get()) withClanController->Setup();
}

void ClanMainController::update() {
  // A change that comes during a transition isn't lost: the note stays as it was, so the
  // comparison fails again on later updates until the transition is over.
  if (!fits() && !UiAnimations::IsStateTransitioning()) Setup();
}

void ClanMainController::describe(Describe& t) {
  using C = ClanMainController;
  t.members<&C::unreachedLevelController, &C::withoutClanController, &C::withClanController,
            &C::clanComingSoonWindow>();
}

}  // namespace velmora
