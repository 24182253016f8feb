/*
 * Checks what clan members see of a running game outside its own page, and how the app copes when
 * mates, a leader or the same account on a second client act at the same time. The fixture starts
 * on the page of a running game, so many tests first go back to the clan page and read tickets,
 * badge and button there. self is a second client of the same player, which lets one account act
 * twice.
 */
#include "features/clan/clan_main_page.h"
#include "support/clan_round_fixture.h"
#include "ui/bars/tab_bar.h"

using namespace velmora;

namespace {

// What the members of a clan see of its game on other pages, and what they do to each other meanwhile.
struct ClanGameMembers : ClanRoundPlayer {
  // The result of find is dereferenced unchecked, so the clan page must be on the stage. Call
  // comeFromGame() before left().
  const ClanMainPageController& page() const { return *Stage::get().find<ClanMainPageController>(); }
  // Tickets, and rounds that the badge announces.
  std::string left() const {
    // A hidden badge counts as 0 whatever its text still holds. Five tickets and two playable
    // rounds read "5, 2".
    const auto& badge = *page().clanMainPageButtons->canPlayRoundsBadge;
    return page().clanTicketsText->text() + ", " + (badge.node().active() ? badge.count->text() : "0");
  }
  bool offersAny() const {
    return std::ranges::any_of(play.page().node().allInChildren<ClanGameRoundController>(),
                               [](const auto* cell) { return cell->playButton->node().active(); });
  }
  void comeFromGame() {
    leave();
    player.see("Clan Game");
    player.settle();
  }
};

}  // namespace

TEST_F(ClanGameMembers, KnowWhatTheyHaveLeftHoweverMuchGetsLost) {
  comeFromGame();
  EXPECT_EQ(left(), "5, 2");
  press("Clan Game");
  // The server begins the round and takes the ticket although the app sees an error, so "5, 2"
  // must become "4, 1". Round 2 then brings "4, 0", as only the first round of a game costs a
  // ticket.
  server.loseReply("/clan/game/play");
  tapRound();
  player.settle();
  press("OK");
  comeFromGame();
  EXPECT_EQ(left(), "4, 1");
  press("Clan Game");
  play.playRound(1, 5);
  play.start(2);
  server.loseRequest("/clan/game/submit");
  playOn(5);
  press("OK");
  EXPECT_EQ(offer(2), text("Synchronize"));
  EXPECT_EQ(offer(3), "open") << "two rounds each";
  comeFromGame();
  EXPECT_EQ(left(), "4, 0");
  EXPECT_EQ(button(), text("Observe"));
}

TEST_F(ClanGameMembers, AreNotCalledToPlayWhenOthersHaveTakenAllRounds) {
  for (size_t i = 0; i < play.page().clanGame->rounds.size(); ++i) server.memberPlays(clan, {.correct = 5});
  // The rounds are taken on the server at once, but the news of them comes in bit by bit, so wait
  // until no button is left.
  player.waitFor([this] { return !offersAny(); }, "the last round");
  comeFromGame();
  EXPECT_EQ(button(), text("Observe"));
  EXPECT_EQ(left(), "5, 0");
  EXPECT_FALSE(TabBar::Find()->clanPlayBadge->node().active());
}

TEST_F(ClanGameMembers, ReadTheSameNameOfTheirClanEverywhere) {
  server.endClanGame(clan, 1);
  player.waitFor([this] { return play.page().clanGame->IsFinished(); }, "the end");
  comeFromGame();
  press("Clan Profile");
  press("Edit Clan");
  // The game was played under the old name, but the history and the header of the past game must
  // both show the new one.
  player.type("Clan Name", "Moons");
  player.type("Minimum Level", "8");
  press("Save Clan");
  leave();
  press("Clan_History");
  EXPECT_TRUE(player.sees("Moons"));
  press("Past Game");
  EXPECT_EQ(play.page().header->myClanName->text(), "Moons");
}

TEST_F(ClanGameMembers, CatchUpWithWhatTheyHaveMissed) {
  server.broker(false);
  // Wait until the app has noticed the loss. Otherwise the wait for the channel further down could
  // be met by the old connection.
  player.waitFor([] { return !Stage::get().find<Mqtt>()->IsTunedIn(); }, "the end of the channel");
  server.memberPlays(clan, {.correct = 7});
  server.endClanGame(clan, -1);
  // The fetch made on reconnecting is lost as well, so the app learns of the end only if it asks
  // again. The defeat gives the others one more than our 7, hence 7:8.
  server.loseRequest("/clan/game/fetch");
  server.broker(true);
  player.waitFor([] { return Stage::get().find<Mqtt>()->IsTunedIn(); }, "the channel");
  player.stepUntil([this] { return play.page().clanGame->IsFinished(); }, "the end");
  player.settle();
  EXPECT_EQ(scores(), "7:8");
  comeFromGame();
  EXPECT_EQ(button(), text("Start_New_Game"));
  press("Home");
  player.see("We_You_Lose");
}

