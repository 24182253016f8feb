/*
 * Plays tournaments through the app's own screens against a test server and checks what they cost,
 * what they pay and what is left after a restart. The usual path is to join, let the server fill
 * the tournament, answer questions, and then bring the end about by letting the opponents play or
 * the server's time pass. One story runs in three languages and takes pictures at each stage; the
 * other tests share a fixture that reads the ranking and the status from the open page. Several
 * tests refuse a request or lose its reply, to show that nothing is charged twice or forgotten.
 */
#include "config/server_flags.h"
#include "core/clock.h"
#include "engine/controls/input.h"
#include "features/freecoins/ads/ads_manager.h"
#include "features/questions/report_reasons.h"
#include "support/second_phone.h"
#include "support/tournament_fixture.h"

using namespace velmora;

namespace {

// The language goes to the base class and into the picture names: look("main") with "ar" gives
// tournament/ar_main. GetParam() is static in GoogleTest, so it can be used before the bases are
// constructed.
struct TournamentStory : TournamentPlayer, testing::WithParamInterface<const char*> {
  TournamentStory() : TournamentPlayer(GetParam()) {}
  void look(const std::string& name) { picture(std::string("tournament/") + GetParam() + "_" + name); }
};

struct Tournament : TournamentPlayer {
  // Whoever stands there, from above.
  std::vector<std::string> ranking() const {
    // Keeps the order of places(), winner first, so front() is the leader's name.
    std::vector<std::string> names;
    for (const auto& each : page().ranking->places()) names.push_back(each.player.player.name);
    return names;
  }
  std::string_view status() const { return page().gameSession->Status(); }
};

}  // namespace

TEST_P(TournamentStory, IsWonAndBringsItsPrize) {
  look("main");
  press("Star League");
  look("entry");
  // Read before joining, because Join itself takes the heart.
  const int hearts = me().hearts.amount;
  press("Join");
  EXPECT_EQ(me().hearts.amount, hearts - 1);
  listen();
  look("waiting");
  press("Info Button");
  look("rules");
  leave();
  leave();
  look("listed");
  press("Tournament Game");
  listen();

  server.fillTournaments();
  hear("Play");
  look("started");
  const int before = coins();
  play.start();
  look("question");
  // The argument is the number of right answers: 12 is a perfect game here, and playOn(5) further
  // down ends in a score of 5.
  play.playOn(12);
  look("played");
  EXPECT_TRUE(player.sees("Waiting for Results"));
  EXPECT_FALSE(page().ranking->reviewQuestionsBtn->interactable());

  // The saved game has to outlive the end of the tournament. It is looked for twice below: still
  // there while the finished entry is listed, and gone after Clear Finished.
  const std::string saved = Files::dataFolder() + "/TournamentGames/" + std::to_string(tournament()) + ".bin";
  // How the opponents answer is settled before they are let in, and weakly enough for twelve right
  // answers to win.
  server.opponentsAnswer(0, 1);
  server.opponents(true);
  hear("Share");
  look("won");
  EXPECT_EQ(page().ranking->places().front().player.player.id, me().id);
  // The prize can come later than the ranking. The wait accepts any change in the coins, so the
  // exact amount is checked after it.
  player.waitFor([&] { return coins() != before; }, "the prize");
  EXPECT_EQ(coins(), before + ServerFlags::tournamentAwards.at(0).coins) << "as it was promised";
  press("Review");
  look("review");
  // The first page of the review has an arrow on one side only, and that side tells the direction
  // of the layout. With "Page at the Left" the next page lies to the left, so the finger must
  // later drag right, from 540 to 840, to bring it in; otherwise it drags left, from 540 to 240.
  const bool leftwards = player.sees("Page at the Left");
  press(leftwards ? "Page at the Left" : "Page at the Right");
  look("review_next");
  EXPECT_TRUE(player.sees("2/12"));
  press(leftwards ? "Page at the Right" : "Page at the Left");
  EXPECT_TRUE(player.sees("1/12"));
  player.drag({540, 500}, {leftwards ? 840.0f : 240.0f, 500});
  player.settle();
  EXPECT_TRUE(player.sees("2/12"));
  leave();
  press("Share");
  player.see("ShareSheet");
  press("Close");
  leave();
  look("listed_over");
  EXPECT_TRUE(player.sees("Tournament Game"));
  EXPECT_TRUE(Files::exists(saved));
  press("Clear Finished");
  EXPECT_FALSE(player.sees("Tournament Game") || Files::exists(saved));
}

