/*
 * Follows games between two clans from the leader's start through the rounds to the prize, with
 * other players acting on further phones or directly on the server. The server finds no opponents
 * by itself unless a test lets it, so each game begins at a known moment. Scores are read from the
 * page and waited for, since results of others arrive as news. Several tests cut that news, lose
 * requests or let time pass, to see that rounds and prizes are neither lost nor counted twice.
 */
#include "app/match_player.h"
#include "features/clangame/clan_game_buttons.h"
#include "model/current_game_holder.h"
#include "support/clan_game_play.h"
#include "support/customer.h"
#include "support/second_phone.h"
#include "ui/bars/tab_bar.h"

using namespace velmora;

namespace {

// The player leads a clan that can play. Others do what the test says.
struct ClanLeader : Customer {
  ClanGamePlay play{player};
  int64_t clan = 0;

  explicit ClanLeader(const std::string& language = "ar") : Customer(language) {}
  void SetUp() override {
    Customer::SetUp();
    // Without this a search could be answered at once, and the waiting state could not be looked
    // at.
    server.opponents(false);
    clan = server.readyClan(me().id);
    enable(me().id);
    comeBack();
  }
  // The parameter hides the fixture's own player in here, so the app under test can't be reached
  // by that name.
  void enable(int64_t player) {
    server.setPlayer(player, "level", 8);
    server.setPlayer(player, "coins", 2000);
  }
  void comeBack() {
    restart();
    getOnline();
  }
  // For things that come from the server unasked. It waits for the text first, and lets the screen
  // come to rest only after that.
  void hear(const std::string& shown) {
    player.waitFor([&] { return player.sees(shown); }, "'" + shown + "'");
    player.settle();
  }
  const ClanModel& held() const { return *CurrentGameHolder::CurrentClan; }
  // Works only while the clan's main page is on the stage, as the result of find is used
  // unchecked.
  std::string button() const { return Stage::get().find<ClanMainPageButtonsController>()->gameText->text(); }
  void hearOnButton(const char* key) {
    player.waitFor([&] { return button() == Localization::GetText(key); }, key);
    player.settle();
  }

  // From the main screen to a game that has begun.
  void begin() {
    press("Clan");
    press("Clan Game");
    press("Yes");
    // The opponent can be found only once the search has been started with Yes. This ends on the
    // clan's page with Play on the button, not yet inside the game.
    server.findOpponent(clan);
    hearOnButton("Play");
  }
  std::string score() const {
    // Our clan comes first, so 7:6 means that the player's clan leads.
    const auto& header = *play.page().header;
    return header.myClanScore->text() + ":" + header.opponentClanScore->text();
  }
  void hearScore(const std::string& expected) {
    player.waitFor([&] { return score() == expected; }, expected);
    player.settle();
  }
  // Tells what a round's cell shows: the text of its button if there is one to press, "over" if it
  // is marked as finished, and "open" if it is neither.
  std::string offer(int number) const {
    const auto& cell = play.cell(number);
    if (cell.playButton->node().active()) return cell.playButtonText->text();
    return cell.finishButtonText->active() ? "over" : "open";
  }
  std::string text(const char* key) const { return Localization::GetText(key); }
};

struct ClanGameStory : ClanLeader, testing::WithParamInterface<const char*> {
  ClanGameStory() : ClanLeader(GetParam()) {}
  void look(const std::string& name) { picture(std::string("clan_game/") + GetParam() + "_" + name); }
};

using ClanGameTest = ClanLeader;

}  // namespace

