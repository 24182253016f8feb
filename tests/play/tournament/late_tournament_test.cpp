/*
 * Lets tournaments begin and end while the player is on another page, in the middle of a request
 * or without a connection, and checks that page and list catch up. The tests fill the tournament
 * or move the server's time at the awkward moment.
 */
#include "app/game_lists.h"
#include "support/tournament_fixture.h"
#include "ui/deep_link_manager.h"

using namespace velmora;

// What comes while the player looks elsewhere, and what is done at the last moment.
using LateTournament = TournamentPlayer;

TEST_F(LateTournament, ItsPageKnowsWhatHasHappenedWhileItOpened) {
  join();
  const int64_t id = tournament();
  leave();
  player.step(1);  // the main screen listens
  Json reply;
  // Fetched before the tournament is full and used to open the page afterwards. The page so begins
  // with an outdated state and must find out about the start by itself.
  TournamentGameSession::PostFetchTournament(id, [&](const Json& fetched) { reply = fetched; }, {});
  player.settle();
  server.fillTournaments();
  player.waitFor([&] { return player.sees("Your Turn"); }, "the start on the list");
  TournamentController::Open(reply, Stage::get().find<GameLists>()->pages);
  EXPECT_EQ(page().gameSession->Status(), AppConstants::stateWaitingForPlayers);
  listen();
  EXPECT_TRUE(player.sees("Play"));
  EXPECT_EQ(page().ranking->places().size(), 10u);
}

TEST_F(LateTournament, BeginsWhileItIsJoinedOrAskedFor) {
  press("Star League");
  askSlowly("/tournament/attend", [this] { player.tap("Join"); });
  // The tournament fills up while the reply is still on its way, so the news of the start and the
  // reply cross.
  server.fillTournaments();
  player.stepUntil([] { return Stage::get().find<TournamentController>() != nullptr; }, "its page");
  player.step(0.6);
  leave();
  EXPECT_TRUE(player.sees("Your Turn")) << "on the list";

  join();
  askSlowly("/tournament/fetch", [this] { player.drag({540, 900}, {540, 1500}); });
  server.fillTournaments();
  player.waitFor([this] { return player.sees("Play"); }, "the start");
  player.settle();
  EXPECT_TRUE(player.sees("Play"));
}

TEST_F(LateTournament, WaitsForWhoeverGoesOnJustBeforeItsEnd) {
  joinFull();
  play.start();
  play.choose(true);
  restart();
  server.letPass(3500);
  press("Tournament Game");
  listen();
  play.start("Continue");
  // After 3500 seconds these 150 go beyond the hour a tournament lasts, yet the game under way
  // still counts: one right answer before the restart and three after it make 4.
  server.letPass(150);
  play.playOn(3);
  EXPECT_TRUE(player.sees("Waiting for Results"));
  server.letPass(400);
  hear("Share");
  EXPECT_EQ(page().gameSession->GetPlayerData(me().id)->score, 4);
}

TEST_F(LateTournament, SaysWhyAGameNoLongerCounts) {
  joinFull();
  play.start();
  // This is too late even for a game under way, so it must not be offered for sending again.
  server.letPass(4000);
  play.playOn(12);
  EXPECT_TRUE(player.sees("انتهت هذه البطولة."));
  press("OK");
  EXPECT_TRUE(player.sees("Finished"));
  EXPECT_FALSE(player.sees("Synchronize"));
}

TEST_F(LateTournament, IsOverAlsoWithoutAConnection) {
  joinFull();
  server.refuse("/tournament/fetch");
  // Without fetch and broker, the game has only its own clock to notice the end by.
  server.broker(false);
  player.step(3605);
  EXPECT_FALSE(player.sees("Play"));
  EXPECT_TRUE(player.sees("Finished"));
}

TEST_F(LateTournament, IsEnteredByAVideoThatALinkHasInterrupted) {
  // The link comes once during the video and once after its prize is earned. Either way the prize
  // is kept, and the next tap on Join by Video enters at once.
  for (bool atItsEnd : {false, true}) {
    press("Star League");
    player.tap("Join by Video");
    player.see("AdCard");
    if (!atItsEnd) DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!settings");
    player.see("Advert_Prize_Earned");
    player.tap("Close");
    if (atItsEnd) DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!settings");
    player.settle();
    leave();
    press("Star League");
    press("Join by Video");
    listen();
    EXPECT_TRUE(player.sees("Waiting for Players")) << "without another one";
    leave();
  }
}
