/*
 * Drives the ranking page: the chosen tab and the period remembered for it pick one of nine slots
 * in lists_, which ShowList either shows or has LoadList fill. A reply is parsed by the matching
 * entry of kRead, stored in the slot it was asked for, and shown only if that choice still stands.
 * update() empties the slots once the earliest known period has ended. RecordRankListController is
 * independent of this and only switches groups of nodes on and off.
 */
#include "features/ranking/record_ranklist.h"

#include <algorithm>

#include "content/asset_update_manager.h"
#include "engine/describe.h"
#include "storage/category_table.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<RanklistController> pageType("RanklistController");
const Registered<RecordRankListController> tabsType("RecordRankListController");

template <class List>
RecordRankList read(const Json& data) {
  return std::make_shared<const List>(data);
}
// Indexed by Who, then by Period, so the order here has to match both enums; a swapped entry would
// look for its rows under the wrong key of the reply.
constexpr RecordRankList (*kRead[3][3])(const Json&) = {
    {read<DailyPlayerRankList>, read<WeeklyPlayerRankList>, read<BestRankPlayerList>},
    {read<FriendsDailyRank>, read<FriendRanklistData>, read<FriendsBestRankList>},
    {read<ClanRankList>, read<ClanWeeklyRanking>, read<ClanRankListAlt>}};

void show(const std::vector<Ref<Node>>& group, bool shown) {
  for (auto& each : group) each->setActive(shown);
}

}  // namespace

void RanklistController::created() {
  for (size_t i = 0; i < tabs.size(); ++i) {
    tabs[i]->SetOnTabClick({this, [i](RanklistController& page) { page.ShowTab(static_cast<Who>(i)); }});
    periodTabs[i]->SetOnTabClick(
        {this, [i](RanklistController& page) { page.ShowPeriod(static_cast<Period>(i)); }});
  }
}

void RanklistController::Setup(int categoryId, bool withClanTab) {
  categoryId_ = categoryId;
  tabs[static_cast<size_t>(Who::Clans)]->node().setActive(withClanTab);
  const auto category = categoryId == -1 ? std::nullopt : CategoryTable().GetDataById(categoryId);
  hasCategory_ = category.has_value();
  title->setActive(!hasCategory_);
  categoryBackground->setActive(hasCategory_);
  if (category) {
    AssetUpdateManager::Instance().LoadAndSetTexture(category->imgUrl, categoryImage.get());
    categoryName->setText(category->title);
  }
  ShowList();
}

void RanklistController::update() {
  if (Utils::Now() <= listsEnd_) return;
  // Reset before ShowList: with the old value left in place, the next update() would empty the
  // slots again and ask anew, frame after frame.
  listsEnd_ = kNever;
  // All nine go, the all-time lists too, although these have no end of their own.
  lists_ = {};
  ShowList();
}

void RanklistController::ShowTab(Who who) {
  who_ = who;
  if (!listOf(chosen())) content->node().setActive(false);  // only another period's may stay until the reply
  // Each tab remembers its own period, so the period buttons have to follow the switch.
  TabButton& period = *periodTabs[static_cast<size_t>(chosen().period)];
  period.tabController->SelectTab(period);
  ShowList();
}

void RanklistController::ShowPeriod(Period period) {
  periods_[static_cast<size_t>(who_)] = period;
  ShowList();
}

void RanklistController::ShowList() {
  const auto& list = listOf(chosen());
  if (!list) return LoadList();
  content->node().setActive(true);
  content->Setup(*list, who_ == Who::Users && !hasCategory_);
}

void RanklistController::LoadList() {
  const Waiting wait(*this);
  // Ties the choice of this moment to the handler, since who_ and periods_ may differ by the time
  // the reply comes.
  const auto handing = [asked = chosen()](auto take) {
    return [asked, take](RanklistController& page, const Json& reply) { (page.*take)(asked, reply); };
  };
  LocalPlayer::GetInstance().FetchRecordRank(who_, chosen().period, categoryId_,
                                             wait.then(handing(&RanklistController::OnListLoaded)),
                                             wait.then(handing(&RanklistController::ShowErrorPopup)));
}

// Meanwhile another list may have been chosen.
void RanklistController::OnListLoaded(Choice asked, const Json& reply) {
  try {
    if (reply["data"].empty()) throw JsonError("a reply without a ranking");
    // A constructor that throws leaves the slot empty, so the next look at this choice asks again.
    listOf(asked) = kRead[static_cast<size_t>(asked.who)][static_cast<size_t>(asked.period)](reply["data"]);
  } catch (const JsonError&) {
    return ShowErrorPopup(asked, {});
  }
  // Null for the all-time lists, which don't derive from IRankPeriodEnd.
  const auto* period = std::visit(
      [](const auto& list) { return dynamic_cast<const IRankPeriodEnd*>(list.get()); }, *listOf(asked));
  // An end that isn't ahead is left out, or update() would soon drop the lists and ask again, over
  // and over. Of the others the earliest wins: with 500 known and 300 arriving, listsEnd_ becomes
  // 300.
  if (period && period->PeriodEndTime() > Utils::Now())
    listsEnd_ = std::min(listsEnd_, period->PeriodEndTime());
  if (asked == chosen()) ShowList();
}

// The tab asks again. Friends' lists only pass on what the server says.
void RanklistController::ShowErrorPopup(Choice asked, const Json& reply) const {
  if (asked == chosen()) content->node().setActive(false);  // it may still show another period
  // A friends' list that fails with an empty reply, such as one that could not be parsed,
  // disappears without a popup.
  if (asked.who != Who::Friends || !reply.empty()) LinkPopup::Setup(reply, {});
}

std::optional<RecordRankList>& RanklistController::listOf(Choice choice) {
  return lists_[static_cast<size_t>(choice.who)][static_cast<size_t>(choice.period)];
}

void RanklistController::describe(Describe& t) {
  using R = RanklistController;
  t.members<&R::tabs, &R::periodTabs, &R::content, &R::title, &R::categoryBackground, &R::categoryImage,
            &R::categoryName>();
}

void RecordRankListController::ShowBest(bool players) {
  show(players ? clanTexts : playerTexts, false);
  show(players ? playerTexts : clanTexts, true);  // last, for those that fit both
  show(cupImages, players);
  show(leaderBoardPanels, true);
  avatar->setActive(players);
}

void RecordRankListController::FriendsTabOnClick() {
  // ShowBest turns the panels on again when one of the other tabs is clicked.
  for (const auto* group : {&clanTexts, &playerTexts, &leaderBoardPanels}) show(*group, false);
}

void RecordRankListController::describe(Describe& t) {
  using R = RecordRankListController;
  t.members<&R::playerTexts, &R::clanTexts, &R::leaderBoardPanels, &R::cupImages, &R::avatar>()
      .handlers<&R::BestPlayersTabOnClick, &R::BestClansTabOnClick, &R::FriendsTabOnClick>();
}

}  // namespace velmora
