/*
 * Shows one ranking, of players or of clans, in a recycling list with two tabs. Setup picks the
 * type, makes new request objects and asks the server; the reply fills the near and top lists of
 * one of them, and ShowList passes on the one for the current tab. A row finds the page above it
 * in the hierarchy and takes its data from there by index, so the list's count has to match the
 * shown rows. The weekly ranking also gets a countdown, rewards and rules, and is loaded again
 * when its week has ended.
 */
#include "features/ranking/rank_list.h"

#include <algorithm>
#include <stdexcept>

#include "core/localization.h"
#include "core/text/text.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "features/clan/clan_profile_popup.h"
#include "model/local_player.h"
#include "ui/pages.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<RankListController> pageType("RankListController");
const Registered<RankCell> cellType("RankCell");

const Pages::Registered<RankListController> weekly(Page::WeeklyRanks, "rank_list",
                                                   [](auto& page) { page.Setup(RankListType::WEEKLY); });
const Pages::Registered<RankListController> score(Page::ScoreRanks, "rank_list",
                                                  [](auto& page) { page.Setup(RankListType::SCORE); });

struct Kind {
  std::string_view type, title, sign;
  // A pointer to member, with which SetPlayer reads the right number from any player. It stays
  // null for clans, which ScrollCellIndex sends to SetClan instead.
  int RankingCellPlayer::*value = nullptr;  // what the rows show; clans have only one score
};
constexpr Kind kKinds[] = {
    {RankListType::SCORE, "Ranking_Score", "icons/star", &RankingCellPlayer::rankScore},
    {RankListType::LEVEL, "Ranking_Level", "icons/crown", &RankingCellPlayer::level},
    {RankListType::WEEKLY, "Ranking_Weekly", "icons/star", &RankingCellPlayer::weeklyScore},
    {RankListType::WRITERS, "Ranking_Writers", "icons/edit", &RankingCellPlayer::writingScore},
    {RankListType::TROPHY, "Ranking_Tournament", "icons/trophy", &RankingCellPlayer::trophies},
    {RankListType::CLAN, "Ranking_Clans", "icons/star"}};

// A type that has no entry in the table throws, so a new ranking needs its entry before a page can
// be set up for it.
const Kind& kindOf(const std::string& type) {
  const auto* found = std::ranges::find(kKinds, type, &Kind::type);
  if (found == std::end(kKinds)) throw std::invalid_argument("no ranking of " + type);
  return *found;
}

// Gives the end of the rows when none is the player's own, which callers have to check before they
// read from it.
template <class Row>
auto ownRow(const std::vector<Row>& rows) {
  return std::ranges::find_if(rows, [](const Row& row) { return isOwn(row); });
}

}  // namespace

void RankListController::created() {
  aroundMeTab->SetOnTabClick({this, &RankListController::AroundMeButtonOnClick});
  bestTab->SetOnTabClick({this, &RankListController::BestButtonOnClick});
}

void RankListController::Setup(const std::string& type) {
  type_ = type;
  title->setKey(kindOf(type).title);
  // A reply is parsed into the object that asked for it, so a late one for an earlier type can't
  // fill the lists of the new one.
  rankList_ = std::make_shared<RankListService>();
  clanRanklist_ = std::make_shared<ClanRankRequest>();
  GetRankList();
}

void RankListController::GetRankList() {
  const Waiting wait(*this);
  const auto loaded = wait.then(&RankListController::OnRankListLoaded);
  if (ofClans())
    clanRanklist_->GetClanRank(loaded, wait.failed());
  else if (type_ == RankListType::WRITERS)
    rankList_->GetWritersRankList(loaded, wait.failed());
  else
    rankList_->GetRankList(type_, loaded, wait.failed());
}

void RankListController::OnRankListLoaded() {
  // Has to be set before the best tab is clicked below: show() would otherwise ask the server
  // again instead of showing the list, and the reply would lead back here.
  loaded_ = true;
  bestPosition_ = 0;
  if (type_ == RankListType::WEEKLY) ShowWeeklyInfo();
  // A player without a clan has no place among them.
  if (ofClans() && clanRanklist_->nearList.empty()) return bestTab->OnPointerClick();
  ShowList();
}

void RankListController::ShowWeeklyInfo() {
  timerObject->setActive(true);
  infoButton->setActive(true);
  weekendCountdown->SetTargetTime(rankList_->endTime);
  weekendCountdown->SetActive(true);
  for (size_t i = 0; i < rewardTexts.size(); ++i)
    rewardTexts[i]->setText(std::to_string(rankList_->rewards[i].coins));
  WriteRules();
  // The page can load more than once, and an earlier routine left running would make a second
  // request at the end of the week.
  stop(nextWeek_);
  nextWeek_ = start(beginNextWeek());

  // The main screen shows the same rank.
  const auto own = ownRow(rankList_->nearList);
  // When the player isn't in the near list, the rank and score known so far stay as they are.
  if (own == rankList_->nearList.end()) return;
  LocalPlayer::GetInstance().weeklyRank = own->rank;
  LocalPlayer::GetInstance().weeklyScore = own->weeklyScore;
}

