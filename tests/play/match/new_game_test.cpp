/*
 * Walks through the pages that start a game and compares what the screen shows with the client's
 * model and, after a restart, with the server's account. The fixture turns on a shared flag that
 * lets "New Game" search at once; tests of the page with a choice of opponents turn it off before
 * they press the button. The server's own opponents are off, so a game stays without a second
 * player until another client joins it. Helpers prepare active games and friends outside the
 * pages, then a restart brings them to the device.
 */
#include "config/server_flags.h"
#include "engine/controls/input.h"
#include "features/match/pvp_navigation.h"
#include "model/games/current_game_holder.h"
#include "support/customer.h"

using namespace velmora;
using enum GameState;

namespace {

// The ways into a game, for a player who is past the first steps. Where "New Game" searches at once.
struct NewGame : Customer {
  using Customer::Customer;
  void SetUp() override {
    // Static and therefore shared by all tests in the process, which is why TearDown puts it back.
    AppConstants::directRandomGameButton = true;
    server.opponents(false);
    waitUntil(1, 8);  // unlimited games end at midnight, which mustn't be a minute away
    Customer::SetUp();
  }
  void TearDown() override { AppConstants::directRandomGameButton = false; }
  // Starts the games through the model, without any page, and restarts so that the count is what
  // the server sends. It counts all active games, so none may be active before the call: a game
  // that has been given up doesn't matter. A failed ASSERT ends this helper, and the test that
  // called it runs on.
  void startGames(int count) {
    for (int i = 0; i < count; ++i) me().StartRandomGame([](const Json&) {}, {}, false);
    player.settle();
    restart();
    ASSERT_EQ(me().CountActiveGames(), count);
  }
  // Somebody of that name, who may be a friend.
  std::unique_ptr<PlayerClient> somebody(const char* name, bool isFriend) {
    auto one = std::make_unique<PlayerClient>(server.settings());
    one->signUp(name);
    if (isFriend) befriend(*one);
    return one;
  }
  void seeBoard() {
    player.see("Board", 5);
    player.settle();
  }
};

}  // namespace

TEST_F(NewGame, OneTapFindsAnOpponentAndOpensTheGame) {
  // This game is waiting before the player searches, so the search has somebody to find.
  PlayerClient other(server.settings());
  other.signUp();
  other.startGame();
  player.tap("New Game");
  player.step(0.5);
  EXPECT_TRUE(player.sees("Looking_For_Opponent"));
  picture("new_game/search");
  player.back();  // leads nowhere while the server looks
  player.see("Found");
  player.step(0.7);
  EXPECT_TRUE(player.sees(other.name));
  picture("new_game/found");
  // Steps just to the moment when the search disappears. Settling first would hide a main page
  // that flashes up before the board.
  player.stepUntil([&] { return !player.sees("Found"); }, "the search's end");
  EXPECT_TRUE(player.sees("Board")) << "without the main page in between";
  seeBoard();
  EXPECT_EQ(CurrentGameHolder::Game->opponent.id, other.id);
  leave();
  EXPECT_TRUE(player.sees("New Game"));
  // One game, so the back key during the search has neither cancelled it nor begun a second.
  EXPECT_EQ(me().games.size(), 1u);
}

TEST_F(NewGame, WhoJoinsWhileTheMatchIsOnItsWayIsSeen) {
  PlayerClient other(server.settings());
  other.signUp();
  getOnline();
  AppConstants::directRandomGameButton = false;
  press("New Game");
  // The reverse order of the test above: the player asks first and the other joins while the reply
  // is held up. The board has to show the opponent's name even if the reply was written before
  // there was one.
  askSlowly("/game/random", [this] { player.tap("Random Opponent"); });
  other.startGame();
  seeBoard();
  EXPECT_EQ(CurrentGameHolder::Game->opponent.id, other.id);
  EXPECT_FALSE(player.sees("Random_Opponent"));
}

