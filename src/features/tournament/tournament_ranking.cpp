/*
 * Shows a tournament's ranking, and the buttons and clock that fit its status. Setup ranks the
 * players into `places_`, has the list fill its rows and then calls ShowStatus; each row fetches
 * its place back through its parent TournamentRanking. ShowStatus also sets `endTime_` and
 * `isRunning_`, from which update runs the clock and reports its end once. Places count from 0
 * throughout and become 1-based only for display.
 */
#include "features/tournament/tournament_ranking.h"

#include <algorithm>

#include "config/app_constants.h"
#include "config/server_flags.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "model/local_player.h"
#include "ui/theme_colors.h"

namespace velmora {
namespace {

const Registered<TournamentRanking> type("TournamentRanking");
const Registered<TournamentRankingCell> cellType("TournamentRankingCell");

constexpr size_t kMedals = 3;

std::vector<TournamentRanking::Place> ranked(const std::vector<tournament::Player>& players) {
  std::vector<TournamentRanking::Place> places;
  for (const auto& player : players) places.push_back({player});
  // Stable, so players with equal standing keep the order of the server's list.
  std::ranges::stable_sort(places, {}, [](const auto& each) { return each.player.standing(); });
  for (size_t i = 0; i < places.size(); ++i) {
    const auto& player = places[i].player;
    // Equal standing shares a place and the next one is skipped: four players of whom the middle
    // two are equal get 0, 1, 1, 3. Without an answer time nobody shares, so those who haven't
    // played yet get a place each.
    const bool shared =
        i && player.total_answer_time > 0 && player.standing() == places[i - 1].player.standing();
    places[i].place = shared ? places[i - 1].place : i;
  }
  return places;
}

}  // namespace

void TournamentRanking::Setup(const tournament::Tournament& tournament) {
  firstPlaceCoinReward->setText(std::to_string(ServerFlags::tournamentFirstRankCoins));
  secondPlaceCoinReward->setText(std::to_string(ServerFlags::tournamentSecondRankCoins));
  thirdPlaceCoinReward->setText(std::to_string(ServerFlags::tournamentThirdRankCoins));
  // Has to come before the list is touched and before ShowStatus, as both read `places_`.
  places_ = ranked(tournament.players);
  const int count = static_cast<int>(places_.size());
  // Stores the new count and compares the old one: the same number of rows is only refreshed,
  // another one is filled anew.
  if (std::exchange(list->totalCount, count) == count)
    list->RefreshCells();
  else
    list->RefillCells();
  ShowStatus(tournament);
}

// Points into `places_`, so it holds only until the next Setup. Null when the player doesn't take
// part.
const TournamentRanking::Place* TournamentRanking::own() const {
  const auto found = std::ranges::find(places_, LocalPlayer::GetInstance().id,
                                       [](const auto& each) { return each.player.player.id; });
  return found == places_.end() ? nullptr : &*found;
}

void TournamentRanking::ShowStatus(const tournament::Tournament& tournament) {
  using namespace AppConstants;
  const auto is = [&](std::string_view status) { return tournament.status == status; };
  const bool waits = is(stateWaitingForPlayers), over = is(stateFinished) || is(stateQueuedForExpiring);
  const Place* me = own();
  const bool gaveUp = tournament.my_gave_up || (me && me->player.gave_up);
  // The player has nothing left to play or send, though others may still be playing. This hides
  // the buttons for play, continue and synchronize, whatever the status says.
  const bool through = over || gaveUp || is(stateWaitingForResult);

  playBtn->setActive(is(statePlaying) && !through);
  continueBtn->setActive(is(stateContinue) && !through);
  synchronizeBtn->setActive(is(stateSync) && !through);
  waitingForOpponentsBtn->setActive(waits);
  waitingForResultsBtn->setActive(through && !over);
  shareBtn->node().setActive(over);
  // Places 0 to 2 count as a win, but only with a turn played: early on, someone who hasn't played
  // can stand there too.
  const bool wins = me && me->player.turn_played && me->place < kMedals;
  shareBtn->setPicture(wins ? "ui/buttonOffer" : "ui/buttonSecond");
  reviewQuestionsBtn->node().setActive(through);
  // Visible as soon as the player is through, but usable only when the tournament is over.
  reviewQuestionsBtn->setInteractable(over);
  giveUpBtn->node().setActive(!through);
  // A game that waits to be sent can't be given up any more, nor can a tournament that still waits
  // for players.
  giveUpBtn->setInteractable(!is(stateSync) && !waits);

  // 0 means that there is no clock, and update then does nothing.
  endTime_ = waits || over ? 0 : tournament.remaining_time;
  // Not armed when the end has already passed, so showing an expired tournament again doesn't call
  // `onTimeOver_` once more.
  isRunning_ = endTime_ != 0 && Utils::SecondsUntil(endTime_) > 0;
  timerContainer->setActive(endTime_ != 0 && !gaveUp);
  // Takes the place of the clock, so it has to follow the line that shows or hides that.
  statusText->node().setActive(!timerContainer->active());
  statusText->setKey(gaveUp ? "GiveUpStatus" : over ? "Finished" : "Waiting");
  joined->node().setActive(waits);
  joined->setText(std::to_string(tournament.players.size()) + "/" + std::to_string(tournament.size));
}

void TournamentRanking::update() {
  if (!endTime_) return;
  const int64_t left = Utils::SecondsUntil(endTime_);
  timer->setText(Utils::FormatRemainingTime(std::max<int64_t>(left, 0), 4));
  // The exchange disarms it before the call, so later frames stay at zero without calling again.
  if (left <= 0 && std::exchange(isRunning_, false)) onTimeOver_();
}

void TournamentRanking::describe(Describe& t) {
  using R = TournamentRanking;
  t.members<&R::list, &R::refreshControl, &R::userPopup, &R::firstPlaceCoinReward, &R::secondPlaceCoinReward,
            &R::thirdPlaceCoinReward, &R::timerContainer, &R::timer, &R::statusText, &R::joined, &R::playBtn,
            &R::continueBtn, &R::synchronizeBtn, &R::waitingForOpponentsBtn, &R::waitingForResultsBtn,
            &R::shareBtn, &R::reviewQuestionsBtn, &R::giveUpBtn>();
}

// ---- Its rows

void TournamentRankingCell::ScrollCellIndex(int index) {
  // `at` throws if the list asks for a row beyond the current places.
  const auto& [player, place] =
      node().inParents<TournamentRanking>()->places().at(static_cast<size_t>(index));
  player_ = player.player;
  AbstractPlayer shown;
  shown.id = player_.id;
  shown.username = player_.name;
  *shown.avatar = player_.avatar;
  // A negative score is shown as 0.
  ShowPlayer(shown, static_cast<int64_t>(place) + 1, std::max(player.score, 0));
  // Of a game that still has to be sent only the score is known here.
  const bool played = player.turn_played || player.score > 0;
  // No turn and no score, yet an answer time: that player let the tournament pass. With a time of
  // 0 they may still play.
  const bool missed = player.gave_up || (!played && player.total_answer_time > 0);  // the whole tournament
  // The place is cast directly, so the first three values of Medal have to follow the order of the
  // places.
  ShowMedal(place < kMedals && !missed ? std::optional(static_cast<Medal>(place)) : std::nullopt);
  ShowOwn(isOwn(shown));
  if (player.gave_up) indicatePanel->setColor(*ThemeColors::ByName("red3/35"));
  if (played && !player.gave_up)
    timeTxt->setText(Utils::FormatRemainingTime(player.total_answer_time, 4));
  else
    timeTxt->setKey(player.gave_up ? "Gave_Up" : "Not_Played");
  SetRankingStatus(place, missed);
}

// Whoever misses the game can only lose trophies.
void TournamentRankingCell::SetRankingStatus(size_t place, bool missed) {
  const auto& all = ServerFlags::tournamentStars;
  // Places beyond the table get 0. If it held 10, 5 and -5, a player who missed the game would get
  // 0 in the first two places and still -5 in the third.
  const int stars = place >= all.size() ? 0 : missed ? std::min(all[place], 0) : all[place];
  // Hides the whole parent at 0, so the red arrow that 0 would get below isn't seen.
  rankTxt->node().parent()->setActive(stars != 0);
  const Color color = stars > 0 ? ThemeColors::GetGreen(5) : ThemeColors::GetRed(1);
  // Without its sign, which the colour and the arrow show.
  rankTxt->setText(std::to_string(std::abs(stars)));
  rankTxt->setColor(color);
  rankStatus->setColor(color);
  rankStatus->setPicture(stars > 0 ? "icons/arrowUp" : "icons/arrowDown");
}

// The list has no tap for the player's own row.
void TournamentRankingCell::OnClick() {
  const auto& ranking = *node().inParents<TournamentRanking>();
  ranking.userPopup->ShowPopup(AbstractPlayer(player_.profile), ranking.node().parent(), true, false);
}

void TournamentRankingCell::describe(Describe& t) {
  using C = TournamentRankingCell;
  RankRow::describe(t);
  t.members<&C::timeTxt, &C::rankTxt, &C::rankStatus>().handlers<&C::OnClick>();
}

}  // namespace velmora
