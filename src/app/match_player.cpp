/*
 * Plays a match by tapping what is on screen by name and waiting for what has to follow. playRound
 * opens the round, turns the first card, then answers and goes on three times until the board is
 * back. Answers and turns are read from the game in CurrentGameHolder, so one has to be held.
 */
#include "app/match_player.h"

#include "engine/stage.h"
#include "model/games/current_game_holder.h"
#include "net/mqtt.h"

namespace velmora {
namespace {

PvpGame& game() { return *CurrentGameHolder::Game; }

bool waits() {
  return game().state == GameState::WAITING_FOR_OPPONENT_PLAYER ||
         game().state == GameState::WAITING_FOR_ACCEPTION;
}

}  // namespace

void MatchPlayer::tap(std::string_view what) {
  player_.see(what);
  closeTips();
  player_.tap(what);
}

void MatchPlayer::closeTips() {
  player_.step(0.5);
  // Three tips at most, so one that won't close can't keep this going forever.
  for (int tips = 0; tips < 3 && player_.sees("FakeBkg"); ++tips) {
    player_.tapAt({540, 6});
    player_.step(0.5);  // and reads the next one
  }
}

void MatchPlayer::playRound(int correct) {
  openRound();
  turnCard();
  for (int i = 0; i < 3; ++i) {
    // With correct = 2, the first two answers are right and the third is wrong.
    answer(i < correct);
    goOn();
  }
  player_.see("Board");
  player_.settle();
}

void MatchPlayer::waitForChannel() {
  player_.step(0.5);
  player_.waitFor(
      [] {
        const auto* channel = Stage::get().find<Mqtt>(true);
        return channel && channel->IsTunedIn();
      },
      "the real-time channel");
  player_.settle();  // what is shown is fetched anew
}

void MatchPlayer::openRound() {
  closeTips();
  player_.settle();
  if (!player_.sees("Board")) player_.tap("My Turn");  // the tip about the way back has led there
  player_.see("Board");
  waitForChannel();
  // Read before the tap on Play, which may bring the round's data.
  const bool chooses = !game().CurrentRound()->hasServerData;
  tap("Play");
  if (chooses) tap("Category 1");
  player_.see("Tap_To_See_Question");
}

void MatchPlayer::turnCard() {
  tap("Question Card");
  player_.see("Choice 1");
  player_.step(0.5);
}

void MatchPlayer::answer(bool correctly) {
  player_.see("Choice 1");
  const int right = game().CurrentRound()->CurrentQuestion()->correctAnswer;
  // A wrong choice is the next one, within 1 to 4: 2 gives 3, and 4 gives 1.
  tap("Choice " + std::to_string(correctly ? right : right % 4 + 1));
}

void MatchPlayer::goOn() { tap("Continue"); }

void MatchPlayer::waitForTurn() {
  player_.step(1);  // the page listens
  player_.waitFor([] { return !waits(); }, "the opponent's move");
  player_.settle();
}

}  // namespace velmora