TEST_F(NewGame, TheSearchCanBeLeftAndCanFail) {
  player.tap("New Game");
  player.step(0.5);
  player.tap("Cancel");
  player.settle();
  EXPECT_TRUE(player.sees("New Game"));

  server.refuse("/game/random", "لا أحد هنا");
  player.tap("New Game");
  player.see("لا أحد هنا");
  player.settle();
  player.tap("OK");
  player.settle();
  EXPECT_TRUE(player.sees("New Game"));
  // A refused search leaves no half-made game in the model.
  EXPECT_TRUE(me().games.empty());

  server.refuse("");
  player.tap("New Game");
  seeBoard();
  EXPECT_TRUE(player.sees("Random_Opponent"));
}

TEST_F(NewGame, BeyondTheLimitAGameCostsCoinsOrAnAdvert) {
  // With five active games "New Game" no longer searches but asks how to pay for another.
  startGames(5);
  press("New Game");
  picture("new_game/limit");
  const int coins = me().coin->amount;
  player.tap("One More Game");
  player.step(0.5);
  EXPECT_TRUE(player.sees("Looking_For_Opponent"));
  // The price is gone from the device while the search still runs, before the board has come.
  EXPECT_EQ(me().coin->amount, coins - AppConstants::extraGameCost);
  seeBoard();

  comeBack();      // the server has charged as much
  player.step(1);  // the adverts load anew
  EXPECT_EQ(me().coin->amount, coins - AppConstants::extraGameCost);
  EXPECT_EQ(me().CountActiveGames(), 6);
  press("New Game");
  EXPECT_TRUE(player.sees("مبارياتك الجارية: 6.\nكيف تريد أن تبدأ مباراة أخرى؟"));
  // The advert is watched to its end and then the game is refused. What it earned must not be
  // lost: the next "Watch Advert" goes to the board with no prize page to close, and the games go
  // from 6 to 7.
  refuse("/game/random", [this] {
    player.tap("Watch Advert");
    player.see("Advert_Prize_Earned");
    press("Close");
  });
  press("New Game");
  player.tap("Watch Advert");  // and no other one
  seeBoard();
  EXPECT_EQ(me().CountActiveGames(), 7);
}

TEST_F(NewGame, UnlimitedGamesEndTheLimit) {
  // One coin less than the price of 200. It is set before startGames because the restart in there
  // brings the new amount to the device.
  server.setPlayer(me().id, "coins", 199);
  startGames(5);
  press("New Game");
  press("Unlimited Games");
  EXPECT_TRUE(player.sees("You_Dont_Have_Enough_Coin"));
  picture("new_game/no_coins");
  press("No");

  // Exactly the price must be enough, and it leaves 0.
  server.setPlayer(me().id, "coins", 200);
  restart();
  press("New Game");
  press("Unlimited Games");
  picture("new_game/unlimited");
  player.tap("200 عملة");
  player.see("Looking_For_Opponent");
  seeBoard();
  EXPECT_EQ(me().coin->amount, 0);
  leave();
  player.scrollTo("Unlimited Games");
  player.settle();
  picture("new_game/unlimited_runs");
  EXPECT_TRUE(player.sees("Unlimited_Game_Is_Active"));
}

TEST_F(NewGame, ThePageForNewGamesKeepsTheLimits) {
  AppConstants::directRandomGameButton = false;
  startGames(5);
  auto start = [&] {
    press("New Game");
    press("Random Opponent");
  };
  start();
  EXPECT_TRUE(player.sees("Start_New_Game"));
  press("Unlimited Games");
  player.tap("200 عملة");
  seeBoard();
  // The five games and the new one all wait for the player's move. Unlimited games lift the limit
  // on active games, but this page also refuses a start while so many moves are due, as the next
  // attempt shows.
  EXPECT_EQ(me().CountMyTurnGames(), 6);
  leave();
  start();
  EXPECT_TRUE(player.sees("Attention"));
  EXPECT_TRUE(player.sees("لديك 6 مباريات بانتظارك. العبها أولا."));
  press("OK");
  EXPECT_TRUE(player.sees("Play_Friend"));
}

