/*
 * Shows the profile of a clan, the player's own or another, and lets the player join, leave or
 * edit it. Open fetches the statistics first and creates the page only when they have come, then
 * Setup fills it in one go. After that, update keeps just the buttons in step with the player's
 * membership. Joining and the return to the Clan tab are free functions, so they work without this
 * page.
 */
#include "features/clan/clan_profile.h"

#include "core/localization.h"
#include "engine/describe.h"
#include "engine/scene_file.h"
#include "features/clan/clan_edit_popup.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "ui/app_link.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora {

using CurrentGameHolder::CurrentClan;
using Localization::GetText;

namespace {

const Registered<ClanBestMember> memberType("ClanBestMember");
const Registered<ClanProfileController> pageType("ClanProfileController");

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

void write(const Ref<Label>& label, int64_t number) { label->setText(std::to_string(number)); }

}  // namespace

// Runs after a clan was founded, joined or left, when the player's clan is no longer what it was
// before.
void goToClanTab() {
  SceneNavigator::BackTo("MainScene");
  appLink.reloadClan();
}

// There are two good outcomes: an answer with data means that the player is in and goes to the
// Clan tab, while one without it means that the request is pending. Only the second uses onAsked,
// which is handed to the message.
void joinClan(const ClanModel& clan, JoinRequestSource source, Action onAsked) {
  // Without a clan in the answer its leaders decide.
  auto joined = [asked = onAsked.pinned()](const Json& reply) {
    if (!reply["data"].empty()) return goToClanTab();
    tell("Clan_Join_Request", GetText("Please_Wait_For_Leader_Or_Coleader_Acceptance"), asked);
  };
  const Waiting wait;
  clan.Join(source, clan.type, wait.then(joined), wait.failed());
}

void ClanBestMember::Setup(const AbstractPlayer& player) {
  avatar->ShowPlayer(player);
  // A clan may have nobody to name yet, for example no donor this week; the place then shows a
  // dash.
  username->setText(player.IsUnset() ? "-" : player.username);
}

void ClanBestMember::describe(Describe& t) {
  t.members<&ClanBestMember::avatar, &ClanBestMember::username>();
}

// ---- The page

void ClanProfileController::Open(std::shared_ptr<ClanModel> clan, JoinRequestSource source, Ref<Node> parent,
                                 Action onClanEdited) {
  // Everything is captured by value, because this runs after Open has returned. The copied pointer
  // keeps the clan alive until the statistics arrive.
  auto show = [clan, source, parent, onClanEdited](const ClanStatistics& statistics) {
    if (auto* page = SceneNavigator::OpenClonedState<ClanProfileController>(SceneFile::shared("clan_profile"),
                                                                            parent, {.bars = NoBars}))
      page->Setup(clan, statistics, source, onClanEdited);
  };
  // There is no page yet that the waiting could be tied to, unlike in the methods below.
  const Waiting wait;
  ClanStatistics::FetchClanStats(clan->id, wait.then(show), wait.failed());
}

void ClanProfileController::Setup(std::shared_ptr<ClanModel> clan, const ClanStatistics& statistics,
                                  JoinRequestSource source, Action onClanEdited) {
  // Comes first, because ShowClanInfo reads clan_. The parameter is empty after the move, so the
  // lines below have to use the member.
  clan_ = std::move(clan);
  joinSource_ = source;
  onClanEdited_ = std::move(onClanEdited);
  ShowClanInfo();
  write(clanCoin, clan_->coins);
  write(clanRank, statistics.clanRank);
  write(clanRecord, statistics.recordScore);
  ShowBestMembers(statistics);
  ShowGameStats(statistics);
  ShowCategoryStats(statistics);
}

// Holds what an edit can change, apart from the statistics, so that OnClanEdited can run it again
// without fetching them anew.
void ClanProfileController::ShowClanInfo() {
  clanName->setText(clan_->title);
  clanDesc->setText(clan_->desc);
  clanType->setKey(clan_->IsPublic() ? "Public" : "Private");
  clanMembers->setText(GetText("Members_Size", {{"$$members", std::to_string(clan_->members.size())}}));
  clanMinLevel->setText(GetText("Required_Level") + ": " + std::to_string(clan_->minLevel));
  ShowButtons();
}

// The player may be removed meanwhile, let in, or made the owner.
void ClanProfileController::update() {
  // An update may come before Setup has given the page its clan.
  if (clan_) ShowButtons();
}