TEST_F(ClanGameMembers, CountARoundOnceThatIsPlayedOnTwoPhones) {
  start();
  // The second client hands in the round with 3 while it is still open here. The 8 answered
  // afterwards must not replace or add to that.
  self.playClanRound(round().id, 3);
  playOn(8);
  EXPECT_EQ(score(), "3") << "what came first";
  comeFromGame();
  EXPECT_EQ(left(), "4, 1");
}

TEST_F(ClanGameMembers, ClaimAPrizeOnceOnTwoPhones) {
  play.playRound(1, 6);
  // Read now, because the game page is gone after comeFromGame().
  const auto game = play.page().clanGame->gameId;
  comeFromGame();
  press("Home");
  server.endClanGame(clan, 1);
  player.see("Claim");
  player.settle();
  const int before = coins();
  // The second client takes the prize first. The claim here must still close the popup, and
  // exactly 100 coins are added in all.
  self.data("/clan/game/claim", {{"game_id", std::to_string(game)}});
  press("Claim");
  EXPECT_FALSE(player.sees("Claim"));
  EXPECT_EQ(coins(), before + 100);
  EXPECT_EQ(self.load()["player"]["coin"], coins());
}

TEST_F(ClanGameMembers, ClaimAPrizeOnceAlthoughTheyLeaveMeanwhile) {
  play.playRound(1, 6);
  comeFromGame();
  press("Home");
  server.endClanGame(clan, 1);
  player.see("Claim");
  player.settle();
  const int before = coins();
  server.answerAfter(0.3);
  player.tap("Claim");
  // Just long enough for the claim to be under way, as its reply takes 0.3, before the app goes to
  // the background.
  player.step(0.05);
  leaveFor(95);
  server.answerAfter(0);
  player.settle();
  seeMainScreen();
  player.step(2);
  player.settle();
  EXPECT_FALSE(player.sees("Claim"));
  EXPECT_EQ(coins(), before + 100);
}

TEST_F(ClanGameMembers, SeeTheEndBehindWhateverIsOpen) {
  play.playRound(1, 6);
  player.tap(play.cell(1).user->node());
  player.settle();
  server.endClanGame(clan, 0);
  player.waitFor([this] { return play.page().clanGame->IsFinished(); }, "the end");
  // The end must not close the review that lies on top. The page below changes all the same and
  // shows it on return.
  EXPECT_TRUE(player.sees("1/10"));
  leave();
  EXPECT_TRUE(player.sees("Clan_Game_Finished"));
  EXPECT_FALSE(offersAny());
  EXPECT_EQ(score(), "6");
}

TEST_F(ClanGameMembers, MayStartTheNextOneAsSoonAsTheyArePromoted) {
  PlayerClient leader(server.settings());
  leader.signUp();
  server.joinClan(leader.id, clan, "OWNER");
  server.joinClan(me().id, clan, "MEMBER");
  server.endClanGame(clan, -1);
  // The qualified call skips any override of restart() in the fixtures between, so the player
  // stays on the main screen, where the prize appears.
  Customer::restart();
  press("Claim");
  press("Clan");
  press("Clan Game");
  EXPECT_TRUE(player.sees("Ask_Your_Leader_To_Start_Game"));
  leader.load();
  leader.promote(me().id);  // while that is read
  player.waitFor([this] { return me().clanRole == ClanRole::ADMIN; }, "the promotion");
  press("OK");
  press("Clan Game");
  press("Yes");
  EXPECT_EQ(button(), text("Waiting_For_Opponents"));
}

// What was asked for comes when everything has begun anew.
TEST_F(ClanGameMembers, FindTheMainScreenAfterALongAbsence) {
  comeFromGame();
  for (const char* way : {"Clan Game", "Clan Profile"}) {
    server.answerAfter(0.3);
    player.tap(way);
    leaveFor(300);
    server.answerAfter(0);
    seeMainScreen();
    EXPECT_TRUE(SceneNavigator::IsAtMainScreen()) << way;
    // Back to the clan page, where the next way of the loop is tapped.
    press("Clan");
  }
}