// The game begins anew after a long absence, and the server's answer comes only then.
TEST_F(NewGame, TheServerMayAnswerAfterALongAbsence) {
  AppConstants::directRandomGameButton = false;
  press("New Game");
  server.answerAfter(0.05);
  player.tap("Random Opponent");
  leaveFor(95);
  seeMainScreen();
  // Neither none nor two: the late reply and the games loaded at the new beginning have to end up
  // as the same single game.
  EXPECT_EQ(me().games.size(), 1u);
}

TEST_F(NewGame, PlayingAgainBeyondTheLimitLeadsBackToTheGames) {
  PlayerClient other(server.settings());
  other.signUp();
  other.startGame();
  startGames(1);
  // The opponent gives up the game they share, which makes it the "Finished Game" that offers
  // "Again". It also stops counting as active, so the next startGames finds exactly its five.
  other.data("/game/giveup", {{"game_id", std::to_string(me().games.front()->id)}});
  startGames(5);
  player.scrollTo("Finished Game");
  player.tap("Finished Game");
  seeBoard();
  press("Again");
  press("One More Game");
  press("No");
  leave();
  restart();
  EXPECT_EQ(coins(), 500);  // nothing has been started, and so nothing paid
  press("New Game");
  player.tap("One More Game");
  seeBoard();
  // Taken after the paid game, to compare with the server's amount once the restart has fetched
  // it.
  const int left = coins();
  restart();
  EXPECT_EQ(coins(), left);

  player.scrollTo("Finished Game");
  player.tap("Finished Game");
  seeBoard();
  press("Again");
  press("One More Game");
  press("Yes");
  EXPECT_TRUE(SceneNavigator::IsAtMainScreen());
  // The finished game had the same opponent but isn't active, so this one is the rematch.
  EXPECT_EQ(me().CountActiveGamesWithOpponent(other.id), 1);
}

TEST_F(NewGame, AShakeOverAGameLeadsToAnotherOne) {
  AppConstants::directRandomGameButton = false;
  startGames(1);
  player.tap("My Turn");
  seeBoard();
  // Remembered now, because the holder points to another game once the new one opens.
  const int64_t first = CurrentGameHolder::Game->id;
  Input::key(Key::Shake);
  player.settle();
  press("Random_Opponent");
  player.tap("Random Opponent");
  seeBoard();
  EXPECT_NE(CurrentGameHolder::Game->id, first);
  player.tap("Play");  // a round or a choice can't be left in this way, nor while it comes
  Input::key(Key::Shake);
  player.settle();
  EXPECT_TRUE(player.sees("Category 1"));
  EXPECT_FALSE(player.sees("Game_Shaking"));
  press("Back");
  leave();
  EXPECT_TRUE(player.sees("New Game"));
  EXPECT_TRUE(SceneNavigator::IsAtMainScreen());
}

