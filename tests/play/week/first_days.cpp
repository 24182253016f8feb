/*
 * Plays the opening chapters of the week: matches as a guest, an account, a friend and the free
 * coins. Each chapter names itself for the pictures, acts through the screens and ends with
 * compare(), which holds them against the server. Order matters, as findFriend() looks for the
 * player by the name that chooseName() gave, and the second phone it creates serves later
 * chapters.
 */
#include "player_week.h"

// How a guest becomes a player with a name, friends and some coins.
namespace velmora {

void PlayerWeek::playFirstMatches() {
  enterChapter("guest");
  signUp();
  look("first_step");
  press("New Game");
  playMatch(2);
  look("over");
  leave();
  look("news");  // of the day, which have waited for the match
  press("Close");
  compare();
  press("New Game");
  press("Random Opponent");
  match.waitForTurn();
  // One round each and then away, so that the list holds an unfinished match for My Turn to open
  // again.
  match.playRound(3);
  match.waitForTurn();
  leave();
  look("listed");
  player.tapAt({540, 6});  // what the game explains about the list
  player.settle();
  press("My Turn");
  playMatch(3);
  look("level2");
  press("Continue");
  goHome();
  compare();
}

void PlayerWeek::chooseName() {
  enterChapter("name");
  press("Sign_Up");
  fillInAccount(kName, kPassword);
  look("form");
  press("Save");
  press("OK");
  compare();
}

// Noor is a stranger in the morning, and a friend who plays and talks in the evening.
void PlayerWeek::findFriend() {
  enterChapter("friend");
  noor = std::make_unique<SecondPhone>(server.settings());
  press("Party");
  press("Search Player");
  player.type("Player's Name", noor->name);
  player.enter();
  player.settle();
  press("Player");
  look("found");
  press("+Friend");
  noor->press("Accept");
  noor->press("Close");
  leave();
  press("Refresh");
  look("friends");
  press("Friend");
  press("Game_Request");
  noor->press("Accept");
  noor->press("Close");
  noor->press(kName);
  noor->playRound(2);
  // Counts all matches that wait for the player, so no earlier one may be left open.
  player.waitFor([&] { return me().CountMyTurnGames() == 1; }, "her answers");
  player.settle();
  press(noor->name);
  match.playRound(1);
  match.tap("Chat");
  player.settle();
  player.type("Write Message", kGreeting);
  press("Send");
  noor->press("Chat");
  noor->see(kGreeting);
  noor->type("Write Message", kAnswer);
  noor->press("Send");
  hear(kAnswer);
  look("chat");
  leave();
  noor->back();
  // Round 1 is done and the player opens round 2. Each pass covers two rounds: the player opens
  // one, noor answers and opens the next, the player answers that. After rounds 2 to 5 the last
  // pass has only round 6; the size is then 6, so noor opens nothing more and the match ends 16 to
  // 7.
  while (CurrentGameHolder::Game->state != GameState::FINISHED) {
    match.playRound(3);
    noor->playRound(1);
    if (CurrentGameHolder::Game->rounds.size() < 6) noor->playRound(1);
    match.waitForTurn();
    if (CurrentGameHolder::Game->state != GameState::FINISHED) match.playRound(3);
  }
  look("won");
  goHome();
  compare();
}

void PlayerWeek::takeWhatIsFree() {
  enterChapter("free");
  const int before = coins();
  // Fixed in advance, because the sum below is checked to the coin.
  server.wheelStopsAt(4);
  press("Lucky Wheel");
  look("wheel");
  player.tap("Spin");
  player.see("Lucky Wheel Prize");
  player.step(2);
  look("prize");
  press("Take Prize");
  leave();
  press("Free Coins");
  player.tap("Watch Video");
  player.see("Advert_Prize_Earned");
  press("Close");
  look("paid");
  press("OK");
  leave();
  EXPECT_EQ(coins(), before + 100 + 30);
  compare();
}

}  // namespace velmora
