/*
 * Shows the tournament's pages with made-up players and checks what they offer, how they rank,
 * when they report the end of the time and whether long lists of prizes fit. Tests change the
 * fixture's tournament or the server's flags and then call Setup or open a popup. Buttons are
 * judged by what the player sees and by whether they can be pressed, which are two different
 * things here.
 */
#include "config/app_constants.h"
#include "config/server_flags.h"
#include "core/utils.h"
#include "features/tournament/start_tournament_popup.h"
#include "features/tournament/tournament_controller.h"
#include "model/local_player.h"
#include "support/template_pictures.h"

using namespace velmora;

namespace {

// Serves both as the player's id and, less one, as his index in lists that are filled from id 1.
constexpr int64_t kMe = 3;

// A participant with no seconds has not played yet. Odd ids get a Latin name and even ones an
// Arabic name, so both scripts appear in one list, and the avatar is worked out from the id to
// make neighbours differ.
tournament::Player participant(int64_t id, int score = 0, int seconds = 0) {
  tournament::Player player;
  player.player.id = id;
  player.player.name = id % 2 ? "Abdulrahman_2027" : "نور الهدى";
  player.player.avatar = {61 + static_cast<int>(id) % 6, 1, 67 + static_cast<int>(id),
                          1 + static_cast<int>(id), 100};
  player.score = score;
  player.total_answer_time = seconds;
  player.turn_played = seconds > 0;
  return player;
}

struct TournamentPages : TemplatePictures {
  // The base class is complete before this runs, so the template is made in the language under
  // test.
  TournamentRanking& ranking = *instantiate("tournament", page).inChildren<TournamentController>()->ranking;
  tournament::Tournament shown;

  TournamentPages() {
    LocalPlayer::GetInstance().id = kMe;
    ServerFlags::tournamentStars = {5, 4, 3, 2, 1, -1, -1, -2, -2, -3};
    ServerFlags::tournamentAwards = {{5, 1250, 20}, {6, 450, 16}, {7, 300, 12}};
    // One more than the coins in the awards above, so a text such as 1251 or 1250 tells which of
    // the two sources a page has used.
    ServerFlags::tournamentFirstRankCoins = 1251;
    ServerFlags::tournamentSecondRankCoins = 451;
    ServerFlags::tournamentThirdRankCoins = 301;
    shown.size = 10;
    // A moment in time, not a number of seconds.
    shown.remaining_time = Utils::Now() + 59 * 60;
  }
  ~TournamentPages() override { LocalPlayer::ResetInstance(); }

  // Joins the visible actions in the order of this list, not of the screen, so expected texts have
  // to follow the same order.
  std::string actions() const {
    std::string seen;
    for (const char* what : {"Play", "Continue", "Synchronize", "Waiting for Players", "Waiting for Results",
                             "Share", "Review", "Give Up"})
      if (player.sees(what)) seen += std::string(seen.empty() ? "" : ", ") + what;
    return seen;
  }
};

}  // namespace

TEST_P(TournamentPages, OfferWhatFitsTheMoment) {
  using namespace AppConstants;
  struct Moment {
    std::string_view status;
    bool gaveUp;
    const char* actions;
  };
  for (const auto& [status, gaveUp, expected] :
       {Moment{stateWaitingForPlayers, false, "Waiting for Players, Give Up"},
        {statePlaying, false, "Play, Give Up"},
        {stateContinue, false, "Continue, Give Up"},
        {stateSync, false, "Synchronize, Give Up"},
        {stateWaitingForResult, false, "Waiting for Results, Review"},
        {stateWaitingForResult, true, "Waiting for Results, Review"},
        {stateFinished, false, "Share, Review"},
        {stateFinished, true, "Share, Review"},
        {stateQueuedForExpiring, false, "Share, Review"}}) {
    // The tournament is reused from case to case; without this the list would grow by eight
    // players each time.
    shown.players.clear();
    for (int i = 1; i <= 8; ++i) shown.players.push_back(participant(i, i + 3, 100 + i));
    shown.status = status;
    // Giving up is noted both on the tournament and on the player's own entry.
    shown.my_gave_up = shown.players[kMe - 1].gave_up = gaveUp;
    ranking.Setup(shown);
    picture("tournament-" + std::string(status) + (gaveUp ? "-given-up" : ""));
    EXPECT_EQ(actions(), expected) << status;
    // In these two states the button can be seen but not pressed.
    EXPECT_EQ(ranking.giveUpBtn->interactable(), status != stateWaitingForPlayers && status != stateSync)
        << status;
    // The second letter separates Share from Synchronize. While results are awaited, Review is
    // visible but cannot be pressed yet.
    EXPECT_EQ(ranking.reviewQuestionsBtn->interactable(), expected[0] == 'S' && expected[1] == 'h') << status;
  }
}

