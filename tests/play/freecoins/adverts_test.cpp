#include "config/server_flags.h"
#include "features/freecoins/ads/ads_manager.h"
#include "support/match_fixture.h"
#include "support/tournament_fixture.h"

using namespace velmora;

namespace {

// Adverts where players meet them.
struct Adverts : MatchTest {
  void SetUp() override {
    server.opponentsAnswer(0, 1);
    server.adverts(true);
    signUp();
    knowTheGame();
    // The level is changed on the server, so the game has to start again to learn of it.
    server.setPlayer(me().id, "level", 2);
    restart();
  }
  // The script is shared by all tests in the process and would otherwise reach into the next one.
  void TearDown() override { AdNetwork::script = {}; }
  // As after the next sign-in.
  void load(const AdNetwork::Script& script) {
    AdNetwork::script = script;
    AdsManager::Instance().LoadAdService();
    player.step(1);
  }
  void startGame() {
    press("New Game");
    player.tap("Random Opponent");
    player.see("Board");
  }
  // The next round whose category the player chooses.
  void openOwnRound() {
    // Rounds that already have data from the server had their category chosen, so they are played
    // first, waiting for the turn after each.
    while (CurrentGameHolder::Game->CurrentRound()->hasServerData) {
      match.playRound(1);
      match.waitForTurn();
    }
    match.openRound();
  }
  void playIt() {
    match.turnCard();
    for (int i = 0; i < 3; ++i) {
      match.answer(true);
      match.goOn();
    }
    player.see("Board");
    player.step(1);
  }
  void closeAdvert() {
    player.step(5);
    player.tap("Close");
    // The second tap falls on whatever lies under the closed advert. It must not open the rounds'
    // rules there.
    player.tap("Close");  // twice, as impatient people do
    player.settle();
    EXPECT_FALSE(player.sees("AdCard") || player.sees("Rules_Rounds"));
  }
};

}  // namespace

TEST_F(Adverts, OnlyAWatchedOneBringsAnotherGame) {
  // With no game allowed for free, even the first one needs an advert.
  AppConstants::activeGameLimit = 0;
  press("New Game");
  press("Random Opponent");
  // The first three cases end without an advert: no answer, nothing to show, and one that needs 60
  // seconds where only 1.5 are given. The fourth fails on showing. The last works, but is closed
  // after half a second, which earns nothing.
  const std::pair<AdNetwork::Script, const char*> cases[] = {
      {{.answers = false}, "No_Ad_To_Play"},
      {{.fills = false}, "No_Ad_To_Play"},
      {{.loadSeconds = 60}, "No_Ad_To_Play"},
      {{.showError = "Nothing to show"}, "Nothing to show"},
      {{}, "Video_Ad_Skipped"},
  };
  for (const auto& [script, message] : cases) {
    load(script);
    player.tap("Watch Advert");
    player.step(0.5);
    if (player.sees("AdCard")) press("Close");
    EXPECT_TRUE(player.sees(message)) << message;
    press("OK");
  }
  EXPECT_TRUE(me().games.empty());
  load({});
  player.tap("Watch Advert");
  player.see("Advert_Prize_Earned");
  player.tap("Close");
  player.see("Board");
}

TEST_F(Adverts, BetweenRoundsLeadBackToTheGame) {
  ServerFlags::pvpInterstitialMode = CategoryInterstitialMode::ALL_ROUNDS_AFTER_SET_CATEGORY;
  startGame();
  int shown = 0;
  // Only the first script brings an advert, hence the count of 1 at the end. In the other two
  // cases the board has to come back just the same.
  for (const AdNetwork::Script& script :
       {AdNetwork::Script{}, {.fills = false}, {.showError = "Nothing to show"}}) {
    load(script);
    openOwnRound();
    player.step(1);
    picture("adverts/round_" + std::to_string(shown));
    playIt();
    if (player.sees("AdCard")) {
      ++shown;
      picture("adverts/interstitial");
      closeAdvert();
    }
    match.waitForTurn();
    EXPECT_TRUE(player.sees("Board"));
  }
  EXPECT_EQ(shown, 1);
  picture("adverts/board");
  player.back();
  seeMainScreen();
  load({});
  leave();
  picture("adverts/exit");
  EXPECT_TRUE(player.sees("AdPanel"));
}

TEST_F(Adverts, ComeOnceInAMatchThatGoesOnMeanwhile) {
  startGame();
  openOwnRound();
  playIt();
  ASSERT_TRUE(player.sees("AdCard"));
  match.waitForTurn();  // the opponent has moved
  EXPECT_TRUE(player.sees("AdCard"));
  leaveFor(20);
  closeAdvert();
  openOwnRound();
  playIt();
  // The match has had its advert after the round before, so this round ends without one. The short
  // absence of 20 seconds changes nothing about that.
  EXPECT_FALSE(player.sees("AdCard"));

  // After a long absence everything starts anew.
  ServerFlags::pvpInterstitialMode = CategoryInterstitialMode::ALL_ROUNDS_AFTER_SET_CATEGORY;
  match.waitForTurn();
  openOwnRound();
  playIt();
  ASSERT_TRUE(player.sees("AdCard"));
  // An hour away, unlike the 20 seconds above, leads back to the main screen. The open advert must
  // be gone by then and must not block a new game.
  leaveFor(3600);
  seeMainScreen();
  EXPECT_FALSE(player.sees("AdCard"));
  startGame();
}

namespace {

struct TournamentAdverts : TournamentPlayer {
  void SetUp() override {
    // Set before the base signs in, so that the game knows of adverts from its start.
    server.adverts(true);
    TournamentPlayer::SetUp();
  }
};

}  // namespace

TEST_F(TournamentAdverts, LeadBackToTheTournament) {
  joinFull();
  play.start();
  player.step(1);
  play.playOn(12);
  player.step(1);
  ASSERT_TRUE(player.sees("AdCard"));
  server.opponents(true);  // the others play while it is open
  player.step(5);
  press("Close");
  hear("Review_Questions");
  picture("adverts/tournament");
}
