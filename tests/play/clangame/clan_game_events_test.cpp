/*
 * Drives the app as a member of a clan through a clan game and checks what the game page, the clan
 * button and the prize popups show when news, replies and endings come at awkward moments. The
 * player's own taps alternate with changes made through server behind the app's back. A call hit
 * by loseRequest never reaches the server, while loseReply lets the server act and hides the
 * outcome, so the two leave different states to recover from. With broker(false) pushed news
 * stops, and the app learns of changes only by asking.
 */
#include "app/match_player.h"
#include "support/clan_leader.h"
#include "ui/deep_link_manager.h"

using namespace velmora;

namespace {

// What comes in between.
using ClanGameTest = ClanLeader;

// As the event of a prize tells of it.
Json lostGame() {
  return Json::object({{"game_id", 77},
                       {"my_score", 1},
                       {"opponent_clan_score", 2},
                       {"my_clan_name", "A"},
                       {"opponent_clan_name", "B"},
                       {"clan_added_score", 0},
                       {"added_xp", 0},
                       {"added_coins", 0}});
}

}  // namespace

TEST_F(ClanGameTest, SaysWhyItCannotBeStarted) {
  PlayerClient layla(server.settings());
  layla.signUp();
  server.joinClan(layla.id, clan, "OWNER");
  server.joinClan(me().id, clan, "MEMBER");
  comeBack();
  press("Clan");
  press("Clan Game");
  EXPECT_TRUE(player.sees("Ask_Your_Leader_To_Start_Game"));
  press("OK");
  server.joinClan(me().id, clan, "ADMIN");
  comeBack();
  press("Clan");
  refuse("/clan/game/random", [this] {
    press("Clan Game");
    press("Yes");
  });
  // Here the server does start the game and only the answer is lost. The button must therefore
  // change to waiting by itself after the error is closed, without a second start.
  server.loseReply("/clan/game/random");
  press("Clan Game");
  press("Yes");
  press("OK");
  hearOnButton("Waiting_For_Opponents");
}

TEST_F(ClanGameTest, TakesATicketAndLetsTheOthersWatch) {
  // Without a ticket a found game can only be watched, so round 1 reads "open". Giving coins below
  // turns the same button to Play.
  server.setPlayer(me().id, "tickets", 0);
  comeBack();
  press("Clan");
  press("Clan Game");
  press("Yes");
  server.findOpponent(clan);
  hearOnButton("Observe");
  press("Clan Game");
  EXPECT_EQ(offer(1), "open");
  leave();
  press("Donate");
  press("Give Coins");
  EXPECT_EQ(button(), text("Play"));
  press("Clan Game");
  for (int number : {1, 2}) {
    EXPECT_EQ(offer(number), text("Play"));
    play.playRound(number, 5);
  }
  EXPECT_EQ(offer(3), "open") << "two rounds each";
  EXPECT_EQ(scores(), "10:0");
  leave();
  EXPECT_EQ(button(), text("Observe"));
}

TEST_F(ClanGameTest, GivesARoundToTheFirstWhoTapsIt) {
  begin();
  press("Clan Game");
  server.broker(false);  // the news doesn't come
  // A clan mate takes round 1 while the news is off, so the app still offers it. The tap is turned
  // down, and only then does the cell change, leaving round 2 for the player.
  server.memberPlays(clan, {.onlyBegins = true});
  player.tap(play.cell(1).playButton->node());
  player.settle();
  press("OK");
  EXPECT_EQ(offer(1), "open");
  EXPECT_EQ(offer(2), text("Play"));
  play.playRound(2, 3);
  EXPECT_EQ(scores(), "3:0");
}