// The generator puts the language at the end of each test's name, so that a failure shows which
// one it was.
INSTANTIATE_TEST_SUITE_P(Languages, TournamentStory, testing::Values("ar", "fa", "en"),
                         [](const auto& info) { return std::string(info.param); });

TEST_F(Tournament, TakesThePlaceOfTheOneThatIsOpen) {
  join();
  const int64_t first = tournament();
  Input::key(Key::Shake);
  player.step(0.5);
  // The second tournament is joined from the popup that shaking opens. A single leave() must then
  // reach New Game, which shows that the first page isn't waiting underneath, while both
  // tournaments stay in the player's list.
  press("Star_League");
  press("Join");
  listen();
  EXPECT_NE(tournament(), first);
  leave();
  EXPECT_TRUE(player.sees("New Game"));
  EXPECT_EQ(me().tournaments.size(), 2u);
}

TEST_F(Tournament, RunsByTheServersClock) {
  joinFull();
  server.letPass(61);        // a fast machine would still read 01:00:00
  Clock::advance(2 * 3600);  // somebody has set the device's clock
  restart();
  EXPECT_TRUE(player.sees("Your Turn"));
  press("Tournament Game");
  EXPECT_TRUE(player.sees("Play"));
  // An hour less 61 seconds is 58:59, so the text begins with 58 and has almost a minute before
  // that changes. Reckoned by the device's clock, two hours ahead, the tournament would be over.
  EXPECT_EQ(page().ranking->timer->text().substr(0, 2), "58");
}

TEST_F(Tournament, CanBeLost) {
  joinFull();
  const int before = coins();
  play.start();
  play.playOn(0);
  server.opponentsAnswer(0, 3);
  server.opponents(true);
  hear("Share");
  // With no right answer the player stands at the other end of places(), and the coins must not
  // move.
  EXPECT_EQ(page().ranking->places().back().player.player.id, me().id);
  EXPECT_EQ(coins(), before);
}

TEST_F(Tournament, EndsForWhoeverGivesUp) {
  joinFull();
  play.start();
  play.choose(true);
  restart();  // in the middle of it
  getOnline();
  press("Tournament Game");
  listen();
  EXPECT_TRUE(player.sees("Continue"));
  press("Give Up");
  player.back();  // "no"
  player.settle();
  EXPECT_TRUE(player.sees("Continue"));
  // A refusal must leave the tournament as it was: the same two presses follow once more, and
  // GiveUpStatus is expected only after those.
  refuse("/tournament/giveup", [this] {
    press("Give Up");
    press("Yes");
  });
  press("Give Up");
  press("Yes");
  EXPECT_TRUE(player.sees("GiveUpStatus"));
  EXPECT_FALSE(player.sees("Continue") || player.sees("Play"));
  leave();
  press("Tournament Game");
  EXPECT_TRUE(player.sees("GiveUpStatus"));
  EXPECT_FALSE(player.sees("Continue") || player.sees("Play")) << "the saved game is gone";
}

TEST_F(Tournament, IsOverForWhoeverNeverPlays) {
  joinFull();
  // The tournament lasts an hour, so 3700 seconds end it with nobody having answered.
  server.letPass(3700);
  hear("Share");
  picture("tournament/missed");
  EXPECT_FALSE(player.sees("Play"));
  for (const auto* row : page().ranking->node().allInChildren<TournamentRankingCell>(false))
    EXPECT_FALSE(row->rankHolderImage->node().shown()) << "nobody has won anything";
  press("Review");
  press("Report");
  EXPECT_FALSE(player.sees("Question Slider"));
  // Confirm needs a reason to be chosen first; which one doesn't matter here.
  player.tap(Stage::get().find<ReasonPopupCell>()->node());
  press("Confirm");
  press("Yes");
  EXPECT_TRUE(player.sees("question_reported"));
  EXPECT_FALSE(player.sees("Error"));
}