TEST_P(ClanGameStory, LeadsFromTheStartToThePrize) {
  press("Clan");
  look("none");
  press("Clan Rules");
  look("rules");
  player.back();
  player.settle();
  press("Clan_Members");
  look("members");
  press("Participants");
  look("participants");
  player.back();
  player.settle();
  press("First Tab");
  press("Clan Game");
  look("ask");
  player.back();  // "no"
  player.settle();
  // Going back counts as a no, so the search must not have begun.
  EXPECT_EQ(button(), text("Start_New_Game"));
  press("Clan Game");
  press("Yes");
  EXPECT_EQ(button(), text("Waiting_For_Opponents"));
  look("waiting");
  press("Clan Game");
  EXPECT_TRUE(player.sees("Looking_For_Clan"));
  // The news has to change the button even while the popup about waiting lies over it.
  server.findOpponent(clan);  // while that is read
  hearOnButton("Play");
  player.back();
  player.settle();
  look("playing");
  EXPECT_TRUE(TabBar::Find()->clanPlayBadge->node().active());

  press("Clan Game");
  look("page");
  play.playRound(1, 7);
  EXPECT_EQ(score(), "7:0");
  server.memberPlays(clan, {.other = true, .correct = 6});
  hearScore("7:6");
  // Their first round is done already, so this result fills their second and the next line begins
  // their third. Our clan has finished one round, so our member begins the second. Counted from
  // zero, these are rounds[2] and rounds[1] in the waits below.
  server.memberPlays(clan, {.other = true, .correct = 9});
  server.memberPlays(clan, {.other = true, .onlyBegins = true});
  server.memberPlays(clan, {.onlyBegins = true});
  player.waitFor(
      [&] { return play.page().clanGame->rounds[2]->GetOpponentStatus() == ClanRoundStatus::PLAYING; },
      "the third round");
  player.waitFor([&] { return play.page().clanGame->rounds[1]->GetOurStatus() == ClanRoundStatus::PLAYING; },
                 "the second round");
  player.settle();
  look("rounds");
  player.tap(play.cell(1).user->node());
  player.settle();
  EXPECT_TRUE(player.sees("1/10"));
  look("review");
  player.back();
  player.settle();
  press("Other Clan");
  look("other_clan");
  player.back();
  player.settle();
  // Taken before the game ends, so that the prize shows as a difference whenever it is added.
  const int before = coins();
  server.endClanGame(clan, 1);
  hear("Clan_Game_Finished");
  look("over");
  EXPECT_FALSE(player.sees("Claim")) << "not before the main screen";
  leave();
  press("Clan_History");
  look("history");
  press("Past Game");
  EXPECT_TRUE(player.sees("Clan_Game_Finished"));
  leave();
  press("Home");
  hear("Claim");
  look("won");
  press("Claim");
  EXPECT_GT(coins(), before);
  EXPECT_FALSE(player.sees("Claim"));
  EXPECT_FALSE(TabBar::Find()->clanPlayBadge->node().active());
}
INSTANTIATE_TEST_SUITE_P(Languages, ClanGameStory, testing::Values("ar", "fa", "en"),
                         [](const auto& info) { return std::string(info.param); });