TEST_F(ClanGameTest, IsFollowedWhateverLiesOverIt) {
  begin();
  refuse("/clan/game/fetch", [this] { press("Clan Game"); });
  press("Clan Game");
  press("Other Clan");
  server.memberPlays(clan, {.correct = 7});
  hearScore("7:0");
  press("Clan Profile");
  server.memberPlays(clan, {.other = true, .correct = 2});
  server.memberPlays(clan, {.correct = 1});
  leave();
  hearScore("8:2");

  // The mate's ten arrive while the player is answering. Both must be added to the 8 from before:
  // 8 + 10 + 6 = 24.
  play.start(3);
  server.memberPlays(clan, {.correct = 10});
  play.playOn(6);
  hearScore("24:2");

  server.broker(false);
  server.memberPlays(clan, {.correct = 5});
  // With the news off, pulling the page down is what fetches the mate's five: 24 + 5 = 29.
  player.drag({540, 900}, {540, 1500});
  player.settle();
  EXPECT_EQ(scores(), "29:2");
}

TEST_F(ClanGameTest, KeepsItsScoresWhateverWasAskedBefore) {
  begin();
  press("Clan Game");
  play.playRound(1, 6);
  // The fetch is asked for before the mate scores and answered late, so its reply may hold the old
  // 6:0. It must not set the score back from 6 + 7 = 13, which is why the score is checked again
  // after it was heard.
  askSlowly("/clan/game/fetch", [this] { player.drag({540, 900}, {540, 1500}); });
  server.memberPlays(clan, {.correct = 7});
  hearScore("13:0");
  EXPECT_EQ(scores(), "13:0");

  leave();
  press("Clan Game");  // without the questions
  // The same race with the questions of a single round: the late reply must not wipe out the
  // opponents' five.
  askSlowly("/clan/game/round/fetch", [this] { player.tap(play.cell(1).user->node()); });
  server.memberPlays(clan, {.other = true, .number = 1, .correct = 5});
  hearScore("13:5");
  leave();
  server.memberPlays(clan, {.correct = 1});
  hearScore("14:5");
}

TEST_F(ClanGameTest, IsFoundWhileTheClanLoads) {
  press("Clan");
  press("Clan Game");
  press("Yes");
  comeBack();
  askSlowly("/clan/load", [this] { player.tap("Clan"); });
  // The opponent is found between the request for the clan and its reply, so a reply that still
  // tells of waiting must not hide the news.
  server.findOpponent(clan);
  player.settle();
  hearOnButton("Play");
}

TEST_F(ClanGameTest, OffersToSendWhatHasNotArrived) {
  begin();
  press("Clan Game");
  play.start(1);
  server.loseRequest("/clan/game/submit");
  play.playOn(6);
  press("OK");
  EXPECT_EQ(offer(1), text("Synchronize"));
  comeBack();
  // A plain tap, since the notice goes away by itself and has to be caught while it is still up.
  player.tap("Clan");
  player.see("Unsent Round");
  player.step(0.8);
  picture("clan_game/unsent");
  player.settle();
  EXPECT_FALSE(player.sees("Unsent Round"));
  press("Clan Game");
  player.tap(play.cell(1).playButton->node());
  player.settle();
  EXPECT_EQ(scores(), "6:0");
  EXPECT_EQ(offer(1), "open");
}