TEST_F(Tournament, IsFollowedFromTheListAndOnItsPage) {
  join();
  // The underscore is there because friend is a keyword in C++.
  PlayerClient friend_(server.settings());
  friend_.signUp();
  server.setPlayer(friend_.id, "level", 8);
  friend_.attend();
  player.waitFor([&] { return ranking().size() == 2; }, "somebody else");
  Input::key(Key::Shake);  // opens a popup over the page
  player.step(0.5);
  EXPECT_TRUE(player.sees("Game_Shaking"));
  server.fillTournaments();
  // The popup still covers the page, so this shows that the page goes on following the server
  // underneath.
  player.waitFor([&] { return status() == AppConstants::statePlaying; }, "the start");
  leave();
  EXPECT_TRUE(player.sees("Play"));
  press(friend_.name);
  press("See_Profile");  // and another page, too
  // The result comes in while the profile lies over the tournament. Seven right answers are enough
  // to lead, as the player has none yet.
  friend_.playTournament(tournament(), 7);
  leave();
  listen();
  player.waitFor([&] { return ranking().front() == friend_.name; }, "the first result");
  leave();
  EXPECT_TRUE(player.sees(friend_.name)) << "leads on the list";
  EXPECT_TRUE(player.sees("Your Turn"));
  player.step(1);
  server.letPass(3700);
  player.waitFor([this] { return player.sees("Finished"); }, "the end");
  EXPECT_FALSE(player.sees("Your Turn"));
}

TEST_F(Tournament, CostsOneHeartHoweverOftenTheReplyIsLost) {
  const int hearts = me().hearts.amount;
  press("Star League");
  // The server does its part and only the answer gets lost, so the app reports an error for a
  // tournament that was in fact joined. Joining again must lead to that same one: one name in the
  // ranking, one heart gone, one entry in the list.
  server.loseReply("/tournament/attend");
  press("Join");
  press("OK");
  press("Join");
  listen();
  EXPECT_EQ(ranking(), std::vector{me().username});
  EXPECT_EQ(me().hearts.amount, hearts - 1);
  EXPECT_EQ(me().tournaments.size(), 1u);
  restart();
  EXPECT_EQ(me().hearts.amount, hearts - 1);
  EXPECT_EQ(me().tournaments.size(), 1u);
}

TEST_F(Tournament, CountsAWatchedVideoForTheNextTry) {
  const int hearts = me().hearts.amount;
  press("Star League");
  refuse("/tournament/attend", [this] {
    player.tap("Join by Video");
    player.see("Advert_Prize_Earned");
    player.tap("Close");
    player.see("ليس الآن");
    player.settle();
  });
  leave();
  press("Star League");
  // No advert is awaited this time: the video watched before the refusal pays for this try, and
  // the hearts stay untouched.
  press("Join by Video");
  listen();
  EXPECT_TRUE(player.sees("Waiting for Players"));
  EXPECT_EQ(me().hearts.amount, hearts);
  EXPECT_EQ(ServerFlags::tournamentRemainingAdTimes, 2);
}

TEST_F(Tournament, TakesAVideoOnceThoughTheReplyWasLost) {
  press("Star League");
  server.loseReply("/tournament/attend");
  player.tap("Join by Video");
  player.see("Advert_Prize_Earned");
  player.tap("Close");
  player.see("network error");
  player.settle();
  press("OK");
  leave();
  hear("Tournament Game");  // it was counted
  press("Star League");
  player.tap("Join by Video");
  // Here the first video was used up, since the server had counted the join. The second try must
  // therefore show an advert again, unlike in the test above.
  player.see("Advert_Prize_Earned");
}