// Salma plays in the player's clan, Omar leads the other one, in which Dana plays.
TEST_F(ClanGameTest, IsPlayedOnFourPhones) {
  // Salma and Omar use whole apps, while Dana is a bare client that plays through calls to the
  // server.
  SecondPhone salma(server.settings()), omar(server.settings());
  PlayerClient dana(server.settings());
  dana.signUp();
  server.joinClan(salma.id, clan);
  // Salma and Dana joined clans that were ready before, so each gets a ticket of their own to play
  // with.
  server.setPlayer(salma.id, "tickets", 1);
  const int64_t other = server.readyClan(omar.id);
  server.joinClan(dana.id, other);
  server.setPlayer(dana.id, "tickets", 1);
  for (auto* phone : {&salma, &omar}) {
    enable(phone->id);
    phone->restart();
  }
  dana.load();

  salma.press("Clan");
  press("Clan");
  press("Clan Game");
  press("Yes");
  salma.see(Localization::GetText("Clan_Game_Start", {{"$$username", me().username}}));
  salma.press("OK");
  omar.press("Clan");
  omar.press("Clan Game");
  omar.press("Yes");
  // No findOpponent here: the two clans that are both searching are matched with each other.
  hearOnButton("Play");
  press("Clan Game");
  salma.see("Play");
  salma.press("Clan Game");
  omar.see("Play");
  omar.press("Clan Game");

  play.playRound(1, 7);
  omar.playClanRound(1, 9);
  hearScore("7:9");
  salma.playClanRound(2, 8);
  hearScore("15:9");
  // Dana's client needs the round's id from the server, unlike the phones, which go by the number
  // on the page. Index 1 is the second round.
  const auto rounds = dana.clanGame(play.page().clanGame->gameId)["rounds"];
  dana.playClanRound(rounds[1]["id"].toInt64(), 3);
  // The sums are 7 + 8 = 15 for us and 9 + 3 = 12 for them.
  hearScore("15:12");
  // 90000 seconds are more than a day, and the game ends by time although rounds are left.
  server.letPass(90'000);
  hear("Clan_Game_Finished");
  EXPECT_EQ(score(), "15:12");
  for (auto* phone : {&salma, &omar}) {
    phone->see("Clan_Game_Finished");
    phone->back();
    phone->press("Home");
  }
  salma.see("We_You_Win");
  omar.see("We_You_Lose");
  salma.press("Claim");
  omar.press("Claim");
  // A result that has been claimed must not come back with a restart, not even a lost one.
  omar.restart();
  EXPECT_FALSE(omar.sees("We_You_Lose"));
}

TEST_F(ClanGameTest, CanBeTied) {
  begin();
  press("Clan Game");
  play.playRound(1, 4);
  leave();
  press("Home");
  // Puts the player just below the next level, so that claiming this prize also raises the level.
  // That message has to follow the claim and leave nothing of it behind.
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

TEST_F(ClanGameTest, SaysWhyItCannotBeStarted) {
  PlayerClient layla(server.settings());
  layla.signUp();
  server.joinClan(layla.id, clan, "OWNER");
  // Joining the same clan again is used here to change the player's role, first to a member and
  // later to an admin.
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
  // The search has started on the server although the app shows an error. The button must come to
  // show the waiting without another try.
  server.loseReply("/clan/game/random");
  press("Clan Game");
  press("Yes");
  press("OK");
  hearOnButton("Waiting_For_Opponents");
}

TEST_F(ClanGameTest, TakesATicketAndLetsTheOthersWatch) {
  // Without a ticket the leader can still start a game, but may only watch it.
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
  // The gift alone changes the button, with no reload in between.
  EXPECT_EQ(button(), text("Play"));
  press("Clan Game");
  for (int number : {1, 2}) {
    EXPECT_EQ(offer(number), text("Play"));
    play.playRound(number, 5);
  }
  EXPECT_EQ(offer(3), "open") << "two rounds each";
  EXPECT_EQ(score(), "10:0");
  leave();
  EXPECT_EQ(button(), text("Observe"));
}

TEST_F(ClanGameTest, GivesARoundToTheFirstWhoTapsIt) {
  begin();
  press("Clan Game");
  server.broker(false);  // the news doesn't come
  // Somebody else takes round 1 on the server while the page still offers it. The tap is turned
  // down, and the page then has to show the true state: round 1 is taken and round 2 is free.
  server.memberPlays(clan, {.onlyBegins = true});
  player.tap(play.cell(1).playButton->node());
  player.settle();
  press("OK");
  EXPECT_EQ(offer(1), "open");
  EXPECT_EQ(offer(2), text("Play"));
  play.playRound(2, 3);
  EXPECT_EQ(score(), "3:0");
}

TEST_F(ClanGameTest, IsFollowedWhateverLiesOverIt) {
  begin();
  // The first try to open the game fails, and the second has to work from the same button.
  refuse("/clan/game/fetch", [this] { press("Clan Game"); });
  press("Clan Game");
  press("Other Clan");
  server.memberPlays(clan, {.correct = 7});
  hearScore("7:0");
  press("Clan Profile");
  server.memberPlays(clan, {.other = true, .correct = 2});
  server.memberPlays(clan, {.correct = 1});
  player.back();
  player.settle();
  // The score is followed under two other pages: 7 + 1 = 8 for us, and 2 for them.
  hearScore("8:2");

  // Members have used rounds 1 and 2, so the player takes the third.
  play.start(3);
  server.memberPlays(clan, {.correct = 10});
  play.playOn(6);
  // The member's 10 arrive during the player's own round, which adds 6: 8 + 10 + 6 = 24.
  hearScore("24:2");

  server.broker(false);
  server.memberPlays(clan, {.correct = 5});
  // With the news cut off, pulling the page down has to fetch the score: 24 + 5 = 29.
  player.drag({540, 900}, {540, 1500});
  player.settle();
  EXPECT_EQ(score(), "29:2");
}

TEST_F(ClanGameTest, OffersToSendWhatHasNotArrived) {
  begin();
  press("Clan Game");
  play.start(1);
  // Here the request itself is lost, so the server knows nothing of the answers and the phone has
  // to keep them. They must outlast the restart below and be sent with one tap on the round.
  server.loseRequest("/clan/game/submit");
  play.playOn(6);
  press("OK");
  EXPECT_EQ(offer(1), text("Synchronize"));
  comeBack();
  // This notice goes away by itself, so the picture is taken after a short step, before settle
  // would let it pass.
  player.tap("Clan");
  player.see("Unsent Round");
  player.step(0.8);
  picture("clan_game/unsent");
  player.settle();
  EXPECT_FALSE(player.sees("Unsent Round"));
  press("Clan Game");
  player.tap(play.cell(1).playButton->node());
  player.settle();
  EXPECT_EQ(score(), "6:0");
  EXPECT_EQ(offer(1), "open");
}

TEST_F(ClanGameTest, TakesAnswersThatWereBegunInTime) {
  begin();
  // A day has 86400 seconds, so the round begins about 200 before the end. With the 300 that pass
  // later it is 86500, and the answers are sent after the game's time is over. They still count,
  // as the round was begun in time.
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
  EXPECT_EQ(score(), "6:0");
  EXPECT_EQ(offer(2), "open");
  leave();
  // Once the kept answers have been sent, nothing holds the old game any more, and a new one can
  // be started.
  EXPECT_EQ(button(), text("Start_New_Game"));
}

TEST_F(ClanGameTest, EndsForAMemberWhoIsRemoved) {
  PlayerClient layla(server.settings());
  layla.signUp();
  begin();
  press("Clan Game");
  // Somebody else must own the clan, as the player is to be removed from it in the middle of a
  // round.
  server.joinClan(layla.id, clan, "OWNER");
  play.start(1);
  layla.load();
  layla.remove(me().id);
  player.waitFor([this] { return !me().HasClan(); }, "the removal");
  play.playOn(6);
  press("OK");
  // The round could be played to its end, but afterwards no further one is offered.
  EXPECT_EQ(offer(2), "open");
  leave();
  EXPECT_TRUE(player.sees("Clan_Adverts"));
  press("Home");
  // The clan wins after the player is out, so no prize may turn up.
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
  // Allowed for a moment so that the ordinary match finds an opponent, and stopped again before
  // the clan's game ends.
  server.opponents(true);
  press("New Game");
  player.tap("Random Opponent");
  player.see("Board");
  match.openRound();
  match.turnCard();
  server.opponents(false);
  server.endClanGame(clan, 1);
  getOnline();
  EXPECT_TRUE(player.sees("Choice 1"));
  // The prize has been won already, but the round goes on undisturbed through its three answers,
  // and the board doesn't show it either.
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
  // A second result, lost 1 to 2 and worth nothing, so that it can't disturb the comparison of
  // coins below.
  auto another = Json::object({{"game_id", 77},
                               {"my_score", 1},
                               {"opponent_clan_score", 2},
                               {"my_clan_name", "A"},
                               {"opponent_clan_name", "B"},
                               {"clan_added_score", 0},
                               {"added_xp", 0},
                               {"added_coins", 0}});
  // The same result is sent twice under one game_id and must be shown once: after its claim, the
  // won game is the next to appear.
  for (int i = 0; i < 2; ++i) server.send(me().id, 36, another);
  getOnline();
  EXPECT_TRUE(player.sees("We_You_Win"));
  player.back();  // without taking it
  player.settle();
  player.see("We_You_Lose");
  player.settle();
  press("Claim");
  hear("We_You_Win");  // until it is taken
  // The server has handled the claim, but the app doesn't know it. Claiming again must succeed,
  // and the coins must be the same after a restart, which shows that the app didn't add the prize
  // twice.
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