void ClanProfileController::ShowButtons() {
  // Compared by id, since the same clan can be held in two different objects. Without a clan the
  // player sees only the join button; in this clan the leave button, and as its owner the edit
  // button too; in another clan none of them, and their container is hidden as well.
  const bool isOwn = me().HasClan() && me().clan->id == clan_->id;
  joinClanButton->setActive(!me().HasClan());
  leaveClanButton->setActive(isOwn);
  editClanButton->setActive(isOwn && me().IsClanOwner());
  actions->setActive(isOwn || !me().HasClan());
}

void ClanProfileController::ShowBestMembers(const ClanStatistics& statistics) {
  weeklyBestDonator->Setup(statistics.weeklyBestDonator);
  weeklyBestPointer->Setup(statistics.weeklyBestScorer);
  allTimeBestDonator->Setup(statistics.bestDonator);
  allTimeBestPointer->Setup(statistics.bestScorer);
}

void ClanProfileController::ShowGameStats(const ClanStatistics& statistics) {
  write(clanPerfectGames, statistics.perfectGames);
  clanAverageScore->setText(withTenths(statistics.averageScore));
  results->Setup(statistics.gamesPlayed,
                 {statistics.wonPercent, statistics.lostPercent, statistics.tiedPercent});
  // Percentages and counts both go in the order won, lost, tied, so that each count meets its own
  // percentage.
  results->AddCounts({statistics.wonCount, statistics.lostCount, statistics.tiedCount});
}

void ClanProfileController::ShowCategoryStats(const ClanStatistics& statistics) {
  clanCategories->setActive(!statistics.categoryCorrectPercent.empty());
  CategoryPercentage::FillList(*clanCategoriesContainer, *clanCategoryCell,
                               statistics.categoryCorrectPercent);
  // The rows have to be in the container before their bars can grow, so this follows the filling.
  for (auto* row : clanCategoriesContainer->allInChildren<CategoryPercentage>()) row->GrowBar();
}

// ---- What can be done

void ClanProfileController::JoinButtonOnClick() {
  // The action closes this page when the request has to wait for the leaders. Whoever is let in at
  // once leaves it through goToClanTab instead.
  joinClan(*clan_, joinSource_,
           {this, [](const ClanProfileController& page) { SceneNavigator::BackFrom(page); }});
}

void ClanProfileController::LeaveClanOnClick() {
  ask("Leave", GetText("Sure_To_Leave"), {this, &ClanProfileController::LeaveClan});
}

void ClanProfileController::LeaveClan() {
  const Waiting wait(*this);
  clan_->LeaveClan(wait.then(goToClanTab), wait.failed());
}

// The form shows the clan that its tab holds, which may not have been opened yet.
void ClanProfileController::EditClanProfile() {
  // This method is also its own callback: without a loaded clan it starts the loading, and then
  // runs a second time and opens the popup. Membership is checked on both runs, since it may end
  // during the loading.
  if (!me().HasClan()) return;
  if (CurrentClan)
    return ClanEditProfilePopupController::ShowEditProfilePopup({this, &ClanProfileController::OnClanEdited});
  const Waiting wait(*this);
  me().clan->ClanLoad(wait.then(&ClanProfileController::EditClanProfile), wait.failed());
}

void ClanProfileController::OnClanEdited() {
  onClanEdited_();
  // The edit was made on the current clan, which may be another object than the one given to Open.
  // The page changes over to it before drawing, or it could go on showing the old name and
  // description.
  if (CurrentClan) clan_ = CurrentClan;
  ShowClanInfo();
}

void ClanProfileController::describe(Describe& t) {
  using C = ClanProfileController;
  t.members<&C::clanName, &C::clanDesc, &C::clanType, &C::clanMembers, &C::clanMinLevel, &C::actions,
            &C::joinClanButton, &C::leaveClanButton, &C::editClanButton, &C::clanCoin, &C::clanRank,
            &C::clanRecord, &C::weeklyBestDonator, &C::weeklyBestPointer, &C::allTimeBestDonator,
            &C::allTimeBestPointer, &C::clanPerfectGames, &C::clanAverageScore, &C::results,
            &C::clanCategories, &C::clanCategoriesContainer, &C::clanCategoryCell>()
      .handlers<&C::JoinButtonOnClick, &C::LeaveClanOnClick, &C::EditClanProfile>();
}

}  // namespace velmora