TEST_F(ClanGameTest, TakesAnswersThatWereBegunInTime) {
  begin();
  // The round is begun after 86,200 and sent only 300 later. By then round 2 can no longer be
  // played, yet the six answers of round 1 still count, and once they are in the clan may start a
  // new game.
  server.letPass(86'200);
  comeBack();
  press("Clan");
  press("Clan Game");
  play.start(1);
  server.loseRequest("/clan/game/submit");
  play.playOn(6);
  press("OK");
  server.letPass(300);
  comeBack();
  press("Clan");
  EXPECT_EQ(button(), text("Observe"));
  press("Clan Game");
  player.tap(play.cell(1).playButton->node());
  player.settle();
  EXPECT_EQ(scores(), "6:0");
  EXPECT_EQ(offer(2), "open");
  leave();
  EXPECT_EQ(button(), text("Start_New_Game"));
}

TEST_F(ClanGameTest, EndsForAMemberWhoIsRemoved) {
  PlayerClient layla(server.settings());
  layla.signUp();
  begin();
  press("Clan Game");
  server.joinClan(layla.id, clan, "OWNER");
  layla.load();
  layla.remove(me().id);
  player.waitFor([this] { return !me().HasClan(); }, "the removal");
  player.see("kick");  // on the main screen
  player.settle();
  leave();
  // The second argument names the result for the player's clan: 1 is a win, 0 a tie, -1 a defeat.
  // The game ends after the removal, so no prize may reach the player although they were on its
  // page.
  server.endClanGame(clan, 1);
  getOnline();
  EXPECT_FALSE(player.sees("Claim"));
}

TEST_F(ClanGameTest, TellsItsPrizeOnTheMainScreenOnly) {
  MatchPlayer match(player);
  begin();
  press("Clan Game");
  play.playRound(1, 6);
  leave();
  press("Home");
  server.opponents(true);
  press("New Game");
  player.tap("Random Opponent");
  player.see("Board");
  match.openRound();
  match.turnCard();
  server.opponents(false);
  // The game ends while a question of another match is open. The prize must wait through all three
  // answers and the board, and show up only after the player has left the match.
  server.endClanGame(clan, 1);
  getOnline();
  EXPECT_TRUE(player.sees("Choice 1"));
  for (int i = 0; i < 3; ++i) {
    match.answer(true);
    match.goOn();
  }
  player.see("Board");
  player.settle();
  EXPECT_FALSE(player.sees("Claim"));
  leave();
  hear("Claim");
  const int before = coins();
  // The same message goes out twice with game_id 77, yet a single We_You_Lose is claimed below
  // before the unclaimed win returns.
  for (int i = 0; i < 2; ++i) server.send(me().id, 36, lostGame());
  getOnline();
  EXPECT_TRUE(player.sees("We_You_Win"));
  player.back();  // without taking it
  player.settle();
  player.see("We_You_Lose");
  player.settle();
  press("Claim");
  hear("We_You_Win");  // until it is taken
  // The claim never reaches the server, so the prize stays due. Closing it merely puts it off, and
  // pulling the main screen down brings it back.
  server.loseRequest("/clan/game/claim");
  press("Claim");
  press("OK");
  server.answerAfter(0.3);
  player.tap("Close");  // for later
  player.step(1);
  server.answerAfter(0);
  getOnline();
  EXPECT_FALSE(player.sees("Claim")) << "with the load that follows a lost reply";
  player.drag({540, 500}, {540, 1100});
  player.see("We_You_Win");
  player.settle();
  // This time the server has handled the claim and the app doesn't know. Claiming again must close
  // the prize, and the coins shown then must be the same after a reload.
  server.loseReply("/clan/game/claim");
  press("Claim");
  press("OK");
  press("Claim");
  const int after = coins();
  EXPECT_GT(after, before);
  EXPECT_FALSE(player.sees("Claim"));
  comeBack();
  EXPECT_FALSE(player.sees("Claim"));
  EXPECT_EQ(coins(), after);
}

TEST_F(ClanGameTest, BringsOnePrizeAfterTheOtherThoughALinkLeadsElsewhereMeanwhile) {
  begin();
  press("Clan Game");
  play.playRound(1, 4);
  leave();
  press("Home");
  server.endClanGame(clan, 1);
  hear("We_You_Win");
  server.send(me().id, 36, lostGame());
  getOnline();
  askSlowly("/clan/game/claim", [this] { player.tap("Claim"); });
  // The link opens another page while the claim is under way. The next prize in line must still
  // come once the player is back.
  DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!settings");
  player.step(1);
  player.settle();
  leave();
  hear("We_You_Lose");
  leave();  // without taking it
  player.drag({540, 500}, {540, 1100});
  server.send(me().id, 36, lostGame());
  hear("We_You_Lose");
}

TEST_F(ClanGameTest, BringsAPrizeToShareAndANewLevel) {
  begin();
  press("Clan Game");
  play.playRound(1, 4);
  leave();
  press("Home");
  // The player is put just below the next level so that the prize of a mere tie is enough to raise
  // it, and the level popup has to follow the claim.
  server.almostNextLevel(me().id);
  server.endClanGame(clan, 0);
  hear("Tie");
  press("Share");
  EXPECT_TRUE(player.sees("ShareSheet"));
  press("Close");
  press("Claim");
  EXPECT_TRUE(player.sees("Level Up"));
  press("Continue");
  EXPECT_FALSE(player.sees("Claim"));
}