// The server needs a moment to pay the winners, who find their coins on the main screen.
Routine RankListController::beginNextWeek() {
  co_await until([this] { return Utils::SecondsUntil(rankList_->endTime) <= 0; });
  co_await seconds(3);
  LocalPlayer::GetInstance().isOutdated = true;
  // Should this request fail, a tap on a tab asks again and doesn't show the old week's list. When
  // it succeeds, ShowWeeklyInfo starts this routine anew for the new end time.
  loaded_ = false;
  GetRankList();
}

void RankListController::WriteRules() {
  int last = 0;
  // Turns the number of winners of a medal into their places, counting on from the medal before.
  // With counts of 1, 2 and 7 the three calls give "1", "2 - 3" and "4 - 10".
  const auto places = [&](Medal medal) {
    const int first = last + 1;
    last += rankList_->rewards[static_cast<size_t>(medal)].count;
    return first == last ? std::to_string(first) : std::to_string(first) + " - " + std::to_string(last);
  };
  // The calls must stay in this order, best medal first, because each one moves on the count that
  // the next starts from.
  const std::string gold = places(Medal::Gold), silver = places(Medal::Silver),
                    bronze = places(Medal::Bronze);
  std::string text = Localization::GetText("Ranking_Weekly_Rules",
                                           {{"$$gold", gold}, {"$$silver", silver}, {"$$bronze", bronze}});
  // The text can hold a backslash followed by an n where a line break is meant.
  replaceAll(text, "\\n", "\n");
  rules->setText(text);
}

// A tab also asks again for what couldn't be loaded.
void RankListController::show(RankListMode mode) {
  // Both tabs share one list, so the position of the best must be saved before the mode changes
  // and other rows take their place.
  if (rankList_->viewMode == RankListMode::BEST) bestPosition_ = list->normalizedPosition();
  // Both objects get the mode, which lets showRows look at rankList_ alone, even for clans.
  rankList_->viewMode = clanRanklist_->viewMode = mode;
  loaded_ ? ShowList() : GetRankList();
}

void RankListController::ShowList() {
  ofClans() ? showRows(clanRanklist_->shown()) : showRows(rankList_->shown());
}

template <class Row>
void RankListController::showRows(const std::vector<Row>& rows) {
  constexpr ptrdiff_t kRowsAbove = 4;
  const auto own = ownRow(rows);
  const bool toOwn = rankList_->viewMode == RankListMode::NEAR && own != rows.end();
  list->totalCount = static_cast<int>(rows.size());
  // Starts four rows above the own one, so that those just ahead are seen too: index 10 gives 6,
  // while index 2 gives -2, which is raised to 0.
  list->RefillCells(toOwn ? static_cast<int>(std::max<ptrdiff_t>(own - rows.begin() - kRowsAbove, 0)) : 0);
  // Has to follow the refill, which has just started the list at its first row again.
  if (rankList_->viewMode == RankListMode::BEST) list->setNormalizedPosition(bestPosition_);
  noRanking->setActive(rows.empty());
  // An empty near list of clans means that the player has no clan, so a tip takes the place of the
  // usual text.
  const bool withoutClan = ofClans() && rankList_->viewMode == RankListMode::NEAR;
  noRanking->inChildren<Label>()->setKey(withoutClan ? "Ranking_Clan_Tip" : "No_Ranking");
}

void RankListController::describe(Describe& t) {
  using R = RankListController;
  t.members<&R::title, &R::aroundMeTab, &R::bestTab, &R::list, &R::noRanking, &R::userPopup, &R::timerObject,
            &R::infoButton, &R::weekendCountdown, &R::rewardTexts, &R::rules>();
}

// ---- Its rows

void RankCell::ScrollCellIndex(int index) {
  // The list reuses its cells for other indices, so everything that depends on the row is set
  // again here.
  const RankListController& list = page();
  const auto at = static_cast<size_t>(index);
  scoreSign->setPicture(kindOf(list.rankListType()).sign);
  if (list.rankListType() == RankListType::CLAN)
    SetClan(list.clanRanklist().shown().at(at));
  else
    SetPlayer(list.rankList().shown().at(at));
}

void RankCell::SetPlayer(const RankingCellPlayer& player) {
  const RankListService& list = page().rankList();
  // A copy for OnClick, so a tap still has its player after the page's lists have been replaced.
  cellPlayer_ = player;
  ShowPlayer(player, player.rank, player.*kindOf(list.listType).value);
  ShowMedal(list.MedalOf(player.rank));
  ShowOwn(isOwn(player));
}

void RankCell::SetClan(const AbstractClanModel& clan) {
  cellClan_ = clan;
  ShowClan(clan);
  // The empty value hides the medal that the shared row template has.
  ShowMedal({});
  ShowOwn(isOwn(clan));
}

void RankCell::OnClick() {
  const RankListController& list = page();
  if (cellPlayer_) list.userPopup->ShowPopup(*cellPlayer_, list.node().parent(), true, false);
  if (cellClan_) ClanProfilePopup::Open(*cellClan_, JoinRequestSource::NORMAL, list.node().parent());
}

void RankCell::describe(Describe& t) {
  RankRow::describe(t);
  t.handlers<&RankCell::OnClick>();
}

}  // namespace velmora
