/*
 * Shows one tournament in a list and fetches it when tapped. Setup() keeps a copy of the data,
 * from which ShowStatus() derives the texts once, while update() rewrites the countdown as long as
 * `go` is active.
 */
#include "features/tournament/tournament_game_cell.h"

#include <algorithm>

#include "analytics/analytics_manager.h"
#include "config/app_constants.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "features/tournament/tournament_controller.h"
#include "ui/popup_view.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<TournamentGameCellScript> type("TournamentGameCellScript");

// Falls back to a general text when the reply carries no message.
void FailureCallBack(const Json& reply) {
  const std::string message = reply["message"].toText("");
  tell("Error", message.empty() ? Localization::GetText("Code_502") : message);
}

}  // namespace

void TournamentGameCellScript::Setup(const TournamentGameCellData& tournament, Node& parent) {
  cellData_ = tournament;
  pageParent_ = parent;
  const auto leader = tournament.leader();
  topUsername->setText(leader.player.name);
  avatar->CreateAvatar(leader.player.avatar);
  ShowStatus();
}

void TournamentGameCellScript::ShowStatus() {
  using namespace AppConstants;
  const std::string& status = cellData_.status;
  // Giving up outweighs waiting. With 2 of 4 players present the cell shows "2/4", but someone who
  // has given up sees their score and "Finished".
  const bool waits = status == stateWaitingForPlayers && !cellData_.my_gave_up;
  const bool over = cellData_.my_gave_up || status == stateFinished || status == stateQueuedForExpiring;
  userScore->setText(waits ? std::to_string(cellData_.joined) + "/" + std::to_string(cellData_.size)
                           : std::to_string(cellData_.my_score));
  userScoreTitle->setKey(waits ? "Person" : "You");
  go->setActive(!over && !waits && status != stateWaitingForResult);
  // For a game that can be played, "Waiting" is only a placeholder that update() replaces with the
  // countdown.
  statusText->setKey(over ? "Finished" : status == stateSync ? "Synchronize" : "Waiting");
}

// As long as the player may still play, it counts down.
void TournamentGameCellScript::update() {
  // The time is held at 0 once the end has passed, so no negative countdown appears.
  if (go->active() && cellData_.status != AppConstants::stateSync)
    statusText->setText(
        Utils::FormatCountdown(std::max<int64_t>(Utils::SecondsUntil(cellData_.remaining_time), 0)));
}

void TournamentGameCellScript::HandleClick() {
  const Waiting wait(*this);
  auto open = [parent = pageParent_](const Json& reply) {
    AnalyticsManager::LogEvent("TournamentFetch");
    // The parent is held by the lambda itself and checked when the reply comes, as it may be gone
    // by then.
    if (parent) TournamentController::Open(reply, parent);
  };
  TournamentGameSession::PostFetchTournament(cellData_.id, wait.then(open), wait.then(&FailureCallBack));
}

void TournamentGameCellScript::describe(Describe& t) {
  using C = TournamentGameCellScript;
  t.members<&C::buttonBackground, &C::avatar, &C::topUsername, &C::statusText, &C::userScore,
            &C::userScoreTitle, &C::go>()
      .handlers<&C::HandleClick>();
}

}  // namespace velmora
