#include "features/tournament/start_tournament_popup.h"

#include <algorithm>
#include <utility>

#include "analytics/analytics_manager.h"
#include "config/ad_placement_ids.h"
#include "config/players_own.h"
#include "config/server_flags.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "features/freecoins/ads/rewarded_video.h"
#include "features/tournament/tournament_controller.h"
#include "model/local_player.h"
#include "ui/pages.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<StartTournamentPopup> type("StartTournamentPopup");
const Pages::Registered<StartTournamentPopup> page(Page::Tournament, "start_tournament", [](auto&) {});

// How many videos were left when one was watched that hasn't led into a tournament yet: it counts for the
// next try.
PlayersOwn<std::optional<int>> leftWhenWatched;

// Once fewer are left the video has led into one, though the reply was lost. More come back in time.
bool hasWatched() {
  std::optional<int>& before = leftWhenWatched;
  const int left = ServerFlags::tournamentRemainingAdTimes;
  if (before) before = left < *before ? std::nullopt : std::optional(left);
  return before.has_value();
}

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

// What the player has after entering. A reply that was lost may have reached the list with a load.
void take(const Json& reply, bool withAd) {
  const TournamentData entered(reply["data"]);
  // It may be the entry for a heart whose reply was lost, and has used no video.
  if (withAd && entered.remaining_advertise_times != *leftWhenWatched) leftWhenWatched = std::nullopt;
  ServerFlags::tournamentRemainingAdTimes = entered.remaining_advertise_times;
  ServerFlags::tournamentNextAdAt = entered.next_advertise_at;
  me().hearts.lastHeartRevivedAt = entered.last_heart_revived_at;
  me().hearts.SetAmount(entered.new_hearts);
  std::erase_if(me().tournaments, [&](const auto& listed) { return listed.id == entered.tournament.id; });
  me().tournaments.emplace_back(reply["data"]["tournament"]);
}

}  // namespace

void StartTournamentPopup::update() {
  const int left = ServerFlags::tournamentRemainingAdTimes;
  const int64_t wait = left > 0 || hasWatched() ? 0 : Utils::SecondsUntil(ServerFlags::tournamentNextAdAt);
  videoAdBadge->ShowBadge(std::max(left, 0));
  videoAdBtn->setInteractable(wait < 1);
  videoAdBtnText->setActive(wait < 1);
  videoAdTimer->node().setActive(wait >= 1);
  videoAdTimer->setText(Utils::FormatCountdown(std::max<int64_t>(wait, 0)));
}

void StartTournamentPopup::StartTournamentByWatchingVideoAd() {
  if (hasWatched()) return attend(true);
  RewardedVideo::Watch(AdPlacementIds::StarLeagueUnitId(), "tournament fee", "Main Scene",
                       {this, &StartTournamentPopup::OnAdRewarded});
}

// A link may have led elsewhere while the video was seen.
void StartTournamentPopup::OnAdRewarded() {
  leftWhenWatched = ServerFlags::tournamentRemainingAdTimes;
  if (!live()) return;
  Loading::SetActive(true);
  waitsAfterAd_ = true;
  start(AttendAfterAd());
}

// The ad network needs a moment to tell the game server.
Routine StartTournamentPopup::AttendAfterAd() {
  co_await seconds(1.5);
  waitsAfterAd_ = false;
  attend(true);
}

void StartTournamentPopup::disabled() {
  if (std::exchange(waitsAfterAd_, false)) Loading::SetActive(false);
}

void StartTournamentPopup::attend(bool withAd) {
  const Waiting wait(*this);
  auto attended = [withAd](StartTournamentPopup& popup, const Json& reply) {
    popup.OnAttended(reply, withAd);
  };
  TournamentGameSession::PostAttendTournament(wait.then(attended), wait.failed(), withAd);
}

void StartTournamentPopup::OnAttended(const Json& reply, bool withAd) {
  take(reply, withAd);
  AnalyticsManager::LogParamedEvent("TournamentJoinButton",
                                    {{"UserID", me().id},
                                     {"PlayersLvl", me().level},
                                     {"GameID", reply["data"]["tournament"]["id"].toInt64(0)},
                                     {"EntryType", withAd ? "ad" : "heart"},
                                     {"PlayerRemainedCoins", me().coin->amount}});
  AnalyticsManager::LogEvent("AttendToNewTournament");
  AnalyticsManager::LogMilestone("AttendToNewTournament");
  if (!alive()) return;  // a late reply: everything begins anew

  const Ref<Node> parent = node().parent();
  ClosePopup();
  const auto& open = SceneNavigator::navigationStack;
  if (!open.empty() && open[0].jumpKey == TournamentController::JUMP_TO_TOURNAMENT_PAGE_STATE_KEY)
    SceneNavigator::Back();  // the new one's page takes the place of the other's
  TournamentController::Open(reply, parent);
}

void StartTournamentPopup::ClosePopup() { SceneNavigator::BackFrom(*this); }

void StartTournamentPopup::describe(Describe& t) {
  using S = StartTournamentPopup;
  t.members<&S::videoAdBtn, &S::videoAdBtnText, &S::videoAdTimer, &S::videoAdBadge>()
      .handlers<&S::StartTournamentByHeart, &S::StartTournamentByWatchingVideoAd, &S::ClosePopup>();
}

}  // namespace velmora
