/*
 * Plays whole clan games from the start to the prize. One story runs in three languages with a
 * picture at each stop, the other games are shared by several phones whose owners sit in two
 * clans. In the story the server plays the other members and names the winner. On the phones real
 * clients play, and the result follows from their scores once time has run out.
 */
#include "support/clan_leader.h"
#include "support/second_phone.h"
#include "ui/bars/tab_bar.h"

using namespace velmora;

namespace {

struct ClanGameStory : ClanLeader, testing::WithParamInterface<const char*> {
  // The language is handed to the fixture on construction, which works because googletest sets the
  // parameter before it creates the fixture.
  ClanGameStory() : ClanLeader(GetParam()) {}
  // Puts the language into the name so that the runs don't overwrite each other's pictures, as in
  // "clan_game/ar_none".
  void look(const std::string& name) { picture(std::string("clan_game/") + GetParam() + "_" + name); }
};

// Salma plays in the player's clan, Omar leads the other one, in which Dana plays.
struct ClanGamePhones : ClanLeader {
  // She has the last round.
  void playTogether(int last, const std::string& ended, const char* ours, const char* theirs) {
    // Our side scores 7 + 8 = 15 and the other one 9 + last. ended is the final score as shown,
    // ours and theirs are the titles of the prizes that Salma and Omar see.
    SecondPhone salma(server.settings()), omar(server.settings());
    PlayerClient dana(server.settings());
    dana.signUp();
    server.joinClan(salma.id, clan);
    server.setPlayer(salma.id, "tickets", 1);
    const int64_t other = server.readyClan(omar.id);
    server.joinClan(dana.id, other);
    server.setPlayer(dana.id, "tickets", 1);
    // Their clans and tickets were set on the server after the phones were made, so both start
    // again to load them.
    for (auto* phone : {&salma, &omar}) {
      enable(phone->id);
      phone->restart();
    }
    dana.load();

    press("Clan");
    press("Clan Game");
    press("Yes");
    salma.press("Clan");  // only now
    salma.see(Localization::GetText("Clan_Game_Start", {{"$$username", me().username}}));
    salma.press("OK");
    omar.press("Clan");
    omar.press("Clan Game");
    omar.press("Yes");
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
    // Dana is a bare client without pages and plays by the round's id, so the ids are read from
    // the server. Omar had the first round, which leaves her rounds[1].
    const auto rounds = dana.clanGame(play.page().clanGame->gameId)["rounds"];
    dana.playClanRound(rounds[1]["id"].toInt64(), last);
    hearScore(ended);
    // Nobody names a winner here: the game runs out of time, and each prize has to agree with the
    // scores.
    server.letPass(90'000);
    hear("Clan_Game_Finished");
    EXPECT_EQ(scores(), ended);
    for (auto* phone : {&salma, &omar}) {
      phone->see("Clan_Game_Finished");
      phone->back();
      phone->press("Home");
    }
    salma.see(ours);
    omar.see(theirs);
    salma.press("Claim");
    omar.press("Claim");
    // A claimed prize must not come back with a fresh start.
    omar.restart();
    EXPECT_FALSE(omar.sees("Claim"));
  }
};

}  // namespace

TEST_P(ClanGameStory, LeadsFromTheStartToThePrize) {
  press("Clan");
  look("none");
  press("Clan Rules");
  look("rules");
  leave();
  press("Clan_Members");
  look("members");
  press("Participants");
  look("participants");
  leave();
  press("First Tab");
  press("Clan Game");
  look("ask");
  player.back();  // "no"
  player.settle();
  EXPECT_EQ(button(), text("Start_New_Game"));
  press("Clan Game");
  press("Yes");
  EXPECT_EQ(button(), text("Waiting_For_Opponents"));
  look("waiting");
  press("Clan Game");
  EXPECT_TRUE(player.sees("Looking_For_Clan"));
  server.findOpponent(clan);  // while that is read
  hearOnButton("Play");
  leave();
  look("playing");
  EXPECT_TRUE(TabBar::Find()->clanPlayBadge->node().active());

  press("Clan Game");
  look("page");
  play.playRound(1, 7);
  EXPECT_EQ(scores(), "7:0");
  server.memberPlays(clan, {.other = true, .correct = 6});
  hearScore("7:6");
  server.memberPlays(clan, {.other = true, .correct = 9});
  server.memberPlays(clan, {.other = true, .onlyBegins = true});
  server.memberPlays(clan, {.onlyBegins = true});
  // Without a number memberPlays takes that side's next round. The opponents have filled rounds 1
  // and 2 with 6 and 9, so the one they begin is rounds[2], while ours after the player's own is
  // rounds[1].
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
  leave();
  press("Other Clan");
  look("other_clan");
  leave();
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
// The last argument makes the language the end of each test's name, as in
// LeadsFromTheStartToThePrize/ar.
INSTANTIATE_TEST_SUITE_P(Languages, ClanGameStory, testing::Values("ar", "fa", "en"),
                         [](const auto& info) { return std::string(info.param); });

// The first number is Dana's: 9 + 3 = 12 loses to 15, 9 + 9 = 18 beats it and 9 + 6 = 15 ties.
TEST_F(ClanGamePhones, WinAndLose) { playTogether(3, "15:12", "We_You_Win", "We_You_Lose"); }
TEST_F(ClanGamePhones, LoseAndWin) { playTogether(9, "15:18", "We_You_Lose", "We_You_Win"); }
TEST_F(ClanGamePhones, Tie) { playTogether(6, "15:15", "Tie", "Tie"); }