TEST_F(Tournament, IsReviewedAsItWasFinishedOnAnotherDevice) {
  joinFull();
  play.start();
  play.choose(false);
  restart();
  press("Tournament Game");
  listen();  // it could go on here
  PlayerClient tablet(server.settings());
  // With the same token the tablet acts as the same player, not as an opponent.
  tablet.accessToken = Network::accessToken();
  tablet.playTournament(tournament(), 12);
  page().PullToRefresh();
  player.settle();
  // The game left on this device has one wrong answer. Twelve right ones can only come from the
  // tablet's game, and a callback that never ran would leave 0.
  int64_t right = 0;
  page().gameSession->GetQuestionsForReview(
      [&right](const std::vector<tournament::Question>& all) {
        right = std::ranges::count_if(all, [](auto& each) { return each.userAnswerIndex == each.answer; });
      },
      {});
  player.settle();
  EXPECT_EQ(right, 12);
}

TEST_F(Tournament, IsSentAgainUntilTheServerHasIt) {
  joinFull();
  play.start();
  // Sending fails in three ways in turn: refused at the end of the game, refused again on
  // Synchronize, and at last accepted with the reply lost. The score of 5 has to survive them all,
  // a restart included.
  server.refuse("/tournament/submit", "ليس الآن");
  play.playOn(5);
  EXPECT_TRUE(player.sees("ليس الآن"));
  press("OK");
  EXPECT_TRUE(player.sees("Synchronize"));
  EXPECT_EQ(page().gameSession->GetPlayerData(me().id)->score, 5);
  leave();
  restart();
  picture("tournament/not_sent_on_the_list");
  EXPECT_TRUE(player.sees("Synchronize"));
  EXPECT_EQ(me().tournaments.at(0).my_score, 5);
  press("Tournament Game");
  listen();
  refuse("/tournament/submit", [this] { press("Synchronize"); });
  server.loseReply("/tournament/submit");
  player.tap("Synchronize");
  hear("Waiting for Results");  // the server has counted it all the same
  EXPECT_EQ(page().gameSession->GetPlayerData(me().id)->score, 5);
  press("OK");
  leave();
  press("Tournament Game");
  EXPECT_TRUE(player.sees("Waiting for Results"));
}

TEST_F(Tournament, LeadsToAnAdvertWhereTheServerWantsOne) {
  joinFull();
  // Has to be set before the adverts are loaded in the next line.
  ServerFlags::tournamentInterstitialMode = TournamentInterstitialMode::ACTIVE;
  AdsManager::Instance().LoadAdService();  // as with the next sign-in
  play.start();
  server.refuse("/tournament/submit", "ليس الآن");
  play.playOn(3);
  press("OK");
  EXPECT_FALSE(player.sees("AdCard")) << "the game hasn't been taken yet";
  server.refuse("");
  press("Synchronize");
  // The advert comes only once the server has taken the game, and closing it leads on to the
  // waiting page.
  EXPECT_TRUE(player.sees("AdCard"));
  player.step(5);
  press("Close");
  EXPECT_TRUE(player.sees("Waiting for Results"));
}

TEST_F(Tournament, IsSharedByTwoPhones) {
  SecondPhone other(server.settings());
  server.setPlayer(other.id, "level", 8);
  // The level was changed on the server only; the phone learns of it by starting again.
  other.restart();
  join();
  other.press("Star League");
  other.press("Join");
  player.waitFor([&] { return ranking().size() == 2; }, "the other one");
  server.fillTournaments();
  hear("Play");
  other.playTournament(7);
  // The other phone's 7 must arrive here before this player begins, so that the 12 below have to
  // overtake a known result.
  player.waitFor([&] { return page().gameSession->GetPlayerData(other.id)->turn_played; }, "their result");
  play.start();
  play.playOn(12);
  server.letPass(3700);
  hear("Share");
  other.see("Share");
  EXPECT_EQ(ranking().front(), me().username);
  EXPECT_EQ(ranking().at(1), other.name);
}
