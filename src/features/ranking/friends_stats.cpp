/*
 * Fetches the player's results against friends and fills a searchable list with them. Enabling the
 * page starts a request, and so does its tab as long as nothing has been loaded. The reply is
 * parsed into a model, from which the rows are built anew and kept in cells_, where the search
 * shows or hides them by name. A tapped row hands its friend's id back to the page, which opens
 * the popup with the local player's record of that friend.
 */
#include "features/ranking/friends_stats.h"

#include "config/server_flags.h"
#include "config/server_paths.h"
#include "core/settings.h"
#include "engine/describe.h"
#include "features/new_game/player_cell.h"
#include "model/local_player.h"
#include "ui/hierarchy_utils.h"
#include "ui/waiting.h"

namespace velmora::FriendsStats {
namespace {

const Registered<FriendsStatsPresenter> pageType("FriendsStatsPresenter");
const Registered<FriendsStatsCell> cellType("FriendsStatsCell");

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

}  // namespace

FriendsStatsDataModel::FriendsStatsDataModel(const Json& reply) {
  for (const auto& json : reply["data"].items()) {
    auto& entry = data.emplace_back();
    entry.user_id = json["user_id"].toInt64(0);
    entry.win = json["win"].toInt(0);
    entry.loss = json["loss"].toInt(0);
    entry.tie = json["tie"].toInt(0);
    entry.name = json["name"].toText("");
    entry.avatar.ParseAvatarData(json["avatar"]);
  }
}

// One server keeps them for all regions.
void FriendsStatsService::FetchFriendsStats(Reply onSuccess, Reply onFailure) {
  request(Settings::text("server.iran") + "/api/v1" + ServerPaths::friendsStats, {{"user_id", me().id}},
          "getFriendsStats", std::move(onSuccess), std::move(onFailure));
}

// ---- One friend

void FriendsStatsCell::Setup(const FriendsStatsDeserializeModel& entry, Callback<int64_t> onClick) {
  userId_ = entry.user_id;
  onClick_ = std::move(onClick);
  avatar->CreateAvatar(entry.avatar);
  nameTxt->setText(entry.name);
  winTxt->setText(std::to_string(entry.win));
  equalTxt->setText(std::to_string(entry.tie));
  lostTxt->setText(std::to_string(entry.loss));
}

void FriendsStatsCell::describe(Describe& t) {
  using F = FriendsStatsCell;
  t.members<&F::avatar, &F::nameTxt, &F::equalTxt, &F::winTxt, &F::lostTxt>().handlers<&F::OnClick>();
}

// ---- The page

void FriendsStatsPresenter::created() {
  searchInput->changed.add({this, &FriendsStatsPresenter::Search});
  // The tab is optional, and without one the page loads only when it is enabled.
  if (tab) tab->SetOnTabClick({this, &FriendsStatsPresenter::LoadWhatIsMissing});
}

void FriendsStatsPresenter::enabled() {
  if (ServerFlags::hasVsFriends) LoadStats();
}

void FriendsStatsPresenter::LoadWhatIsMissing() {
  // The tab can be tapped while this page is hidden or already has its list; neither needs a
  // request.
  if (node().shown() && !loaded_) LoadStats();
}

void FriendsStatsPresenter::LoadStats() {
  const Waiting wait(*this);
  FriendsStatsService::FetchFriendsStats(wait.then(&FriendsStatsPresenter::OnStatsLoaded),
                                         wait.failed(&FriendsStatsPresenter::LoadStats));
}

void FriendsStatsPresenter::OnStatsLoaded(const Json& reply) {
  const FriendsStatsDataModel friends(reply);
  // Set only after the reply has been parsed, so a reply that throws leaves the tab able to ask
  // again.
  loaded_ = true;
  for (auto& part : listTitlesContent) part->setActive(!friends.data.empty());
  noFriendsText->setActive(friends.data.empty());
  // The fill below appends every row, so without this a second load would keep the earlier rows in
  // the search too.
  cells_.clear();
  HierarchyUtils::FillList<FriendsStatsCell>(
      *friendListContainer, *cellSample, friends.data, [this](FriendsStatsCell& row, const auto& entry) {
        row.Setup(entry, {this, &FriendsStatsPresenter::ShowUserPopup});
        cells_.push_back(row);
      });
  // Something may have been typed before the reply came, and the new rows haven't been matched
  // against it yet.
  Search(searchInput->text());
}

void FriendsStatsPresenter::Search(const std::string& query) {
  placeholderIcon->setActive(query.empty());
  // Rows are hidden and not removed, so a changed query can bring them back without a new request.
  for (auto& row : cells_) row->node().setActive(nameHasLetters(row->userName(), query));
}

// Over this page's own, which is a profile too.
void FriendsStatsPresenter::ShowUserPopup(int64_t userId) {
  // An id that isn't among the local player's friends gives null, and the tap then does nothing.
  if (const Friend* tapped = me().GetFriendWithId(userId))
    userPopup->ShowPopup(*tapped, node().parent()->parent()->parent(), true, true);
}

void FriendsStatsPresenter::describe(Describe& t) {
  using F = FriendsStatsPresenter;
  t.members<&F::cellSample, &F::friendListContainer, &F::searchInput, &F::placeholderIcon,
            &F::listTitlesContent, &F::noFriendsText, &F::userPopup>()
      .optional<&F::tab>();
}

}  // namespace velmora::FriendsStats
