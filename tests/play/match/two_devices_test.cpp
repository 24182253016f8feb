/*
 * Plays one account from two clients at once and checks how the pages catch up. The tablet takes
 * over this device's access token, so the server takes both for the same player, and it plays by
 * plain requests while the device keeps an older picture of the game. The tests then let the
 * device go on, reopen the match or synchronize, and compare rounds, scores and coins with what
 * the server took first.
 */
#include "net/token_store.h"
#include "support/round_fixture.h"

using namespace velmora;

namespace {

// The player goes on with the game on a tablet, and comes back to this device.
struct TwoDevices : RoundTest {
  PlayerClient tablet{server.settings()};

  TwoDevices() {
    server.opponentsAnswer(0, 1);
    tablet.accessToken = Network::accessToken();
  }
  // Plays a round with one right answer and waits for the opponent. The state is asked of the
  // server through the tablet, so this says nothing about what the device knows yet.
  void playOnTablet(int64_t id) {
    tablet.playRound(id, 1);
    const auto state = [&] { return static_cast<GameState>(tablet.game(id)["state"].toInt()); };
    player.waitFor([&] { return state() != GameState::WAITING_FOR_OPPONENT_PLAYER; }, "the opponent's move");
  }
};

}  // namespace

TEST_F(TwoDevices, CategoriesAreThoseOfTheRound) {
  openCategories();
  player.tap("Change Categories");
  player.settle();
  // Noted after the change, so it is one of the newly offered categories. The tablet plays it, and
  // it must not be offered again two rounds later.
  const int chosen = round().offeredCategoryIds[0];
  player.tap("Back");
  player.settle();
  const int64_t id = game().id;
  tablet.data("/game/setcategory",
              {{"game_id", std::to_string(id)}, {"category_id", std::to_string(chosen)}, {"hint_used", ""}});
  playOnTablet(id);
  playOnTablet(id);

  reopenMatch();
  const int coins = me().coin->amount;
  openCategories();
  EXPECT_EQ(std::ranges::count(round().offeredCategoryIds, chosen), 0);
  EXPECT_TRUE(player.find("Change Categories").need<Button>().interactable());
  player.tap("Category 1");
  player.see("Tap_To_See_Question");
  EXPECT_EQ(me().coin->amount, coins) << "nobody has asked for others";
}

TEST_F(TwoDevices, AQuestionLeftOpenCostsNoLaterOne) {
  startRound();
  const int64_t id = game().id;
  const std::string opponent = game().opponent.username;
  close();
  // The round with the open question is finished elsewhere. The device must not charge that
  // question to the first one of the next round.
  playOnTablet(id);
  open();
  seeMainScreen();
  match.tap(opponent);
  seeBoard();
  EXPECT_EQ(game().state, GameState::CAN_PLAY_SECOND);
  EXPECT_FALSE(question(0).myAnswer.isPlayed());
}

TEST_F(TwoDevices, ARoundPlayedOnBothCountsAsItCameFirst) {
  const int64_t id = game().id;
  const auto playOnBoth = [&] {
    match.openRound();
    match.turnCard();
    // Comes in before the device's three right answers, so the server keeps this round with 0 for
    // the player.
    tablet.playRound(id, 0);
    for (int i = 0; i < 3; ++i) {
      match.answer(true);
      match.goOn();
    }
    seeBoard();
  };
  playOnBoth();  // the first, and the opponent has moved since
  match.waitForTurn();
  EXPECT_EQ(game().myScore, 0);
  EXPECT_EQ(game().rounds.size(), 2u);
  // Four rounds with one point each. With 0 from the first and 0 from the last round the player
  // ends at 4, against 6 * 1 for the opponent.
  for (int round = 2; round < 6; ++round) playOnTablet(id);
  const auto knowsAll = [&] {
    const auto& rounds = game().rounds;
    // The last round is left out, as it is still to be played on both.
    return rounds.size() == 6 &&
           std::all_of(rounds.begin(), rounds.end() - 1, [](auto& r) { return r->isPlayed(); });
  };
  player.waitFor(knowsAll, "what was played elsewhere");
  playOnBoth();
  // Once as the page worked it out, once as the server sends it.
  for (const bool fetched : {false, true}) {
    if (fetched) reopenMatch();
    EXPECT_EQ(game().state, GameState::FINISHED);
    EXPECT_EQ(game().myScore, 4);
    EXPECT_EQ(game().opponent.score, 6);
    EXPECT_TRUE(player.sees("You_Lose"));
    picture(fetched ? "two_devices/fetched" : "two_devices/finished");
  }
}

TEST_F(TwoDevices, ACategoryOfARoundThatIsOverLeadsBackToTheGame) {
  openCategories();
  playOnTablet(game().id);
  press("Category 1");
  picture("two_devices/outdated");
  press("OK");
  EXPECT_TRUE(player.sees("Board"));
  EXPECT_EQ(game().rounds.size(), 2u);
  match.playRound(2);
  // 1 from the tablet's round and 2 from this one.
  EXPECT_EQ(game().myScore, 3);
}

// No event tells of it.
TEST_F(TwoDevices, AGameGivenUpElsewhereDuringARoundIsOver) {
  startRound();
  tablet.data("/game/giveup", {{"game_id", std::to_string(game().id)}});
  for (int i = 0; i < 3; ++i) {
    match.answer(true);
    match.goOn();
  }
  seeBoard();
  press("Synchronize");
  press("OK");
  EXPECT_EQ(game().state, GameState::GIVE_UP);
  EXPECT_FALSE(player.sees("Synchronize"));
  picture("two_devices/given_up");
}