TEST_F(NewGame, TheMainScreenSellsUnlimitedGames) {
  // Opens the offer from the main screen and answers it with the given button, whose label is also
  // the price and part of the picture's name.
  auto buy = [&](const char* button) {
    press("Unlimited Games");
    picture(std::string("new_game/offer_") + button);
    EXPECT_TRUE(player.sees("Unlimited_Game"));
    press(button);
  };
  refuse("/store/buy/game/unlimited", [&] { buy("200"); });
  // There is no restart after this, so the device learns of the 7 coins through the refused
  // purchase.
  server.setPlayer(me().id, "coins", 7);  // the others were spent on another phone
  buy("200");
  EXPECT_TRUE(player.sees("ليس لديك عملات كافية."));
  press("OK");
  EXPECT_EQ(coins(), 7);
  server.setPlayer(me().id, "coins", 500);
  restart();
  buy("No");
  EXPECT_FALSE(me().unlimitedGames.hasUnlimitedGames());
  // 200 * 0.75 makes the 150 on the button.
  AppConstants::unlimitedGamePriceFactor = 0.75;
  press("Unlimited Games");
  // The end of the offer moves into the past while the button still says 150. Pressing it must not
  // sell at either price; the player gets to see 200 and decides again, which leaves 500 - 200 =
  // 300.
  AppConstants::unlimitedOfferExpiresAt = 1;
  press("150");
  EXPECT_EQ(me().coin->amount, 500) << "the offer ended while the question was open";
  press("200");
  EXPECT_TRUE(player.sees("Unlimited_Game_Is_Active"));
  EXPECT_EQ(me().coin->amount, 300);
  player.tap("Unlimited Games");  // nothing more to buy
  player.settle();
  EXPECT_TRUE(SceneNavigator::IsAtMainScreen());

  // Lets the unlimited games run out on the device. The button then shows the full 200, since the
  // reduction is over as well.
  me().unlimitedGames.expiresAt = 0;
  player.step();
  EXPECT_TRUE(player.sees("200"));
  ServerFlags::unlimitedGameNewDesignEnabled = true;
  press("Unlimited Games");
  picture("new_game/offer_new_design");
  EXPECT_FALSE(player.sees("No"));
  ServerFlags::unlimitedGameNewDesignEnabled = false;
  leave();

  me().coin->SetAmount(110);
  // The price is 200 * 0.55 = 110, just what the player has. In double arithmetic the product
  // comes out slightly above 110, so comparing it unrounded, or rounding it up, would turn the
  // player away. An end of 0 lets the reduction hold, where 1 had ended it.
  AppConstants::unlimitedGamePriceFactor = 0.55;
  AppConstants::unlimitedOfferExpiresAt = 0;
  press("Unlimited Games");
  EXPECT_FALSE(player.sees("You_Dont_Have_Enough_Coin"));
}

TEST_F(NewGame, FriendsAndOthersCanBeChosen) {
  const auto layla = somebody("Layla", true), omar = somebody("Omar", true), liam = somebody("Liam", false);
  restart();
  AppConstants::directRandomGameButton = false;
  press("New Game");
  picture("new_game/friends");
  EXPECT_TRUE(player.sees("Layla") && player.sees("Omar"));
  press("Edit Friends");
  // Layla has both an l and an a, Omar has no l.
  player.type("Friend's Name", "al");  // letters in any order
  player.settle();
  EXPECT_TRUE(player.sees("Layla"));
  EXPECT_FALSE(player.sees("Omar"));

  // Removing one.
  player.tap("Remove Friends");  // nobody is chosen
  player.settle();
  EXPECT_FALSE(player.sees("Delete_Friends_Confirmation"));
  player.tap("Select");
  picture("new_game/edit");
  press("Remove Friends");
  press("Yes");
  EXPECT_EQ(me().friends.size(), 1u);

  // Somebody else, by name.
  player.scrollTo("Search Player");
  press("Search Player");
  // Two letters are one too few for a search by name.
  player.type("Player's Name", "li");
  player.enter();
  player.settle();
  EXPECT_TRUE(player.sees("اكتب 3 أحرف على الأقل."));
  press("OK");
  player.type("Player's Name", "liam");
  player.enter();
  player.settle();
  picture("new_game/by_name");
  press("Player");
  picture("new_game/player");
  press("+Friend");
  leave();
  picture("new_game/friend");
  EXPECT_TRUE(player.sees("Liam"));
  press("Liam");
  press("Game_Request");
  EXPECT_TRUE(player.sees("New Game"));
  EXPECT_EQ(me().CountActiveGamesWithOpponent(liam->id), 1);
}

// Passes the language on to the inherited constructor. English runs from left to right, which
// mirrors the page.
struct EnglishNewGame : NewGame {
  EnglishNewGame() : NewGame("en") {}
};

TEST_F(EnglishNewGame, FriendsAreTickedFromTheOtherSide) {
  const auto layla = somebody("Layla", true);
  restart();
  AppConstants::directRandomGameButton = false;
  press("New Game");
  press("Edit Friends");
  player.tap("Select");
  picture("new_game/edit_english");
  EXPECT_TRUE(player.sees("Tick"));
  press("Cancel");
  EXPECT_FALSE(player.sees("Select"));
}