TEST_P(TournamentPages, RankByScoreAndThenByTime) {
  shown.status = AppConstants::statePlaying;
  shown.players = {participant(1),        participant(2, 5, 40), participant(kMe, 5, 30),
                   participant(4, 7, 90), participant(5, 0, 60), participant(6, 5, 30),
                   participant(7)};
  shown.players[0].gave_up = true;
  ranking.Setup(shown);
  std::string order;
  for (const auto& each : ranking.places())
    order += std::to_string(each.player.player.id) + " is " + std::to_string(each.place + 1) + ", ";
  // Player 4 leads with 7 points. Players 3 and 6 have 5 points in 30 seconds and share place 2,
  // so player 2, slower with 40, comes fourth. Player 5 has no points but has played, which puts
  // him before 7, who has not; 1 gave up and is last. Places are stored from 0, hence the 1 added
  // above.
  EXPECT_EQ(order, "4 is 1, 3 is 2, 6 is 2, 2 is 4, 5 is 5, 7 is 6, 1 is 7, ");
  EXPECT_TRUE(player.sees("1251") && player.sees("451") && player.sees("301"));
}

TEST_P(TournamentPages, TellOnceThatTheTimeIsOver) {
  struct Listener : Component {
    int told = 0;
  };
  auto& listener = page.add<Listener>();
  ranking.SetOnTimeOver({&listener, [](Listener& self) { ++self.told; }});
  shown.status = AppConstants::stateWaitingForResult;
  // Three seconds ahead: after two nothing is told, after four it is, and a second Setup with the
  // same moment, now past, does not tell it again.
  shown.remaining_time = Utils::Now() + 3;
  ranking.Setup(shown);
  player.step(2);
  EXPECT_EQ(listener.told, 0);
  player.step(2);
  ranking.Setup(shown);  // the server still waits for somebody
  player.step(2);
  EXPECT_EQ(listener.told, 1);
  EXPECT_EQ(ranking.timer->text(), "00:00");
}

TEST_P(TournamentPages, AskForAHeartOrAVideo) {
  // Hidden, so that what the player sees comes from the popup.
  ranking.node().setActive(false);
  auto& popup = *instantiate("start_tournament", page).inChildren<StartTournamentPopup>();
  ServerFlags::tournamentRemainingAdTimes = 2;
  picture("tournament-entry");
  EXPECT_TRUE(popup.videoAdBtn->interactable() && player.sees("1250"));
  ServerFlags::tournamentRemainingAdTimes = 0;
  // No videos are left, but the next is due in 90 seconds. After 91 the button wakes up by itself,
  // with no new Setup.
  ServerFlags::tournamentNextAdAt = Utils::Now() + 90;
  picture("tournament-entry-without-video");
  EXPECT_FALSE(popup.videoAdBtn->interactable());
  player.step(91);
  EXPECT_TRUE(popup.videoAdBtn->interactable());
}

TEST_P(TournamentPages, NameEveryPrizeThatThereIsRoomFor) {
  // Grows the three awards to fifteen by repeating the last value, far more rows than usual, and
  // the box must still lie within the height of the screen.
  ServerFlags::tournamentAwards.resize(15, {8, 10, 5});
  auto look = [&](const std::string& name) {
    player.step(1);
    picture("tournament-" + name + "-many-prizes");
    const Rect box = player.find("Box").screenRect();
    EXPECT_TRUE(box.y >= 0 && box.bottom() <= kScreen.y) << box.y << " to " << box.bottom();
    EXPECT_TRUE(player.sees(Localization::GetText("Tournament_Rank", {{"$$rank", "4"}})));
  };
  player.tap("Info Button");
  look("rules");
  SceneNavigator::Back();
  player.step(1);
  ranking.node().setActive(false);
  instantiate("start_tournament", page);
  look("entry");
}

IN_EVERY_LANGUAGE(TournamentPages);
