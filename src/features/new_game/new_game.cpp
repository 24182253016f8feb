/*
 * Starts a game against an opponent chosen by the server, on the page that also lists friends.
 * StartRandomGame asks GameLimits for room first; if there is none, the pop-up calls back into
 * StartGame or StartGameAfterAd. Both end in askForGame, and the server's reply is taken as the
 * current game before the match opens.
 */
#include "features/new_game/new_game.h"

#include "engine/describe.h"
#include "features/match/pvp_navigation.h"
#include "features/new_game/game_limits.h"
#include "model/local_player.h"
#include "ui/app_link.h"
#include "ui/pages.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<SearchAndNewgameController> type("SearchAndNewgameController");
const Pages::Registered<SearchAndNewgameController> page(Page::NewGame, "new_game",
                                                         [](auto& newGame) { newGame.Setup(); });

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

}  // namespace

void SearchAndNewgameController::Setup() { tutorialManager->SelectTutorial({{"13", {}}}); }

// Also when the player is back from finding a new friend.
void SearchAndNewgameController::enabled() {
  FriendsEditor::enabled();
  // The search is repeated with the text still in the field, so the list is fresh but filtered as
  // before.
  Search(searchField->text());
}

void SearchAndNewgameController::StartRandomGame() {
  // Serves both for a game bought with coins and for unlimited games, since neither needs the mark
  // of a watched advert.
  const Action start{this, &SearchAndNewgameController::StartGame};
  if (GameLimits::RoomForGame(node().parent(), gameLimitController, start, start,
                              {this, &SearchAndNewgameController::StartGameAfterAd}))
    StartGame();
}

void SearchAndNewgameController::StartGame() {
  // Checked here and not in StartRandomGame, so that it also holds after the player has just
  // bought unlimited games.
  if (GameLimits::RoomForTurn()) askForGame(false);
}

void SearchAndNewgameController::StartGameAfterAd() { askForGame(true); }

void SearchAndNewgameController::askForGame(bool watchedAd) {
  const Waiting wait(*this);
  me().StartRandomGame(wait.then(&SearchAndNewgameController::RandomGameSuccess), wait.failed(), watchedAd);
}

void SearchAndNewgameController::RandomGameSuccess(const Json& reply) {
  // The game has to be taken first, as openMatch is not told which one to open.
  PVPController::TakeGame(reply["data"]["game"]);
  appLink.openMatch();
}

void SearchAndNewgameController::describe(Describe& t) {
  using S = SearchAndNewgameController;
  FriendsEditor::describe(t);
  t.members<&S::tutorialManager, &S::gameLimitController>().handlers<&S::StartRandomGame>();
}

}  // namespace velmora
