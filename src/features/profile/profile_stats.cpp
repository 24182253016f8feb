/*
 * Fills the profile page of the signed-in player or of somebody else, and handles the taps on it.
 * Opening the page calls Setup, which takes the statistics from ShownProfile and writes each
 * section from them. What is offered depends on whose profile it is: editing the avatar on one's
 * own, reporting the name or inviting to a clan on others. When the page is shown again, enabled()
 * refreshes only what may have changed meanwhile.
 */
#include "features/profile/profile_stats.h"

#include <algorithm>

#include "config/server_flags.h"
#include "content/asset_update_manager.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "features/clan/clan_profile_popup.h"
#include "features/profile/player_popup.h"
#include "features/profile/report_name_popup.h"
#include "features/profile/shown_profile.h"
#include "features/record/record_mode.h"
#include "model/local_player.h"
#include "ui/hierarchy_utils.h"
#include "ui/pages.h"
#include "ui/scene_navigator.h"
#include "ui/shop_page.h"

namespace velmora {
namespace {

const Registered<ProfileStats> type("ProfileStats");
// Setup gets no arguments, so ShownProfile::statistics has to be in place before the page opens.
const Pages::Registered<ProfileStats> page(Page::Profile, "profile", [](auto& profile) { profile.Setup(); });

using Localization::GetText;

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

void write(const Ref<Label>& label, int64_t number) { label->setText(std::to_string(number)); }

}  // namespace

bool ProfileStats::isOwn() const { return player().id == me().id; }

void ProfileStats::Setup() {
  // Must come first, since the steps below read statistics_.
  statistics_ = ShownProfile::statistics;
  UpdateUI();
  SetupRecord();
  SetupAwards();
  SetupCategories();
  SetupTabs();
}

// The player may come back from the shop with another look.
void ProfileStats::enabled() {
  // The page can be enabled before Setup has run; there is nothing to refresh then.
  if (!statistics_) return;
  if (isOwn()) avatar->CreateAvatar(*me().avatar);
  // The start of the hold is kept as a moment in time, so the clock also counts the time spent
  // away. A hold that has ended needs no restart, as its text no longer changes.
  if (recordHeldSince_ && statistics_->flagHoldActive) start(TickRecordHoldTime());
}

void ProfileStats::UpdateUI() {
  UpdateTextFields();
  UpdateClan();
  UpdateRankBar();
  // GameResults wants won, lost, tied, while the statistics list tied before lost. All three are
  // doubles, so the compiler wouldn't notice a swap.
  results->Setup(statistics_->gamesPlayed,
                 {statistics_->wonPercent, statistics_->lostPercent, statistics_->tiedPercent});
  avatar->CreateAvatar(*player().avatar);
  editButton->setActive(isOwn());
  reportButton->setActive(canReportName());
}

void ProfileStats::UpdateTextFields() {
  username->setText(player().username);
  write(level, player().level);
  write(score, statistics_->rankPoint);
  write(averageScore, statistics_->averageScore);
  write(perfectGames, statistics_->perfectGames);
  write(trophies, statistics_->trophies);
}

void ProfileStats::UpdateClan() {
  constexpr size_t kLongestTitle = 16;
  clan->setActive(ServerFlags::clanActive && player().HasClan() && !player().clan->title.empty());
  // Touches the clan only if the line above has shown the node, as a player without one may have
  // no clan object.
  if (clan->active()) clanName->setText(Utils::Truncate(player().clan->title, kLongestTitle));
  clanInviteButton->setActive(!isOwn() && UserPopup::CanInviteToClan(player()));
}

void ProfileStats::UpdateRankBar() {
  write(rank, statistics_->rank);
  totalPlayers->setText(
      GetText("Ranked_Players", {{"$$players", Utils::FormatThousands(statistics_->totalPlayers)}}));
  // With a bar of 600 and a text of 200, room is 70. Rank 25 of 100 puts arrow and text at -150.
  // Rank 1 puts the arrow at -6 but the text at -70, and rank 100 puts them at -600 and -530. The
  // bar must be at least twice as wide as room, since std::clamp needs its lower bound not to
  // exceed the upper.
  const float width = rankBarTransform->width(), room = rankTextTransform->width() / 2 - 30;
  // Without a total, the share is 0 instead of a division by zero.
  const float share = statistics_->totalPlayers > 0 ? static_cast<float>(statistics_->rank) /
                                                          static_cast<float>(statistics_->totalPlayers)
                                                    : 0;
  const float x = std::clamp(share, 0.0f, 1.0f) * width;
  rankArrow->setX(-x);
  rankTextTransform->setX(-std::clamp(x, room, width - room));  // whole, also at both ends
}

// ---- Record mode

void ProfileStats::SetupRecord() {
  if (!hasRecordMode()) return;
  recordPanel->setActive(true);
  write(record, statistics_->bestRecord);
  // Zero means there is no hold to show, and the panel stays as the template has it.
  if (!statistics_->flagHoldTimeSeconds) return;
  // Turns the duration into a starting moment, so that ticks read the clock and add up no errors:
  // 3600 seconds reported now will show as 3605 five seconds later.
  recordHeldSince_ = Utils::UtcNowSeconds() - statistics_->flagHoldTimeSeconds;
  recordHoldTimePanel->setActive(true);
  start(TickRecordHoldTime());
}

// Once when somebody else leads by now.
Routine ProfileStats::TickRecordHoldTime() {
  // The text is written before the flag is tested, so a finished hold gets its time too.
  do {
    recordHoldTime->setText(
        Utils::FormatClock(static_cast<double>(Utils::UtcNowSeconds() - recordHeldSince_), true));
    co_await seconds(1);
  } while (statistics_->flagHoldActive);
}

// ---- Lists

void ProfileStats::SetupAwards() {
  // Goes through the whole catalogue and not just the honors, so awards that the player lacks are
  // listed as well.
  HierarchyUtils::FillList<AwardScript>(
      *awardsContent, *awardTemplate, AssetUpdateManager::Instance().GetRewardData(),
      [this](AwardScript& cell, const auto& award) { cell.Setup(award, statistics_->honors); });
}

void ProfileStats::SetupCategories() {
  categories->setActive(!statistics_->categoryPercentages.empty());
  CategoryPercentage::FillList(*categoriesPanel, *categoryPercentage, statistics_->categoryPercentages);
}

// Only the own profile has a second page.
void ProfileStats::SetupTabs() {
  tabController->node().setActive(isOwn() && ServerFlags::hasVsFriends);
  // Selected even where the tabs are hidden, so that the statistics are the page on show.
  tabController->SelectTab(*statsTab);
}

// ---- What can be done

bool ProfileStats::canReportName() const {
  // A player with the same name as one's own can't be reported for it.
  return !isOwn() && ServerFlags::showReportUsernamePopup && player().username != me().username;
}

void ProfileStats::OnUsernameClick() {
  // The same test that shows reportButton, so a tap on the name of one's own profile does nothing.
  if (!canReportName()) return;
  ReportNamePopup::OpenReportPopup(
      GetText("Report_Username"), GetText("Report_Username_Description"), player().id,
      [](int64_t id, Reply success, Reply failure) { me().ReportUser(id, success, failure); });
}

void ProfileStats::EditAvatarOnClick() {
  // Opens a copy of the shop page under the same parent as this one. Setup is skipped if no shop
  // comes back.
  if (auto* shop = SceneNavigator::OpenClonedState<ShopPage>(Pages::Original(Page::Shop).node(),
                                                             node().parent(), {.bars = ShopBars}))
    shop->Setup(true);
}

void ProfileStats::ClanProfileOnClick() {
  // Needs a clan to exist; UpdateClan hides the clan node for players without one.
  ClanProfilePopup::Open(*player().clan, JoinRequestSource::NORMAL, node().parent());
}

void ProfileStats::ClanInviteOnClick() {
  // Once the invitation is sent, UpdateClan asks CanInviteToClan again, and the button goes if the
  // id is now among the invited ones.
  UserPopup::InviteToClan(player(), {this, &ProfileStats::UpdateClan});
}

void ProfileStats::describe(Describe& t) {
  using P = ProfileStats;
  t.members<&P::username, &P::level, &P::clanName, &P::clan, &P::clanInviteButton, &P::avatar, &P::editButton,
            &P::reportButton, &P::results, &P::score, &P::averageScore, &P::perfectGames, &P::trophies,
            &P::rank, &P::totalPlayers, &P::rankArrow, &P::rankTextTransform, &P::rankBarTransform,
            &P::recordPanel, &P::recordHoldTimePanel, &P::record, &P::recordHoldTime, &P::awardsContent,
            &P::categories, &P::categoriesPanel, &P::awardTemplate, &P::categoryPercentage, &P::tabController,
            &P::statsTab>()
      .handlers<&P::OnUsernameClick, &P::EditAvatarOnClick, &P::ClanProfileOnClick, &P::ClanInviteOnClick>();
}

}  // namespace velmora
